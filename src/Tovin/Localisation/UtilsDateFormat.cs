namespace Tovin.Localisation;

/// <summary>Time stamps in milliseconds since 1970, and the date patterns of the current language.</summary>
public static class UtilsDateFormat
{
    public enum DatePattern { FULL, ABREVIATION, ABREVIATION_DAY, SHORTDATE, SHORTDATE_WITHOUT_YEAR }

    /// <summary>The time stamp of a date in UTC.</summary>
    public static long GetTimestampFromUnixEpoch(DateTime time) => (time - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;

    /// <summary>The date in UTC of a time stamp.</summary>
    public static DateTime GetDateTimeFromUTCTimeStamp(long timestamp) => DateTime.UnixEpoch.AddMilliseconds(timestamp);

    /// <summary>A text in which "$day", "$month", "$year" and the like stand for the parts of a date.</summary>
    public static string GetDatePattern(DatePattern pattern) => L.Get(pattern switch
    {
        DatePattern.FULL => "Global_Date_Pattern",
        DatePattern.ABREVIATION => "Global_Date_MinPattern",
        DatePattern.ABREVIATION_DAY => "Global_Date_DayMinPattern",
        DatePattern.SHORTDATE => "Global_Date_ShortDatePattern",
        _ => "Global_Date_ShortDatePatternWithoutYear",
    });
}
