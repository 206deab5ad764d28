/*
 * Turns an SVG file into Avalonia drawings that can be shown whole and moved in parts. The
 * constructor reads the view box, then the gradients, then walks the elements: ReadGroup and
 * ReadNamedGroup call each other down the tree, and ReadShape makes the leaves. A g with an id
 * also lands in Groups, whose outer DrawingGroup is the very one in the Root tree, so a transform
 * set there moves that part of the picture. Malformed numbers throw while loading.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Avalonia;
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>A packaged picture, read from its SVG file. Knows the shapes that these files use, and no others.</summary>
public sealed partial class SvgDrawing
{
    /// <summary>
    /// A part that can move: set <see cref="Drawing"/>'s transform. <see cref="Pivot"/> is the point it turns around,
    /// where the file names one.
    /// </summary>
    public sealed record Group(DrawingGroup Drawing, Point? Pivot);

    private readonly Dictionary<string, Group> _groups = [];
    private readonly Dictionary<string, IBrush> _gradients = [];

    private SvgDrawing(XElement file)
    {
        var box = Numbers(Text(file, "viewBox")!);
        ViewBox = new Rect(box[0], box[1], box[2], box[3]);
        // Gradients come before the shapes, because ReadBrush looks them up while the shapes are
        // read. The key has the form that a fill uses, so the id "sky" is kept as "url(#sky)".
        foreach (var gradient in file.Descendants().Where(element => element.Name.LocalName == "linearGradient"))
            _gradients[$"url(#{Text(gradient, "id")})"] = ReadGradient(gradient);
        Root = ReadGroup(file);
    }

    public Rect ViewBox { get; }

    public DrawingGroup Root { get; }

    public IReadOnlyDictionary<string, Group> Groups => _groups;

    /// <summary>Reads a file of Assets/Pictures, named without its ending.</summary>
    public static SvgDrawing Load(string name)
    {
        using var file = PackagedFiles.Open($"Pictures/{name}.svg");
        return new SvgDrawing(XElement.Load(file));
    }

    /// <summary>
    /// Children are added in file order, which is also the order they are painted in. Elements that
    /// ReadShape does not know, such as defs, are left out with all they contain.
    /// </summary>
    private DrawingGroup ReadGroup(XElement element)
    {
        var group = new DrawingGroup();
        foreach (var child in element.Elements())
        {
            if (child.Name.LocalName == "g")
                group.Children.Add(ReadNamedGroup(child));
            else if (ReadShape(child) is { } shape)
                group.Children.Add(shape);
        }
        return group;
    }

    /// <summary>The file's own transform stays on an inner group, so that the outer one is free for movement.</summary>
    private DrawingGroup ReadNamedGroup(XElement element)
    {
        var content = ReadGroup(element);
        // A data-root point goes first; without it the centre of the file's own transform serves,
        // and without that the pivot stays null.
        var pivot = Text(element, "data-root") is { } root ? ToPoint(Numbers(root)) : (Point?)null;
        if (Text(element, "transform") is { } transform)
        {
            content.Transform = new MatrixTransform(ReadTransform(transform, out var center));
            pivot ??= center;
        }
        var outer = new DrawingGroup { Children = { content } };
        if (Text(element, "id") is { } name)
            _groups[name] = new Group(outer, pivot);
        return outer;
    }

    private Drawing? ReadShape(XElement element)
    {
        Geometry? geometry = element.Name.LocalName switch
        {
            "path" => StreamGeometry.Parse(Text(element, "d")!),
            "ellipse" => Ellipse(element, Number(element, "rx"), Number(element, "ry")),
            "circle" => Ellipse(element, Number(element, "r"), Number(element, "r")),
            "rect" => new RectangleGeometry(
                new Rect(Number(element, "x"), Number(element, "y"), Number(element, "width"), Number(element, "height")),
                Number(element, "rx"), Number(element, "rx")),
            _ => null,
        };
        if (geometry is null)
            return null;
        if (Text(element, "transform") is { } transform)
            geometry.Transform = new MatrixTransform(ReadTransform(transform, out _));
        var shape = new GeometryDrawing { Geometry = geometry, Brush = ReadBrush(Text(element, "fill")), Pen = ReadPen(element) };
        // GeometryDrawing has no opacity of its own, so a group around the shape carries it.
        return Text(element, "opacity") is null
            ? shape
            : new DrawingGroup { Opacity = Number(element, "opacity"), Children = { shape } };
    }

    /// <summary>
    /// A shape without a fill stays unfilled here, where SVG itself would paint it black.
    /// </summary>
    private IBrush? ReadBrush(string? value) => value switch
    {
        null or "none" => null,
        _ => _gradients.TryGetValue(value, out var gradient) ? gradient : Brush.Parse(value).ToImmutable(),
    };

    private IPen? ReadPen(XElement element) => ReadBrush(Text(element, "stroke")) is not { } brush ? null : new Pen(
        brush,
        Number(element, "stroke-width"),
        lineCap: Text(element, "stroke-linecap") == "round" ? PenLineCap.Round : PenLineCap.Flat,
        lineJoin: Text(element, "stroke-linejoin") == "round" ? PenLineJoin.Round : PenLineJoin.Miter).ToImmutable();

    /// <summary>
    /// The points are parts of the painted shape's box, from 0 to 1, and a missing attribute counts
    /// as 0. A percent sign would make the parsing throw.
    /// </summary>
    private static IBrush ReadGradient(XElement element)
    {
        var gradient = new LinearGradientBrush
        {
            StartPoint = new RelativePoint(Number(element, "x1"), Number(element, "y1"), RelativeUnit.Relative),
            EndPoint = new RelativePoint(Number(element, "x2"), Number(element, "y2"), RelativeUnit.Relative),
        };
        foreach (var stop in element.Elements())
            gradient.GradientStops.Add(new GradientStop(Color.Parse(Text(stop, "stop-color")!), Number(stop, "offset")));
        return gradient.ToImmutable();
    }

    /// <param name="center">The point that the transform turns around, or that it moves the origin to.</param>
    private static Matrix ReadTransform(string text, out Point? center)
    {
        center = null;
        var matrix = Matrix.Identity;
        foreach (Match part in TransformPart().Matches(text))
        {
            var values = Numbers(part.Groups[2].Value);
            // SVG applies the part written last first, and Avalonia applies the left factor first,
            // so each new part goes on the left. With "translate(10 0) scale(2)" the point (1, 0)
            // is scaled to (2, 0) and then moved to (12, 0).
            matrix = part.Groups[1].Value switch
            {
                "translate" => Matrix.CreateTranslation(values[0], values[1]),
                "scale" => Matrix.CreateScale(values[0], values[0]),
                _ when values.Length == 3 => Matrix.CreateRotation(Matrix.ToRadians(values[0]), ToPoint(values[1..])),
                _ => Matrix.CreateRotation(Matrix.ToRadians(values[0])),
            } * matrix;
            // The first part with two or more values sets the centre: "rotate(30 50 60)" gives
            // (50, 60), "translate(10 20)" gives (10, 20), while "rotate(30)" gives none.
            if (values.Length > 1)
                center ??= ToPoint(values[^2..]);
        }
        return matrix;
    }

    private static EllipseGeometry Ellipse(XElement element, double radiusX, double radiusY) => new()
    {
        Center = new Point(Number(element, "cx"), Number(element, "cy")),
        RadiusX = radiusX,
        RadiusY = radiusY,
    };

    private static string? Text(XElement element, string name) => element.Attribute(name)?.Value;

    /// <summary>
    /// A missing attribute counts as 0. The invariant culture keeps the point as decimal sign
    /// whatever the user's language.
    /// </summary>
    private static double Number(XElement element, string name) =>
        Text(element, name) is { } text ? double.Parse(text, CultureInfo.InvariantCulture) : 0;

    /// <summary>
    /// Only spaces part the numbers: "0 0 24 24" gives four.
    /// </summary>
    private static double[] Numbers(string text) =>
        [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(part => double.Parse(part, CultureInfo.InvariantCulture))];

    private static Point ToPoint(double[] values) => new(values[0], values[1]);

    /// <summary>
    /// Splits "rotate(30 50 60)" into the name and the text between the brackets.
    /// </summary>
    [GeneratedRegex(@"(\w+)\(([^)]*)\)")]
    private static partial Regex TransformPart();
}
