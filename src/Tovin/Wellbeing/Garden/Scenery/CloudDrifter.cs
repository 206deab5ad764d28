using System.Numerics;

namespace Tovin.Wellbeing;

/// <summary>Carries a cloud across the sky, again and again. The higher it is, the nearer: larger and faster.</summary>
public sealed class CloudDrifter : Behaviour
{
    /// <summary>Widths of the sky a second.</summary>
    private const float SpeedFractionPerSec = 0.014f;
    private const float HeightJitter = 0.04f;
    private const float LongestGap = 0.6f;

    private float? _baseScale;
    private float _depthSpeedMul;

    private Vector2 sky => node.parent!.size;

    private float width => node.size.X * node.scale.X;

    /// <summary>From the left edge of the sky.</summary>
    private float leftEdge
    {
        get => node.position.X + (sky.X - width) / 2;
        set => node.position = node.position with { X = value - (sky.X - width) / 2 };
    }

    /// <summary>From 0 at the foot of the scene to 1 at its top.</summary>
    private float height
    {
        get => node.position.Y / sky.Y + 0.5f;
        set => node.position = node.position with { Y = (value - 0.5f) * sky.Y };
    }

    protected override void OnEnable()
    {
        if (_baseScale != null)
            return;
        _baseScale = node.scale.X;
        ApplyDepth();
        leftEdge = Rand((-width, sky.X));
    }

    protected override void Update()
    {
        leftEdge += sky.X * SpeedFractionPerSec * _depthSpeedMul * frameTime;
        if (leftEdge <= sky.X)
            return;
        height = Math.Clamp(height + Rand((-HeightJitter, HeightJitter)), 0, 1);
        ApplyDepth();
        leftEdge = -width - sky.X * Rand((0, LongestGap));
    }

    private void ApplyDepth()
    {
        var nearness = Curves.Between(0.4f, 0.95f, height);
        _depthSpeedMul = float.Lerp(0.55f, 1, nearness);
        node.scale = new Vector2(_baseScale!.Value * float.Lerp(0.78f, 1, nearness));
    }
}
