using System.Numerics;
using Avalonia;
using Avalonia.Media;

namespace Tovin.Wellbeing;

/// <summary>Shapes of a drawing that move as one.</summary>
/// <param name="origin">The point of the drawing that lies on the element's position.</param>
public sealed class Art(IReadOnlyList<Drawing> shapes, Point origin)
{
    public Point origin { get; } = origin;

    public Rect bounds { get; } = shapes.Select(shape => shape.GetBounds()).Aggregate((all, one) => all.Union(one));

    /// <summary>It never moves, so that it can be painted to the very pixel and copied as it is.</summary>
    public bool isStill { get; init; }

    /// <summary>Where a point of a drawing lies, seen from another one. In drawings y goes downwards.</summary>
    public static Vector2 Offset(Point point, Point from) => new((float)(point.X - from.X), (float)(from.Y - point.Y));

    public void Draw(DrawingContext context)
    {
        foreach (var shape in shapes)
            shape.Draw(context);
    }
}
