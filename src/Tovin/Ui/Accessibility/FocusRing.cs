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

    private (Rect Free, Rect Notice) _cut;

    public FocusRing() => LayoutUpdated += (_, _) => ClipToFreePart();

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

    /// <summary>The ring lies above everything. It must not be drawn over a notice, or a bar under which its control has scrolled.</summary>
    private void ClipToFreePart()
    {
        if (AdornerLayer.GetAdornedElement(this) is not { } control)
            return;
        var scroll = control.FindAncestorOfType<ScrollViewer>();
        var notice = Shell.current?.root.notices.Children.FirstOrDefault(card => card.IsVisible && !card.IsVisualAncestorOf(control));
        var cut = (scroll != null ? Place(scroll, FreePartOf(scroll)).Inflate(Distance) : new Rect(Bounds.Size), notice != null ? Place(notice, new Rect(notice.Bounds.Size)) : default);
        if (cut == _cut)
            return;
        _cut = cut;
        Clip = new CombinedGeometry(GeometryCombineMode.Exclude, new RectangleGeometry(_cut.Free), new RectangleGeometry(_cut.Notice));

        Rect Place(Visual part, Rect rect) =>
            part.TransformToVisual(control) is { } toControl ? rect.TransformToAABB(toControl).Translate(new Vector(-Margin.Left, -Margin.Top)) : default;
    }
}
