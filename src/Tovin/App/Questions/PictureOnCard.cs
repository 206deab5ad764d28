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
        Place(available, (child, rect) => child.Measure(rect.Size));
        return default; // it fills the place that it is given
    }

    protected override Size ArrangeOverride(Size final)
    {
        Place(final, (child, rect) =>
        {
            child.Measure(rect.Size); // a card that was last measured without a limit would not scroll
            child.Arrange(rect);
        });
        return final;
    }

    private void Place(Size size, Action<Control, Rect> put)
    {
        var (picture, card) = (Children[0], Children[1]);
        var width = Math.Min(CardWidth, size.Width);
        card.Measure(new Size(width, double.PositiveInfinity));
        var height = Math.Min(card.DesiredSize.Height, size.Height);
        var left = (size.Width - width) / 2;
        if (Layout.GetShape(this) == WindowShape.Roomy)
        {
            put(picture, new Rect(left - PictureWidth, (size.Height - PictureHeight) / 2, PictureWidth, PictureHeight));
            put(card, new Rect(left, (size.Height - height) / 2, width, height));
            return;
        }
        var above = Math.Min(PictureHeight, size.Height - height);
        if (above < SmallestPicture)
            above = 0;
        put(picture, new Rect(0, 0, size.Width, above));
        put(card, new Rect(left, above, width, height));
    }
}
