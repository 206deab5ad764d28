using Avalonia;
using Avalonia.Controls;
using Avalonia.Layout;

namespace Tovin.Ui;

/// <summary>
/// A picture and a sheet that lies over its foot, in a wide window over its right half.
/// The first child is the picture, the second one the sheet; what the sheet needs in height the picture gives up.
/// </summary>
public class PictureSheet : Panel
{
    public static readonly StyledProperty<double> PictureHeightProperty = AvaloniaProperty.Register<PictureSheet, double>(nameof(PictureHeight), 316);

    private const double SmallestPicture = 96;
    private const double Corner = 28;

    static PictureSheet() => AffectsMeasure<PictureSheet>(PictureHeightProperty, Layout.ShapeProperty);

    public double PictureHeight { get => GetValue(PictureHeightProperty); set => SetValue(PictureHeightProperty, value); }

    private bool IsWide => Layout.GetShape(this) != WindowShape.Portrait;

    protected override Size MeasureOverride(Size available)
    {
        var sheet = (Border)Children[1];
        sheet.CornerRadius = IsWide ? new CornerRadius(Corner, 0, 0, Corner) : new CornerRadius(Corner, Corner, 0, 0);
        if (sheet.Child is ScrollViewer { Content: Control form })
            form.VerticalAlignment = IsWide ? VerticalAlignment.Center : VerticalAlignment.Top;
        sheet.Measure(IsWide ? available.WithWidth(available.Width / 2) : available);
        Place(available, (child, rect) => child.Measure(rect.Size));
        return available;
    }

    protected override Size ArrangeOverride(Size final)
    {
        Place(final, (child, rect) => child.Arrange(rect));
        return final;
    }

    private void Place(Size size, Action<Control, Rect> put)
    {
        var edge = IsWide ? size.Width / 2 : Math.Clamp(size.Height - Children[1].DesiredSize.Height, SmallestPicture, PictureHeight);
        put(Children[0], IsWide ? new Rect(0, 0, edge + Corner, size.Height) : new Rect(0, 0, size.Width, edge + Corner));
        put(Children[1], IsWide ? new Rect(edge, 0, size.Width - edge, size.Height) : new Rect(0, edge, size.Width, size.Height - edge));
    }
}
