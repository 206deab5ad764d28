using System.Globalization;

namespace Tovin.Calendar;

/// <summary>
/// Between moments, kept as milliseconds since 1970 in UTC (0 for none), and the clock times that the user sees.
/// Clock times that a change to summer time leaves out move on by the hour left out.
/// </summary>
public static class CalendarTime
{
    /// <summary>The time zone that goes with every event sent to the server.</summary>
    public const string ZONE_ID = "Europe/Paris";

    private static readonly TimeZoneInfo _dayZone = TimeZoneInfo.FindSystemTimeZoneById(ZONE_ID);

    public static DateTime ToLocal(long timestamp) => ToClock(timestamp, Clock.provider.LocalTimeZone);

    /// <summary>The server's days are those of France: what lasts whole days, or ends with one, has the same date wherever the user is.</summary>
    public static DateTime ToDay(long timestamp) => ToClock(timestamp, _dayZone);

    public static DateTime ToUtc(long timestamp) => UtilsDateFormat.GetDateTimeFromUTCTimeStamp(timestamp);

    public static long ToTimestamp(DateTime local) =>
        UtilsDateFormat.GetTimestampFromUnixEpoch(WithOffset(local, Clock.provider.LocalTimeZone).UtcDateTime);

    /// <summary>The moment from which <see cref="ToDay"/> reads this day again.</summary>
    public static long ToDayTimestamp(DateTime day) => UtilsDateFormat.GetTimestampFromUnixEpoch(WithOffset(day, _dayZone).UtcDateTime);

    /// <summary>The text of a clock time in UTC, as the server takes it.</summary>
    public static string ToText(DateTime local) => ToText(ToTimestamp(local))!;

    public static string? ToText(long timestamp) =>
        timestamp > 0 ? ToUtc(timestamp).ToString("o", CultureInfo.InvariantCulture) : null;

    /// <summary>The text from which <see cref="ToDay"/> reads this day again.</summary>
    public static string ToDayText(DateTime day) => WithOffset(day, _dayZone).ToString("o", CultureInfo.InvariantCulture);

    /// <summary>Reads an ISO 8601 text. Without an offset it is a clock time of this device.</summary>
    public static bool TryParse(string? text, out long timestamp)
    {
        timestamp = 0;
        var isTime = DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal, out var time);
        if (isTime && time > DateTime.UnixEpoch.AddDays(1) && time.Year < DateTime.MaxValue.Year) // one must be able to count on from it
            timestamp = time.Kind == DateTimeKind.Utc ? UtilsDateFormat.GetTimestampFromUnixEpoch(time) : ToTimestamp(time);
        return timestamp > 0;
    }

    private static DateTime ToClock(long timestamp, TimeZoneInfo zone) =>
        DateTime.SpecifyKind(TimeZoneInfo.ConvertTimeFromUtc(ToUtc(timestamp), zone), DateTimeKind.Local);

    private static DateTimeOffset WithOffset(DateTime clock, TimeZoneInfo zone)
    {
        var time = DateTime.SpecifyKind(clock, DateTimeKind.Unspecified);
        return new DateTimeOffset(time, zone.GetUtcOffset(time));
    }
}
