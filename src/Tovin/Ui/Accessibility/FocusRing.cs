using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;

namespace Tovin.Ui;

/// <summary>The ring around the control that has the keyboard focus, rounded like that control.</summary>
public class FocusRing : Border
{
    private const double Distance = 5;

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
}
