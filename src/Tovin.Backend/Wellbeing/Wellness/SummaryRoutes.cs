using System.Globalization;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Mvc;
using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>The report: each indicator as a row of bars.</summary>
static class SummaryRoutes
{
    public static void Map(IEndpointRouteBuilder routes) => routes.MapGet("/api/wellness/summary", GetAsync);

    internal sealed record SummaryAnswer(Dictionary<string, IndicatorAnswer> Indicators);

    internal sealed record IndicatorAnswer(string Name, string Period, string Anchor, List<BarAnswer> Bars, List<string> SeriesKeys);

    internal sealed record BarAnswer(string Bucket, Dictionary<string, double> Values);

    private static async Task<SummaryAnswer> GetAsync(
        DateOnly date, string period, [FromQuery(Name = "activity_grouping")] string? grouping, Caller caller, Indicators indicators)
    {
        if (grouping is not (null or "tag" or "category"))
            throw Failure.Invalid();
        var bars = BarsOf(date, period);
        var found = await indicators.ReadAsync(caller.Account, new(bars[0].First, bars[^1].Last), caller.Zone, byCategory: grouping == "category");
        return new(found.ToDictionary(
            one => one.Key,
            one => new IndicatorAnswer(
                one.Key, period, Midnight(date), bars.ConvertAll(bar => new BarAnswer(Midnight(bar.First), one.Value.Sum(bar))), one.Value.Series)));
    }

    /// <summary>The days that each bar sums up. A week belongs to the month of its Monday, so that no page of six months lacks or repeats one.</summary>
    private static List<Period> BarsOf(DateOnly date, string kind)
    {
        var (first, last) = Period.Around(date, kind);
        return kind switch
        {
            "year" => [.. Enumerable.Range(0, 12).Select(month => Period.Around(first.AddMonths(month), "month"))],
            "6months" => DaysOf(first, last).FindAll(day => day.DayOfWeek == DayOfWeek.Monday).ConvertAll(monday => Period.Around(monday, "week")),
            _ => DaysOf(first, last).ConvertAll(day => new Period(day, day)),
        };
    }

    private static List<DateOnly> DaysOf(DateOnly first, DateOnly last) =>
        [.. Enumerable.Range(0, last.DayNumber - first.DayNumber + 1).Select(first.AddDays)];

    /// <summary>As the clocks show it, without a zone: the program must not turn it into another day.</summary>
    private static string Midnight(DateOnly day) => day.ToDateTime(TimeOnly.MinValue).ToString("s", CultureInfo.InvariantCulture);
}
