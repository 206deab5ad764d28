using System.Numerics;

namespace Tovin.Wellbeing;

/// <summary>Where the numbers of the energy chart stand, so that they are whole, even and never touch each other.</summary>
public static class EnergyAxes
{
    /// <summary>The room that a label takes, in sizes of its letters.</summary>
    private const double LABEL_HEIGHT_RATIO = 2.2;
    private const double LABEL_WIDTH_RATIO = 4.5;

    private static readonly int[] Y_STEPS = [5, 10, 20, 25, 50, 100, 200, 250, 500, 1000, 2000];

    /// <summary>The numbers beside the chart, from below: all steps that the curve needs, with 0 among them.</summary>
    public static int[] GetEnergies(IEnumerable<Vector2> points, double height, double fontSize)
    {
        var energies = points.Select(point => point.Y).Append(0).ToList();
        var fitting = Math.Max(2, (int)(height / (fontSize * LABEL_HEIGHT_RATIO)) + 1);
        return Y_STEPS.Select(GetEnergies).FirstOrDefault(labels => labels.Length <= fitting) ?? GetEnergies(Y_STEPS[^1]);

        int[] GetEnergies(int step)
        {
            var first = (int)Math.Floor(energies.Min() / step);
            var last = Math.Max(first + 1, (int)Math.Ceiling(energies.Max() / step));
            return [.. Enumerable.Range(first, last - first + 1).Select(count => count * step)];
        }
    }

    /// <summary>Which of the labels below the chart are written: the first, the last, and as many as fit at equal distances.</summary>
    public static IEnumerable<int> GetTimes(int count, double width, double fontSize)
    {
        var distance = Math.Clamp((int)Math.Ceiling(fontSize * LABEL_WIDTH_RATIO * count / Math.Max(width, 1)), 1, count - 1);
        while ((count - 1) % distance != 0)
            distance++;
        return Enumerable.Range(0, count).Where(label => label % distance == 0);
    }
}
