using System.Drawing;
using System.Numerics;

namespace Tovin.Scenes.Geometry;

/// <summary>Encloses, fits and compares rectangles.</summary>
public static class UtilsRect
{
    /// <summary>The smallest rectangle around the points; without any its values are infinite.</summary>
    public static RectangleF EnglobingRect(IEnumerable<Vector2> points)
    {
        var (min, max) = (Vector2.PositiveInfinity, Vector2.NegativeInfinity);
        foreach (var point in points)
            (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
        return RectangleF.FromLTRB(min.X, min.Y, max.X, max.Y);
    }

    public static RectangleF FitInRectWithRatio(RectangleF rect, Vector2 ratio) => FitInRectWithRatio(rect, Math.Abs(ratio.X / ratio.Y));

    /// <summary>The largest rectangle of that width by height, in the middle of the given one.</summary>
    public static RectangleF FitInRectWithRatio(RectangleF rect, float ratio)
    {
        var own = Math.Abs(rect.Width / rect.Height);
        if (ratio < own)
            rect.Inflate((rect.Width * ratio / own - rect.Width) / 2, 0);
        else if (ratio > own)
            rect.Inflate(0, (rect.Height * own / ratio - rect.Height) / 2);
        return rect;
    }

    /// <summary>Whether both corners of <paramref name="rectangle"/> lie in <paramref name="rect"/>, whose far edges do not belong to it.</summary>
    /// <param name="allowInverse">Whether <paramref name="rect"/> may have a negative width or height.</param>
    public static bool Contains(RectangleF rect, RectangleF rectangle, bool allowInverse = false)
    {
        return HoldsPoint(rectangle.Left, rectangle.Top) && HoldsPoint(rectangle.Right, rectangle.Bottom);

        bool HoldsPoint(float x, float y) => Spans(rect.Left, rect.Right, x) && Spans(rect.Top, rect.Bottom, y);

        bool Spans(float from, float to, float value) => (from <= value && value < to) || (allowInverse && to < value && value <= from);
    }
}
