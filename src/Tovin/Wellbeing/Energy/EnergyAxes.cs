using System.Numerics;

namespace Tovin.Wellbeing;

/// <summary>Where the numbers of the energy chart stand, so that they are whole, even and never touch each other.</summary>
public static class EnergyAxes
{
    /// <summary>The room that a label takes, in sizes of its letters.</summary>
    private const double LABEL_HEIGHT_RATIO = 2.2;
    private const double LABEL_WIDTH_RATIO = 4.5;

    /// <summary>More lines than these would outweigh the curve, however much room there is.</summary>
    private const int MostEnergies = 8;

    private static readonly int[] Y_STEPS = [5, 10, 20, 25, 50, 100, 200, 250, 500, 1000, 2000];

    /// <summary>The numbers beside the chart, from below: all steps that the curve needs, with 0 among them.</summary>
    public static int[] GetEnergies(IEnumerable<Vector2> points, double height, double fontSize)
    {
        var energies = points.Select(point => point.Y).Append(0).ToList();
        var fitting = Math.Clamp((int)(height / (fontSize * LABEL_HEIGHT_RATIO)) + 1, 2, MostEnergies);
        if (energies.Min() < 0 && energies.Max() > 0)
            fitting = Math.Max(fitting, 3); // no step crosses 0 with fewer
        var step = GetSteps().First(step => Count(step) <= fitting);
        return [.. Enumerable.Range(First(step), Count(step)).Select(count => count * step)];

        int First(int step) => (int)Math.Floor(energies.Min() / step);

        int Count(int step) => Math.Max(2, (int)Math.Ceiling(energies.Max() / step) - First(step) + 1);
    }

    /// <summary>Which of the labels below the chart are written: the first, the last, and as many as fit at equal distances.</summary>
    public static IEnumerable<int> GetTimes(int count, double width, double fontSize)
    {
        var distance = Math.Clamp((int)Math.Ceiling(fontSize * LABEL_WIDTH_RATIO * count / Math.Max(width, 1)), 1, count - 1);
        while ((count - 1) % distance != 0)
            distance++;
        return Enumerable.Range(0, count).Where(label => label % distance == 0);
    }

    /// <summary>The usual steps, then round ones for a budget of many thousands, then one that holds everything.</summary>
    private static IEnumerable<int> GetSteps() =>
        [.. Y_STEPS, .. Enumerable.Range(3, 6).SelectMany(zeros => new[] { 5, 10, 20 }.Select(step => step * (int)Math.Pow(10, zeros))), int.MaxValue];
}
