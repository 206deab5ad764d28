using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;
using Avalonia.Rendering;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Guides;

/// <summary>Dims the window and takes its clicks, but for an outlined hole and the alert button.</summary>
internal sealed class GuideHoleShape : Control, ICustomHitTest
{
    public const double RADIUS = 28 * Units.ToDip;
    public const double RING_THICKNESS = 6 * Units.ToDip;

    /// <summary>Light enough to be found, too dark to be taken for what the step points at.</summary>
    private const double AlertShade = 0.8;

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

    /// <summary>Where the alert button is, which can always be clicked. Empty for none.</summary>
    public Rect alert { get; set; }

    /// <summary>What of the alert button is a little less dimmed: its circle, where it has one.</summary>
    public Rect alertLight
    {
        get;
        set
        {
            if (field != value)
                InvalidateVisual();
            field = value;
        }
    }

    /// <summary>Whether clicks pass through the hole.</summary>
    public bool isOpen { get; set; }

    public bool HitTest(Point point) => !(isOpen && hole.ContainsExclusive(point)) && !alert.ContainsExclusive(point);

    public override void Render(DrawingContext context)
    {
        var (opening, spared) = (Rounded(hole, RADIUS), Rounded(alertLight, alertLight.Width == alertLight.Height ? alertLight.Width / 2 : RADIUS));
        var dimmed = new CombinedGeometry(GeometryCombineMode.Exclude, new RectangleGeometry(new Rect(Bounds.Size)), opening);
        var shade = UISkinManager.GetBrush(SkinColorDefinitions.Black_060);
        context.DrawGeometry(shade, null, new CombinedGeometry(GeometryCombineMode.Exclude, dimmed, spared));
        using (context.PushOpacity(AlertShade))
            context.DrawGeometry(shade, null, new CombinedGeometry(GeometryCombineMode.Intersect, dimmed, spared));
        if (opening.RadiusX > 0)
            context.DrawGeometry(null, new Pen(UISkinManager.GetBrush(ring), RING_THICKNESS), opening);
    }

    /// <summary>Light in every skin. In a dark one it alone shows the hole, which is hardly lighter than what is dimmed.</summary>
    private static SkinColorDefinitions ring => UISkinManager.currentModel.isDark ? SkinColorDefinitions.Palette1_500 : SkinColorDefinitions.Palette1_200;

    private static RectangleGeometry Rounded(Rect place, double radius)
    {
        radius = Math.Min(radius, Math.Min(place.Width, place.Height) / 2);
        return new RectangleGeometry(place, radius, radius);
    }
}
