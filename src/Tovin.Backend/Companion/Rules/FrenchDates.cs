namespace Tovin.Backend;

/// <summary>Days and times in French words, whatever languages this computer knows.</summary>
static class FrenchDates
{
    public static readonly string[] Months =
        ["janvier", "février", "mars", "avril", "mai", "juin", "juillet", "août", "septembre", "octobre", "novembre", "décembre"];

    /// <summary>In the order of <see cref="DayOfWeek"/>.</summary>
    public static readonly string[] WeekDays = ["dimanche", "lundi", "mardi", "mercredi", "jeudi", "vendredi", "samedi"];

    public static string Label(Period period) =>
        period.First == period.Last ? Date(period.First)
        : period == Period.Around(period.First, "month") ? $"{Months[period.First.Month - 1]} {period.First.Year}"
        : period == Period.Around(period.First, "year") ? $"{period.First.Year}"
        : $"{Date(period.First)} – {Date(period.Last)}";

    /// <summary>"jeudi 13 mars à 14 h 30", with the year when it is another than today's.</summary>
    public static string When(EventTimes times, UserTime user)
    {
        var clock = times.ClockIn(user.Zone);
        var day = $"{WeekDays[(int)clock.DayOfWeek]} {(clock.Day == 1 ? "1er" : clock.Day)} {Months[clock.Month - 1]}";
        return day + (clock.Year == user.Today.Year ? "" : $" {clock.Year}") + (times.AllDay ? "" : $" à {Length(clock.TimeOfDay)}");
    }

    /// <summary>"14 h" or "14 h 30".</summary>
    public static string Length(TimeSpan time)
    {
        var (hours, minutes) = Math.DivRem((long)Math.Round(time.TotalMinutes), 60);
        return minutes == 0 ? $"{hours}\u00A0h" : $"{hours}\u00A0h\u00A0{minutes:00}";
    }

    private static string Date(DateOnly day) => $"{day.Day} {Months[day.Month - 1]} {day.Year}";
}
