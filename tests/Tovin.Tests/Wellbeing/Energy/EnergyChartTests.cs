/*
 * Checks which numbers are written along the two axes of the energy chart, by calling EnergyAxes
 * with sizes alone and comparing the labels as one string.
 */
using System.Numerics;
using Tovin.Wellbeing;

namespace Tovin.Tests.Wellbeing;

/// <summary>The numbers along the energy chart.</summary>
public class EnergyChartTests
{
    /// <summary>
    /// Zero is included even if the curve stays on one side of it: -2 to -9 gives -10 -5 0. For 20
    /// to -3, steps of 5 need five gaps of 24 in a height of 120; at 60 the step grows to 20.
    /// </summary>
    [Theory]
    [InlineData("room for all steps", 120, "20 -3", "-5 0 5 10 15 20")]
    [InlineData("half the height", 60, "20 -3", "-20 0 20")]
    [InlineData("nothing left all day", 120, "0 0", "0 5")]
    [InlineData("always in debt", 120, "-2 -9", "-10 -5 0")]
    [InlineData("a week", 120, "140 66", "0 50 100 150")]
    [InlineData("a week on a large screen", 1000, "140 140", "0 20 40 60 80 100 120 140")]
    [InlineData("an enormous budget", 60, "7000000 6999990", "0 5000000 10000000")]
    [InlineData("in debt without room", 0, "20 -3", "-20 0 20")]
    [InlineData("no height at all", 0, "20 12", "0 20")]
    public void The_energies_beside_the_chart_are_whole_steps_that_fit(string what, double height, string curve, string expected)
    {
        var points = curve.Split(' ').Select((energy, hour) => new Vector2(hour, float.Parse(energy)));
        var labels = string.Join(" ", EnergyAxes.GetEnergies(points, height, 9.6));
        Assert.True(expected == labels, $"{what}: {labels}");
    }

    /// <summary>
    /// The last point keeps its label: 25 points end at 24, which steps of 8 reach exactly. Without
    /// any width the first and last remain.
    /// </summary>
    [Theory]
    [InlineData(25, 128, "0 8 16 24")]
    [InlineData(25, 150, "0 8 16 24")] // steps of 7 would leave no room before the last one
    [InlineData(25, 2000, "0 1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 18 19 20 21 22 23 24")]
    [InlineData(7, 80, "0 6")]
    [InlineData(7, 0, "0 6")]
    public void The_times_below_the_chart_stand_at_equal_distances(int count, double width, string expected) =>
        Assert.Equal(expected, string.Join(" ", EnergyAxes.GetTimes(count, width, 8.8)));
}
