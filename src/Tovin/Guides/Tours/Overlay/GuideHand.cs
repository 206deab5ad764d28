/*
 * Loops a tapping motion on a hand picture. ArrangeAt places the fingertip and stores the
 * direction; Move then advances the phase by the elapsed seconds and rebuilds the matrix from
 * both. The fingertip is the transform origin, so scaling and turning leave it in place.
 */
using Avalonia;
using Avalonia.Media;

namespace Tovin.Guides;

/// <summary>The hand that shows where to press: it backs away, comes back and taps.</summary>
internal sealed class GuideHand : SvgPicture
{
    public const double SIZE = 190 * Units.ToDip;
    public const double TAP_SECONDS = 1.1;
    public const double TAP_TRAVEL = 16 * Units.ToDip;

    /// <summary>The fingertip in the picture, which points up.</summary>
    public static readonly Point TIP_PIVOT = new(0.504 * SIZE, 0.078 * SIZE);

    private readonly MatrixTransform _motion = new();
    private double _phase;
    private bool _pointsDown;

    public GuideHand()
    {
        (Source, IsHitTestVisible, RenderTransform) = ("hand", false, _motion);
        RenderTransformOrigin = new RelativePoint(TIP_PIVOT, RelativeUnit.Absolute);
    }

    /// <summary>From the fingertip to the wrist.</summary>
    public static double length => SIZE - TIP_PIVOT.Y;

    public void ArrangeAt(Point tip, bool down)
    {
        _pointsDown = down;
        Arrange(new Rect(tip - TIP_PIVOT, new Size(SIZE, SIZE)));
        // Zero seconds keep the phase but apply the new direction at once.
        Move(0);
    }

    public void Move(double seconds)
    {
        _phase = (_phase + seconds / TAP_SECONDS) % 1;
        // Farthest at phase 0.6, back at 0.85; then the scale dips to 0.94 at 0.925.
        var away = _phase < 0.6 ? Smooth(_phase / 0.6) : 1 - Smooth((_phase - 0.6) * 4);
        var scale = _phase > 0.85 ? 1 - 0.06 * Math.Sin((_phase - 0.85) * Math.PI / 0.15) : 1;
        // Rotation comes last, so a hand pointing down backs away upwards.
        _motion.Matrix = Matrix.CreateScale(scale, scale) * Matrix.CreateTranslation(0, TAP_TRAVEL * away) * Matrix.CreateRotation(_pointsDown ? Math.PI : 0);
    }

    private static double Smooth(double x) => x >= 1 ? 1 : x * x * (3 - 2 * x);
}
