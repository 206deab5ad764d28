namespace Tovin.Reflective;

/// <summary>How much time a talk is about. The numbers are those of the report's periods.</summary>
public enum ReflectivePeriod
{
    Day = 0,
    Week = 1,
    Month = 2,
    SixMonths = 3,
    Year = 4,
}

/// <summary>Its names at the server; an unknown one reads as <see cref="ReflectivePeriod.Week"/>.</summary>
public static class ReflectivePeriodExtensions
{
    public const string API_DAY = "day";
    public const string API_WEEK = "week";
    public const string API_MONTH = "month";
    public const string API_SIX_MONTHS = "6months";
    public const string API_YEAR = "year";

    public static string ToApiString(this ReflectivePeriod period) => period switch
    {
        ReflectivePeriod.Day => API_DAY,
        ReflectivePeriod.Month => API_MONTH,
        ReflectivePeriod.SixMonths => API_SIX_MONTHS,
        ReflectivePeriod.Year => API_YEAR,
        _ => API_WEEK,
    };

    public static ReflectivePeriod FromApiString(string? text) =>
        Enum.GetValues<ReflectivePeriod>().FirstOrDefault(period => period.ToApiString() == text, ReflectivePeriod.Week);

    public static string ToLocKey(this ReflectivePeriod period) => $"ReflectivePeriod_{(Enum.IsDefined(period) ? period : ReflectivePeriod.Week)}";

    /// <summary>One tab for each period, with its name at the server as id.</summary>
    public static IEnumerable<ScrollTabElem> Tabs() =>
        Enum.GetValues<ReflectivePeriod>().Select(period => new ScrollTabElem(period.ToApiString(), period.ToLocKey()));

    /// <summary>The first and the last day of the period in which a day lies. Six months end with that day's month.</summary>
    public static (DateTime start, DateTime end) PeriodRange(this ReflectivePeriod period, DateTime anchor)
    {
        var day = anchor.Date;
        var monday = day.AddDays(-ConvertTools.ToMondayIdx(day.DayOfWeek));
        var month = day.AddDays(1 - day.Day);
        return period switch
        {
            ReflectivePeriod.Week => (monday, monday.AddDays(6)),
            ReflectivePeriod.Month => (month, month.AddMonths(1).AddDays(-1)),
            ReflectivePeriod.SixMonths => (month.AddMonths(-5), month.AddMonths(1).AddDays(-1)),
            ReflectivePeriod.Year => (new DateTime(day.Year, 1, 1), new DateTime(day.Year, 12, 31)),
            _ => (day, day),
        };
    }
}
