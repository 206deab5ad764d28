using System.Globalization;

namespace Tovin.Calendar;

/// <summary>
/// Between moments, kept as milliseconds since 1970 in UTC (0 for none), and the clock times that the user sees.
/// Clock times that a change to summer time leaves out move on by the hour left out.
/// </summary>
public static class CalendarTime
{
    /// <summary>The server's days are those of France: what lasts whole days, or ends with one, has the same date wherever the user is.</summary>
    internal static readonly TimeZoneInfo dayZone = TimeZoneInfo.FindSystemTimeZoneById("Europe/Paris");

    private static readonly TimeSpan SmallHours = TimeSpan.FromHours(6);

    public static DateTime ToLocal(long timestamp) => ToClock(timestamp, Clock.provider.LocalTimeZone);

    /// <summary>The clock time in <see cref="dayZone"/>.</summary>
    public static DateTime ToDay(long timestamp) => ToClock(timestamp, dayZone);

    public static DateTime ToUtc(long timestamp) => UtilsDateFormat.GetDateTimeFromUTCTimeStamp(timestamp);

    public static long ToTimestamp(DateTime local) => UtilsDateFormat.GetTimestampFromUnixEpoch(Clock.ToUtc(local));

    /// <summary>When something ends that begins at a clock time. What begins in an hour that the clocks leave out moves on as a whole, else it would have no length.</summary>
    /// <param name="length">By the clocks.</param>
    public static long ToEndTimestamp(DateTime local, TimeSpan length)
    {
        var start = ToTimestamp(local);
        var isLeftOut = Clock.provider.LocalTimeZone.IsInvalidTime(DateTime.SpecifyKind(local, DateTimeKind.Unspecified));
        return isLeftOut ? start + (long)length.TotalMilliseconds : Math.Max(start, ToTimestamp(local + length));
    }

    /// <summary>The last day that something fills. What ends in the small hours belongs to the evening before.</summary>
    public static DateTime GetLastDay(DateTime start, DateTime end) => end - SmallHours > start.Date ? (end - SmallHours).Date : start.Date;

    /// <summary>The moment from which <see cref="ToDay"/> reads this day again.</summary>
    public static long ToDayTimestamp(DateTime day) => UtilsDateFormat.GetTimestampFromUnixEpoch(Clock.WithOffset(day, dayZone).UtcDateTime);

    /// <summary>The text of a clock time in UTC, as the server takes it.</summary>
    public static string ToText(DateTime local) => ToText(ToTimestamp(local))!;

    public static string? ToText(long timestamp) =>
        timestamp > 0 ? ToUtc(timestamp).ToString("o", CultureInfo.InvariantCulture) : null;

    /// <summary>The text of a clock time in some zone, with its offset.</summary>
    public static string ToText(DateTime clock, TimeZoneInfo zone) => Clock.WithOffset(clock, zone).ToString("o", CultureInfo.InvariantCulture);

    /// <summary>Reads an ISO 8601 text. Without an offset it is a clock time of this device.</summary>
    public static bool TryParse(string? text, out long timestamp)
    {
        timestamp = 0;
        var isTime = DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal, out var time);
        if (isTime && time > DateTime.UnixEpoch.AddDays(1) && time.Year < DateTime.MaxValue.Year) // one must be able to count on from it
            timestamp = time.Kind == DateTimeKind.Utc ? UtilsDateFormat.GetTimestampFromUnixEpoch(time) : ToTimestamp(time);
        return timestamp > 0;
    }

    internal static DateTime ToClock(long timestamp, TimeZoneInfo zone) =>
        DateTime.SpecifyKind(TimeZoneInfo.ConvertTimeFromUtc(ToUtc(timestamp), zone), DateTimeKind.Local);
}
