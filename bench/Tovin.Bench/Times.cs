namespace Tovin.Bench;

/// <summary>What is told of many measured times.</summary>
static class Times
{
    /// <summary>The one in the middle: what else the computer did meanwhile hardly moves it.</summary>
    public static double Median(this IReadOnlyCollection<double> times) => times.Order().ElementAt(times.Count / 2);
}
