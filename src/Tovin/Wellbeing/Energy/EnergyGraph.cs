/*
 * Keeps a copy of the numbers it is given and draws them afresh on each render, scaled to the size
 * the control has then.
 */
using Avalonia;
using Avalonia.Controls;
using Avalonia.Media;

namespace Tovin.Wellbeing;

/// <summary>The plainest chart: points at equal distances, joined by a line, without axes. The largest value reaches the top.</summary>
public class EnergyGraph : Control
{
    private const double PointRadius = 4;
    private const double LineThickness = 3;

    private float[] _values = [];

    public Color lineColor { get; set; } = Colors.Lime;

    public void ShowGraph(IEnumerable<float> values)
    {
        _values = [.. values];
        InvalidateVisual();
    }

    public override void Render(DrawingContext context)
    {
        // Without a value above zero, or without values, this is 1, so that the division below
        // stays finite.
        var largest = _values.DefaultIfEmpty().Max() is > 0 and var max ? max : 1;
        var distance = Bounds.Width / Math.Max(1, _values.Length - 1);
        // At a height of 100 the values 2 and 4 lie at 50 and 0, as y grows downwards.
        Point[] points = [.. _values.Select((value, i) => new Point(distance * i, Bounds.Height * (1 - value / largest)))];
        var pen = new Pen(lineColor.ToUInt32(), LineThickness);
        foreach (var (from, to) in points.Zip(points.Skip(1)))
            context.DrawLine(pen, from, to);
        foreach (var point in points)
            context.DrawEllipse(pen.Brush, null, point, PointRadius, PointRadius);
    }
}
