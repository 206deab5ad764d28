/*
 * Draws a full ring and, over it, a quarter arc in a second colour. Both are laid out around the
 * origin in a square of DesignSize, which Render scales and moves to the middle of the control.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>A quarter of a ring that goes round while something takes its time. The theme turns it.</summary>
public class WaitingRing : Control
{
    private const double DesignSize = 40;
    private const double Radius = 16;
    /// <summary>
    /// Half of it lies outside Radius, so the ring reaches 18.5 of the 20 units available.
    /// </summary>
    private const double Thickness = 5;

    protected override Size MeasureOverride(Size availableSize) => new(DesignSize, DesignSize);

    public override void Render(DrawingContext context)
    {
        // The shorter side counts, so the ring stays round: 80 by 60 gives 1.5.
        var scale = Math.Min(Bounds.Width, Bounds.Height) / DesignSize;
        var center = new Rect(Bounds.Size).Center;
        // Scaling comes first; the other way round the centre would be scaled too.
        using (context.PushTransform(Matrix.CreateScale(scale, scale) * Matrix.CreateTranslation(center)))
        {
            context.DrawEllipse(null, CreatePen(SkinColorDefinitions.Neutral_200), default, Radius, Radius);
            context.DrawGeometry(
                null, CreatePen(SkinColorDefinitions.Palette1_300),
                StreamGeometry.Parse(FormattableString.Invariant($"M0 {-Radius}A{Radius} {Radius} 0 0 1 {Radius} 0")));
        }
    }

    private static Pen CreatePen(SkinColorDefinitions color) =>
        new(UISkinManager.GetBrush(color), Thickness, lineCap: PenLineCap.Round);
}
