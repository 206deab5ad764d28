using Tovin.Calendar;

namespace Tovin.Wellbeing;

/// <summary>How much time a report covers.</summary>
public enum WellnessPeriod
{
    Day = 0,
    Week = 1,
    Month = 2,
    SixMonths = 3,
    Year = 4,
}

/// <summary>The periods as the server knows them.</summary>
public static class WellnessPeriodExtensions
{
    public static string ToApiString(this WellnessPeriod period) => period switch
    {
        WellnessPeriod.Day => "day",
        WellnessPeriod.Month => "month",
        WellnessPeriod.SixMonths => "6months",
        WellnessPeriod.Year => "year",
        _ => "week",
    };

    /// <summary>The same day one period later, or earlier for a direction of -1.</summary>
    public static DateTime Shift(this WellnessPeriod period, DateTime day, int direction) => period switch
    {
        WellnessPeriod.Day => day.AddDays(direction),
        WellnessPeriod.Week => day.AddDays(7 * direction),
        WellnessPeriod.Month => day.AddMonths(direction),
        WellnessPeriod.SixMonths => day.AddMonths(6 * direction),
        _ => day.AddYears(direction),
    };

    /// <summary>The day by which two pages are told apart: that on which the last day, week, month or year of the page of a day begins.</summary>
    public static DateTime GetFirstDay(this WellnessPeriod period, DateTime day) => period switch
    {
        WellnessPeriod.Day => day.Date,
        WellnessPeriod.Week => CalendarManager.GetFirstDayOfWeek(day.Date),
        WellnessPeriod.Year => new DateTime(day.Year, 1, 1),
        _ => new DateTime(day.Year, day.Month, 1),
    };

    /// <summary>The usual number of bars. A chart draws as many as the server sends.</summary>
    public static int BucketCount(this WellnessPeriod period) => period switch
    {
        WellnessPeriod.Day => 1,
        WellnessPeriod.Month => 30,
        WellnessPeriod.SixMonths => 24,
        WellnessPeriod.Year => 12,
        _ => 7,
    };
}
