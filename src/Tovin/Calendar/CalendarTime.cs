using System.Globalization;
using Tovin.Foundation;

namespace Tovin;

/// <summary>
/// Between moments, kept as milliseconds since 1970 in UTC (0 for none), and the clock times that the user sees.
/// Clock times that a change to summer time leaves out move on by the hour left out.
/// </summary>
public static class CalendarTime
{
    /// <summary>The time zone that goes with every event sent to the server.</summary>
    public const string ZONE_ID = "Europe/Paris";

    public static DateTime ToLocal(long timestamp)
    {
        var local = TimeZoneInfo.ConvertTimeFromUtc(ToUtc(timestamp), Clock.provider.LocalTimeZone);
        return DateTime.SpecifyKind(local, DateTimeKind.Local);
    }

    public static DateTime ToUtc(long timestamp) => UtilsDateFormat.GetDateTimeFromUTCTimeStamp(timestamp);

    public static long ToTimestamp(DateTime local) =>
        UtilsDateFormat.GetTimestampFromUnixEpoch(WithOffset(local).UtcDateTime);

    /// <summary>The text of a clock time in UTC, as the server takes it.</summary>
    public static string ToText(DateTime local) => ToText(ToTimestamp(local))!;

    public static string? ToText(long timestamp) =>
        timestamp > 0 ? ToUtc(timestamp).ToString("o", CultureInfo.InvariantCulture) : null;

    /// <summary>The text of a clock time with its distance from UTC, so that the day can still be read from it.</summary>
    public static string ToTextWithOffset(DateTime local) => WithOffset(local).ToString("o", CultureInfo.InvariantCulture);

    /// <summary>Reads an ISO 8601 text. Without an offset it is a clock time of this device.</summary>
    public static bool TryParse(string? text, out long timestamp)
    {
        timestamp = 0;
        if (DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AdjustToUniversal, out var time) && time > DateTime.UnixEpoch.AddDays(1))
            timestamp = time.Kind == DateTimeKind.Utc ? UtilsDateFormat.GetTimestampFromUnixEpoch(time) : ToTimestamp(time);
        return timestamp > 0;
    }

    private static DateTimeOffset WithOffset(DateTime local)
    {
        var time = DateTime.SpecifyKind(local, DateTimeKind.Unspecified);
        return new DateTimeOffset(time, Clock.provider.LocalTimeZone.GetUtcOffset(time));
    }
}
