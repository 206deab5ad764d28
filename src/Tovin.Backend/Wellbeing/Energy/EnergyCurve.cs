namespace Tovin.Backend;

/// <summary>What is left of a day's budget, as the program draws it: an event counts from the next full hour after its end.</summary>
static class EnergyCurve
{
    /// <summary>For how many of the day's first hours more than the threshold is left.</summary>
    /// <param name="changes">The points of each event, with its end in hours since the day began.</param>
    public static double HoursAbove(Account account, IEnumerable<(double End, int Points)> changes, double hours)
    {
        Span<long> byHour = stackalloc long[24];
        foreach (var (end, points) in changes)
        {
            if (Math.Ceiling(end) is var hour and >= 0 and < 24)
                byHour[(int)hour] += points;
        }
        var (left, above) = ((long)account.EnergyMaxPerDay, 0.0);
        for (var hour = 0; hour < hours; hour++)
        {
            left += byHour[hour];
            if (left > account.EnergyThresholdPerDay)
                above += Math.Min(1, hours - hour);
        }
        return above;
    }
}
