using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;
using Avalonia.Rendering;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Guides;

/// <summary>Dims the window and takes its clicks, but for an outlined hole.</summary>
internal sealed class GuideHoleShape : Control, ICustomHitTest
{
    public const double RADIUS = 28 * Units.ToDip;
    public const double RING_THICKNESS = 6 * Units.ToDip;

    public GuideHoleShape() => this.WhileAttached(lifetime => UISkinManager.onSkinChanged.Listen(lifetime, InvalidateVisual));

    /// <summary>Empty for none.</summary>
    public Rect hole
    {
        get;
        set
        {
            field = value;
            InvalidateVisual();
        }
    }

    /// <summary>Whether clicks pass through the hole.</summary>
    public bool isOpen { get; set; }

    public bool HitTest(Point point) => !isOpen || !hole.ContainsExclusive(point);

    public override void Render(DrawingContext context)
    {
        var radius = Math.Min(RADIUS, Math.Min(hole.Width, hole.Height) / 2);
        var opening = new RectangleGeometry(hole, radius, radius);
        var dimmed = new CombinedGeometry(GeometryCombineMode.Exclude, new RectangleGeometry(new Rect(Bounds.Size)), opening);
        context.DrawGeometry(UISkinManager.GetBrush(SkinColorDefinitions.Black_060), null, dimmed);
        if (radius > 0)
            context.DrawGeometry(null, new Pen(UISkinManager.GetBrush(SkinColorDefinitions.Palette1_200), RING_THICKNESS), opening);
    }
}
