/*
 * Adds one node to a stage and fills it with lines, dots and rectangles read from the stage's
 * birds and butterflies. Show takes their places once, so it must be called again to follow what
 * has moved; Hide only empties the node, which stays for the next Show.
 */
using System.Numerics;
using Avalonia;
using Avalonia.Media;

namespace Tovin.Wellbeing;

/// <summary>Draws over a stage where its birds perch and fly and where its butterflies may go, as it is at that moment.</summary>
public sealed class GardenDebugOverlay(SceneNode stageRoot)
{
    private const double PERCH_DOT = 44;
    private const double HOME_DOT = 66;
    private const double ROUTE_THICKNESS = 5;
    private const double ButterflyDot = 30;

    private static readonly Color[] BirdColors = [Color.Parse("#FF5940"), Color.Parse("#FFD933"), Color.Parse("#4CD9FF"), Color.Parse("#FF66E6")];

    /// <summary>
    /// Smaller depths lie nearer to the viewer, so the lowest one puts the marks in front of the
    /// stage. As a child of the stage's root, the node is hidden along with it.
    /// </summary>
    private readonly SceneNode _node = stageRoot.Add(depth: float.MinValue);

    public void Show()
    {
        Drawing[] marks =
        [
            .. stageRoot.Find<BirdFlight>().SelectMany((bird, index) => DrawBird(bird, BirdColors[index % BirdColors.Length])),
            .. stageRoot.Find<GardenButterfly>().SelectMany(DrawButterfly),
        ];
        _node.art = marks.Length > 0 ? new Art(marks, default) { isStill = true } : null;
    }

    public void Hide() => _node.art = null;

    private static IEnumerable<Drawing> DrawBird(BirdFlight bird, Color color)
    {
        var route = new Pen(new SolidColorBrush(color, 0.45), ROUTE_THICKNESS);
        // Joins each pair of perches once: three perches give three lines.
        foreach (var (index, from) in bird.Perches.Index())
        {
            foreach (var to in bird.Perches.Skip(index + 1))
                yield return new GeometryDrawing { Geometry = new LineGeometry(ToPoint(from.position), ToPoint(to.position)), Pen = route };
        }
        // Comes after the lines, so that the dots lie on top. The first perch gets the larger dot:
        // at scale 0.5 it is 33 wide, another 22.
        foreach (var (index, perch) in bird.Perches.Index())
            yield return DrawDot(perch.position, (index == 0 ? HOME_DOT : PERCH_DOT) * perch.scale, color);
    }

    private static IEnumerable<Drawing> DrawButterfly(GardenButterfly butterfly) =>
    [
        new GeometryDrawing
        {
            // Bottom is Y plus height, the upper edge where Y points up. An area with Y -1480 and
            // height 560 has Bottom -920, and is drawn from 920 down to 1480.
            Geometry = new RectangleGeometry(butterfly.AreaLocal.WithY(-butterfly.AreaLocal.Bottom)),
            Brush = new SolidColorBrush(Color.Parse("#1F59FF73")),
        },
        DrawDot(butterfly.node.position, ButterflyDot, Color.Parse("#E626BF40")),
    ];

    private static GeometryDrawing DrawDot(Vector2 position, double diameter, Color color) => new()
    {
        Geometry = new EllipseGeometry { Center = ToPoint(position), RadiusX = diameter / 2, RadiusY = diameter / 2 },
        Brush = new SolidColorBrush(color),
    };

    /// <summary>
    /// Y points up in the scene but down in a drawing: (46, -512) becomes (46, 512).
    /// </summary>
    private static Point ToPoint(Vector2 position) => new(position.X, -position.Y);
}
