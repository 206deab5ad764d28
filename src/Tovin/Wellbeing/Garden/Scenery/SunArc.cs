using System.Numerics;

namespace Tovin.Wellbeing;

/// <summary>Puts the sun where the hour of the day has it: high in the morning, behind the hills at the right in the evening.</summary>
public sealed class SunArc : Behaviour
{
    private const float ArcStartHour = 8;
    private const float SunsetHour = 20;
    private const float XCenterNorm = 0.58f;
    private const float XEdgeNorm = 1;
    private const float YTopNorm = 0.72f;
    private const float ArcDropNorm = 0.17f;

    private static readonly TimeSpan RefreshPeriod = TimeSpan.FromSeconds(60);

    private DateTime _nextRefreshAt;
    private bool _hasPreviewHour;

    public static float HourToProgress01(float hour) => Curves.Between(ArcStartHour, SunsetHour, hour);

    /// <summary>The sun stands at this hour from now on, whatever the clock says.</summary>
    public void SetPreviewHour(float hour)
    {
        _hasPreviewHour = true;
        Apply(HourToProgress01(hour));
    }

    public void ClearPreviewHour() => (_hasPreviewHour, _nextRefreshAt) = (false, default);

    protected override void OnEnable() => _nextRefreshAt = default;

    protected override void Update()
    {
        if (_hasPreviewHour || Clock.UtcNow < _nextRefreshAt)
            return;
        _nextRefreshAt = Clock.UtcNow + RefreshPeriod;
        Apply(HourToProgress01((float)Clock.Now.TimeOfDay.TotalHours));
    }

    private void Apply(float t)
    {
        var place = new Vector2(float.Lerp(XCenterNorm, XEdgeNorm, t), YTopNorm - (1 - MathF.Cos(t * MathF.PI / 2)) * ArcDropNorm);
        node.position = (place - new Vector2(0.5f)) * node.parent!.size;
    }
}
