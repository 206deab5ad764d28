/*
 * Draws a level and a threshold, both given as parts of the gauge's height. Show keeps new values
 * and asks for a redraw only when they differ from the ones kept, and Render draws outline,
 * filling and threshold line from them. A change of skin redraws too, since Render looks up its
 * brushes each time.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ambiances;

/// <summary>An upright gauge that fills from green over yellow to red, with a line across it where the threshold lies.</summary>
public sealed class SensorGauge : Control
{
    /// <summary>
    /// Room on both sides for the threshold line, which runs past the outline.
    /// </summary>
    private const double Overhang = 10;
    private const double Radius = 36;

    public SensorGauge()
    {
        (Width, Height) = (120 + 2 * Overhang, 260);
        this.WhileAttached(lifetime => UISkinManager.onSkinChanged.Listen(lifetime, InvalidateVisual));
    }

    /// <summary>From 0 to 1.</summary>
    public double level { get; private set; }

    public double threshold { get; private set; }

    public void Show(double newLevel, double newThreshold)
    {
        // With a height of 260, a level of 0.501 becomes 130/260, the same as 0.5, and causes no
        // redraw.
        newLevel = Math.Round(newLevel * Height) / Height; // less than a point is not worth a frame
        if (newLevel == level && newThreshold == threshold)
            return;
        (level, threshold) = (newLevel, newThreshold);
        InvalidateVisual();
    }

    public override void Render(DrawingContext context)
    {
        var outline = new Rect(Bounds.Size).Deflate(new Thickness(Overhang + 1, 1));
        var inside = outline.Deflate(5);
        var ink = UISkinManager.GetBrush(SkinColorDefinitions.Neutral_700);
        context.DrawRectangle(null, new Pen(UISkinManager.GetBrush(SkinColorDefinitions.Neutral_300), 2), outline, Radius, Radius);
        if (level > 0)
        {
            // The radius shrinks by the same 5 as the rectangle, so the filling follows the inner
            // curve. The clip ends with this block and does not cut the threshold line.
            using var _ = context.PushClip(new RoundedRect(inside, Radius - 5));
            var filled = new Rect(new Point(inside.Left, TopOf(level)), inside.BottomRight);
            context.FillRectangle(new SolidColorBrush(ColorOf(level), 0.55), filled);
            context.FillRectangle(ink, filled.WithHeight(3));
        }
        var line = new Pen(ink, 3, lineCap: PenLineCap.Round);
        context.DrawLine(line, new Point(2, TopOf(threshold)), new Point(Bounds.Width - 2, TopOf(threshold)));

        double TopOf(double part) => inside.Bottom - part * inside.Height;
    }

    /// <summary>
    /// Level 0 gives (0, 255, 0), 0.5 gives (255, 235, 4) and 1 gives (255, 0, 0): red rises over
    /// the lower half, green falls away over the upper.
    /// </summary>
    private static Color ColorOf(double level)
    {
        var (rise, fall) = (Math.Min(1, 2 * level), Math.Min(1, 2 - 2 * level));
        return Color.FromRgb((byte)(255 * rise), (byte)((255 - 20 * rise) * fall), (byte)(4 * rise * fall));
    }
}
