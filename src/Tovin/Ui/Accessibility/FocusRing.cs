using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;
using Avalonia.Media;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>The ring around the control that has the keyboard focus, rounded like that control.</summary>
public class FocusRing : Border
{
    private const double Distance = 5;

    public FocusRing() => LayoutUpdated += (_, _) => ClipToViewport();

    protected override void OnAttachedToVisualTree(VisualTreeAttachmentEventArgs e)
    {
        base.OnAttachedToVisualTree(e);
        var radius = AdornerLayer.GetAdornedElement(this) switch
        {
            TemplatedControl control => control.CornerRadius,
            Border border => border.CornerRadius,
            _ => default,
        };
        CornerRadius = new CornerRadius(
            radius.TopLeft + Distance, radius.TopRight + Distance,
            radius.BottomRight + Distance, radius.BottomLeft + Distance);
    }

    /// <summary>A page may go on under the navigation bar.</summary>
    private static Rect FreePartOf(ScrollViewer scroll)
    {
        var window = TopLevel.GetTopLevel(scroll);
        var barTop = window?.TranslatePoint(new Point(0, window.Bounds.Height - Layout.GetCovered(scroll)), scroll)?.Y ?? scroll.Bounds.Height;
        return new Rect(0, 0, scroll.Bounds.Width, Math.Clamp(barTop, 0, scroll.Bounds.Height));
    }

    /// <summary>The ring lies above everything. It must not be drawn over a bar under which its control has scrolled.</summary>
    private void ClipToViewport()
    {
        var control = AdornerLayer.GetAdornedElement(this);
        if (control?.FindAncestorOfType<ScrollViewer>() is not { } scroll || scroll.TransformToVisual(control) is not { } toControl)
            return;
        var viewport = FreePartOf(scroll).TransformToAABB(toControl).Inflate(Distance).Translate(new Vector(-Margin.Left, -Margin.Top));
        if ((Clip as RectangleGeometry)?.Rect != viewport)
            Clip = new RectangleGeometry(viewport);
    }
}
