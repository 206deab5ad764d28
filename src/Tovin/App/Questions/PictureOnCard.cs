using Avalonia;
using Avalonia.Controls;

namespace Tovin.App;

/// <summary>
/// A card and a picture that stands on it, in a roomy window beside it. The first child is the picture, the second one the
/// card; the picture has only the height that the card leaves.
/// </summary>
public class PictureOnCard : Panel
{
    private const double PictureWidth = 240;
    private const double PictureHeight = 160;
    private const double SmallestPicture = 64;
    private const double CardWidth = 520;

    static PictureOnCard() => AffectsMeasure<PictureOnCard>(Layout.ShapeProperty);

    protected override Size MeasureOverride(Size available)
    {
        Children[1].Measure(available.WithWidth(Math.Min(CardWidth, available.Width)));
        Children[0].Measure(Place(available).picture.Size);
        return default; // it fills the place that it is given
    }

    protected override Size ArrangeOverride(Size final)
    {
        var (picture, card) = Place(final);
        Children[0].Arrange(picture);
        Children[1].Arrange(card);
        return final;
    }

    private (Rect picture, Rect card) Place(Size size)
    {
        var width = Math.Min(CardWidth, size.Width);
        var height = Math.Min(Children[1].DesiredSize.Height, size.Height);
        var left = (size.Width - width) / 2;
        if (Layout.GetShape(this) == WindowShape.Roomy)
        {
            return (
                new Rect(left - PictureWidth, (size.Height - PictureHeight) / 2, PictureWidth, PictureHeight),
                new Rect(left, (size.Height - height) / 2, width, height));
        }
        var above = Math.Min(PictureHeight, size.Height - height);
        if (above < SmallestPicture)
            above = 0;
        return (new Rect(0, 0, size.Width, above), new Rect(left, above, width, height));
    }
}
