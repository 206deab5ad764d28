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
        sheet.Measure(IsWide ? available.WithWidth(available.Width / 2) : available.WithHeight(Math.Max(0, available.Height - SmallestPicture)));
        Children[0].Measure(Place(available).picture.Size);
        return available;
    }

    protected override Size ArrangeOverride(Size final)
    {
        var (picture, sheet) = Place(final);
        Children[0].Arrange(picture);
        Children[1].Arrange(sheet);
        return final;
    }

    private (Rect picture, Rect sheet) Place(Size size)
    {
        if (IsWide)
            return (new Rect(0, 0, size.Width / 2 + Corner, size.Height), new Rect(size.Width / 2, 0, size.Width / 2, size.Height));
        var edge = Math.Clamp(size.Height - Children[1].DesiredSize.Height, SmallestPicture, PictureHeight);
        return (new Rect(0, 0, size.Width, edge + Corner), new Rect(0, edge, size.Width, Math.Max(0, size.Height - edge)));
    }
}
