using Avalonia;
using Avalonia.Media;

namespace Tovin.Guides;

/// <summary>The mascot behind the bubble: it breathes, and hops into each new pose.</summary>
internal sealed class GuideCharacter : SvgPicture
{
    public const double HOP_SECONDS = 0.35;
    public const double HOP_HEIGHT = 22 * Units.ToDip;
    public const double BREATH_SECONDS = 2.8;
    public const double BREATH_SCALE = 0.012;

    public static readonly Size SIZE = new Size(540, 360) * Units.ToDip;

    private const double Squash = 0.04;

    private readonly MatrixTransform _body = new();
    private double _age;
    private double _hopStart;

    public GuideCharacter()
    {
        (IsHitTestVisible, RenderTransform) = (false, _body);
        RenderTransformOrigin = new RelativePoint(0.5, 1, RelativeUnit.Relative);
        Move(0);
    }

    /// <summary>The names stand in those of the pictures.</summary>
    public enum Pose
    {
        Hello = 0,
        Point = 1,
        Present = 2,
        Happy = 3,
    }

    public void SetPose(Pose pose)
    {
        var picture = $"mascot-{pose}";
        if (Source != picture)
            (Source, _hopStart) = (picture, _age);
    }

    /// <summary>Mirrored: it stands at the right, and the pictures point to the right.</summary>
    public void Move(double seconds)
    {
        _age += seconds;
        var hop = Math.Min(1, (_age - _hopStart) / HOP_SECONDS);
        var squash = Math.Sin(Math.Tau * hop) * Squash;
        var breath = Math.Sin(Math.Tau * _age / BREATH_SECONDS) * BREATH_SCALE;
        _body.Matrix = Matrix.CreateScale(-(1 + squash), 1 + breath - squash) * Matrix.CreateTranslation(0, -Math.Sin(Math.PI * hop) * HOP_HEIGHT);
    }
}
