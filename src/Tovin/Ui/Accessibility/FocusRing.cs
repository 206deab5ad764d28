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

    /// <summary>The ring lies above everything. It must not be drawn over a bar under which its control has scrolled.</summary>
    private void ClipToViewport()
    {
        var control = AdornerLayer.GetAdornedElement(this);
        if (control?.FindAncestorOfType<ScrollViewer>() is not { } scroll || scroll.TransformToVisual(control) is not { } toControl)
            return;
        var viewport = new Rect(scroll.Bounds.Size).TransformToAABB(toControl).Inflate(Distance).Translate(new Vector(-Margin.Left, -Margin.Top));
        if ((Clip as RectangleGeometry)?.Rect != viewport)
            Clip = new RectangleGeometry(viewport);
    }
}
