namespace Tovin.Localisation;

/// <summary>Time stamps in milliseconds since 1970, and dates and durations as texts of the current language.</summary>
public static class UtilsDateFormat
{
    public enum DatePattern { FULL, ABREVIATION, ABREVIATION_DAY, SHORTDATE, SHORTDATE_WITHOUT_YEAR }

    private const int DaysPerMonth = 30;

    public static readonly DateTime UnixEpoch = DateTime.UnixEpoch;

    /// <summary>The time stamp of a date in UTC.</summary>
    public static long GetTimestampFromUnixEpoch(DateTime time) => GetTimespanFromUnixEpoch(time).Ticks / TimeSpan.TicksPerMillisecond;

    /// <summary>The date in UTC of a time stamp.</summary>
    public static DateTime GetDateTimeFromUTCTimeStamp(long timestamp) => UnixEpoch.AddMilliseconds(timestamp);

    public static TimeSpan GetTimespanFromUnixEpoch(DateTime time) => time - UnixEpoch;

    /// <summary>How long ago a time stamp lies.</summary>
    public static TimeSpan GetTimespanFromUTCTimestampToNow(long timestamp) => Clock.UtcNow - GetDateTimeFromUTCTimeStamp(timestamp);

    /// <summary>Milliseconds until a time stamp; negative once it has passed.</summary>
    public static long GetRelativeTimestampFromNow(long timestamp) => timestamp - GetTimestampFromUnixEpoch(Clock.UtcNow);

    /// <summary>0 for Monday to 6 for Sunday.</summary>
    public static int GetDayOfWeek(DateTime dt) => ConvertTools.ToMondayIdx(dt.DayOfWeek);

    /// <summary>The time that has passed since a time stamp, in words.</summary>
    public static string GetLocalizedTimeSpan(long timestamp, string pattern, string defaultTime) =>
        GetLocalizedTimeSpan(GetTimespanFromUTCTimestampToNow(timestamp), pattern, defaultTime);

    /// <summary>A duration as a count of its largest unit, in place of "$time" in the pattern.</summary>
    /// <param name="defaultTime">The whole text for less than a second.</param>
    public static string GetLocalizedTimeSpan(TimeSpan elapsedTime, string pattern, string defaultTime)
    {
        var (count, unit) = elapsedTime switch
        {
            { Days: >= DaysPerMonth } => (elapsedTime.Days / DaysPerMonth, "Month"),
            { Days: > 0 } => (elapsedTime.Days, "Day"),
            { Hours: > 0 } => (elapsedTime.Hours, "Hour"),
            { Minutes: > 0 } => (elapsedTime.Minutes, "Minute"),
            _ => (elapsedTime.Seconds, "Second"),
        };
        return count > 0 ? pattern.Replace("$time", L.Get($"Global_Time_{unit}{(count > 1 ? "s" : "")}").Replace("$n", $"{count}")) : defaultTime;
    }

    /// <summary>A date, with the choice of the time alone for today and of a word for yesterday.</summary>
    /// <param name="now">By default in UTC, as the date must then be.</param>
    public static string GetLocalizedDateTime(DatePattern pattern, DateTime date, bool hourIfToday, bool yesterday, DateTime? now = null) =>
        ((now ?? Clock.UtcNow).Date - date.Date).Days switch
        {
            0 when hourIfToday => GetTimeToString(date),
            1 when yesterday => L.Get("Global_Date_Yesterday"),
            _ => GetLocalizedDateTime(pattern, date),
        };

    // A placeholder goes before those that it begins with.
    public static string GetLocalizedDateTime(DatePattern pattern, DateTime date) => GetDatePattern(pattern)
        .Replace("$dayName", L.Get($"Global_Date_Days.{GetDayOfWeek(date) + 1}"))
        .Replace("$minDayName", L.Get($"Global_Date_MinDays.{GetDayOfWeek(date) + 1}"))
        .Replace("$day", $"{date.Day:D2}")
        .Replace("$minMonthName", L.Get($"Global_Date_MinMonths.{date.Month}"))
        .Replace("$monthName", L.Get($"Global_Date_Months.{date.Month}"))
        .Replace("$month", $"{date.Month:D2}")
        .Replace("$yearMin", $"{date.Year % 100:D2}")
        .Replace("$year", $"{date.Year:D4}");

    /// <summary>A text in which "$day", "$month", "$year" and the like stand for the parts of a date.</summary>
    public static string GetDatePattern(DatePattern pattern) => L.Get(pattern switch
    {
        DatePattern.FULL => "Global_Date_Pattern",
        DatePattern.ABREVIATION => "Global_Date_MinPattern",
        DatePattern.ABREVIATION_DAY => "Global_Date_DayMinPattern",
        DatePattern.SHORTDATE => "Global_Date_ShortDatePattern",
        _ => "Global_Date_ShortDatePatternWithoutYear",
    });

    /// <summary>Day and month in figures, in the order of the language, and the time.</summary>
    public static string GetShortDayAndTime(DateTime time) => $"{GetLocalizedDateTime(DatePattern.SHORTDATE_WITHOUT_YEAR, time)} {GetTimeToString(time)}";

    public static string GetTimeToString(DateTime time) => GetTimeToString(time.Hour, time.Minute);

    public static string GetTimeToString(int hour, int minute) => $"{hour:D2}:{minute:D2}";

    /// <summary>A time of day as this computer writes it, but always with 24 hours.</summary>
    public static string GetLocalizedTime(int hour, int minute)
    {
        // Every second piece stands in quotes and is a word, as in "HH 'h' mm".
        var pieces = Region.current.DateTimeFormat.ShortTimePattern.Split('\'')
            .Select((piece, place) => place % 2 == 0 ? piece.Replace('h', 'H').Replace("t", "") : piece);
        return new TimeOnly(hour, minute).ToString(string.Join('\'', pieces), Region.current).Trim();
    }
}
