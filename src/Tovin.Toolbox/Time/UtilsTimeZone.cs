using Tovin.Foundation;

namespace Tovin.Toolbox.Time;

/// <summary>A zone's standard offset from UTC, and whether it has a summer time.</summary>
/// <param name="offsetHour">Hours, with the minutes as the two decimals: 5.45 is five hours and three quarters.</param>
public readonly record struct UtilsTimeZoneInfo(float offsetHour, bool hasDaylightSavingTime);

/// <summary>
/// Offsets of well-known time zones from a fixed table. Summer time follows this computer's dates of change, whatever the zone:
/// for exact times use <see cref="OlsonTimeZoneToTimeZoneInfo"/>.
/// </summary>
public static class UtilsTimeZone
{
    public static IReadOnlyDictionary<string, UtilsTimeZoneInfo> olsonWindowsTimes { get; } = new[]
    {
        Zones(-12, false, "Etc/GMT+12"),
        Zones(-11, false, "Etc/GMT+11", "Pacific/Pago_Pago"),
        Zones(-10, false, "Pacific/Honolulu"),
        Zones(-9, true, "America/Anchorage"),
        Zones(-8, true, "America/Los_Angeles", "America/Santa_Isabel", "America/Tijuana"),
        Zones(-7, false, "America/Phoenix"),
        Zones(-7, true, "America/Chihuahua", "America/Denver"),
        Zones(-6, false, "America/Guatemala", "America/Regina"),
        Zones(-6, true, "America/Chicago", "America/Mexico_City"),
        Zones(-5, false, "America/Bogota"),
        Zones(-5, true, "America/Indianapolis", "America/Indiana/Indianapolis", "America/New_York"),
        Zones(-4, false, "America/Asuncion", "America/Caracas", "America/La_Paz"),
        Zones(-4, true, "America/Cuiaba", "America/Halifax", "America/Santiago"),
        Zones(-3.30f, true, "America/St_Johns"),
        Zones(-3, false, "America/Argentina/San_Juan", "America/Bahia", "America/Buenos_Aires", "America/Cayenne", "America/Fortaleza",
            "America/Montevideo"),
        Zones(-3, true, "America/Godthab", "America/Sao_Paulo"),
        Zones(-2, false, "America/Noronha", "Atlantic/South_Georgia", "Etc/GMT+2"),
        Zones(-1, false, "Atlantic/Cape_Verde"),
        Zones(-1, true, "Atlantic/Azores"),
        Zones(0, false, "Africa/Monrovia", "Atlantic/Reykjavik", "Etc/GMT"),
        Zones(0, true, "Africa/Casablanca", "Europe/Dublin", "Europe/London"),
        Zones(1, false, "Africa/Bangui", "Africa/Lagos"),
        Zones(1, true, "Africa/Windhoek", "Europe/Amsterdam", "Europe/Belgrade", "Europe/Berlin", "Europe/Brussels", "Europe/Budapest",
            "Europe/Paris", "Europe/Sarajevo", "Europe/Warsaw"),
        Zones(2, false, "Africa/Cairo", "Africa/Harare", "Africa/Johannesburg", "Europe/Istanbul"),
        Zones(2, true, "Asia/Amman", "Asia/Beirut", "Asia/Damascus", "Asia/Jerusalem", "Europe/Athens", "Europe/Helsinki", "Europe/Kiev"),
        Zones(3, false, "Africa/Nairobi", "Asia/Baghdad", "Asia/Kuwait", "Asia/Riyadh", "Europe/Minsk", "Europe/Moscow"),
        Zones(3.30f, true, "Asia/Tehran"),
        Zones(4, false, "Asia/Baku", "Asia/Dubai", "Asia/Muscat", "Asia/Tbilisi", "Asia/Yerevan", "Indian/Mauritius"),
        Zones(4.30f, false, "Asia/Kabul"),
        Zones(5, false, "Asia/Karachi", "Asia/Oral", "Asia/Tashkent", "Asia/Yekaterinburg"),
        Zones(5.30f, false, "Asia/Calcutta", "Asia/Colombo", "Asia/Kolkata"),
        Zones(5.45f, false, "Asia/Katmandu"),
        Zones(6, false, "Asia/Almaty", "Asia/Dhaka"),
        Zones(6.30f, false, "Asia/Rangoon"),
        Zones(7, false, "Asia/Bangkok", "Asia/Krasnoyarsk", "Asia/Novosibirsk"),
        Zones(8, false, "Asia/Irkutsk", "Asia/Kuala_Lumpur", "Asia/Shanghai", "Asia/Singapore", "Asia/Taipei", "Asia/Ulaanbaatar",
            "Australia/Perth"),
        Zones(9, false, "Asia/Seoul", "Asia/Tokyo", "Asia/Yakutsk"),
        Zones(9.30f, false, "Australia/Darwin"),
        Zones(9.30f, true, "Australia/Adelaide"),
        Zones(10, false, "Asia/Vladivostok", "Australia/Brisbane", "Pacific/Guam", "Pacific/Port_Moresby"),
        Zones(10, true, "Australia/Hobart", "Australia/Sydney"),
        Zones(11, false, "Asia/Magadan", "Pacific/Guadalcanal"),
        Zones(12, false, "Asia/Kamchatka", "Etc/GMT-12"),
        Zones(12, true, "Antarctica/McMurdo", "Pacific/Auckland", "Pacific/Fiji"),
        Zones(13, true, "Pacific/Apia", "Pacific/Tongatapu"),
    }.SelectMany(zones => zones).ToDictionary();

    /// <summary>The system's own record of a zone; null when it has none.</summary>
    public static TimeZoneInfo? OlsonTimeZoneToTimeZoneInfo(string olsonTimeZoneId) =>
        TimeZoneInfo.TryFindSystemTimeZoneById(olsonTimeZoneId, out var zone) ? zone : null;

    /// <summary>Moves a date by a zone's offset. An unknown zone leaves it as it is.</summary>
    public static DateTime OlsonTimeZoneToUTCOffset(string olsonTimeZoneId, DateTime date)
    {
        if (!olsonWindowsTimes.TryGetValue(olsonTimeZoneId, out var zone))
            return date;
        var hours = (int)zone.offsetHour;
        var minutes = (int)MathF.Round((zone.offsetHour - hours) * 100);
        return date + new TimeSpan(hours + GetDaylightSavingTimeOffset(olsonTimeZoneId, date), minutes, 0);
    }

    /// <summary>1 during summer time, else 0.</summary>
    public static int GetDaylightSavingTimeOffset(string olsonTimeZoneId, DateTime date) =>
        olsonWindowsTimes.GetValueOrDefault(olsonTimeZoneId).hasDaylightSavingTime
        && Clock.provider.LocalTimeZone.IsDaylightSavingTime(DateTime.SpecifyKind(date, DateTimeKind.Unspecified)) ? 1 : 0;

    private static IEnumerable<(string, UtilsTimeZoneInfo)> Zones(float offsetHour, bool hasSummerTime, params string[] ids) =>
        ids.Select(id => (id, new UtilsTimeZoneInfo(offsetHour, hasSummerTime)));
}
