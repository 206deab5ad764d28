/*
 * Computes one rectangle for each of two children in Place, which serves both layout passes, so
 * that a child is measured with the size it is later arranged in. The order of the children
 * matters: the picture comes first, the words second.
 */
using Avalonia;
using Avalonia.Controls;

namespace Tovin.Wellbeing;

/// <summary>Places the garden and its words: over each other in an upright window, side by side with the garden in a frame in a wide one.</summary>
public sealed class GardenPanel : Panel
{
    private const double Edge = 32;
    private const double Gap = 16;
    private const double ColumnWidth = 360;

    static GardenPanel() => AffectsMeasure<GardenPanel>(Layout.ShapeProperty, Layout.CoveredProperty);

    protected override Size MeasureOverride(Size availableSize)
    {
        Place(availableSize, (child, rect) => child.Measure(rect.Size));
        // Asks for no room; the parent decides the size, and ArrangeOverride fills it.
        return default;
    }

    protected override Size ArrangeOverride(Size finalSize)
    {
        Place(finalSize, (child, rect) => child.Arrange(rect));
        return finalSize;
    }

    private void Place(Size size, Action<Control, Rect> put)
    {
        var (picture, words) = (Children[0], Children[1]);
        if (Layout.GetShape(this) == WindowShape.Portrait)
        {
            put(picture, new Rect(size));
            put(words, new Rect(size).Deflate(new Thickness(24, 0, 24, Layout.GetCovered(this))));
            return;
        }
        // At 1000 by 632 and text scale 1 the picture is 600 high and 300 wide, and the column
        // gets its full 360. The picture may start at 424; the 244 left over are halved, which
        // puts it at 546.
        var height = Math.Max(0, size.Height - 2 * Gap);
        var width = Math.Min(height, size.Width) / 2;
        var column = Math.Clamp(size.Width - width - 3 * Edge, 0, ColumnWidth * UITextStyleManager.scale);
        var beside = Edge + column + Edge;
        put(words, new Rect(Edge, 0, column, height + Gap));
        put(picture, new Rect(beside + Math.Max(0, size.Width - beside - Edge - width) / 2, Gap, width, height));
    }
}
