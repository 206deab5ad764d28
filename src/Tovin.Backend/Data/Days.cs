namespace Tovin.Backend;

/// <summary>Days and clock times are those of France where no other zone is named, whatever the clock of this computer says.</summary>
static class Days
{
    public static readonly TimeZoneInfo Zone = TimeZoneInfo.FindSystemTimeZoneById("Europe/Paris");

    /// <summary>Null for a name that this computer does not know.</summary>
    public static TimeZoneInfo? FindZone(string? name) => name is not null && TimeZoneInfo.TryFindSystemTimeZoneById(name, out var zone) ? zone : null;

    public static DateOnly Of(DateTime time) => Of(time, Zone);

    public static DateOnly Of(DateTime time, TimeZoneInfo zone) => DateOnly.FromDateTime(Clock(time, zone));

    /// <summary>As exact as a moment travels.</summary>
    public static DateTime ToSecond(DateTime time) => time.AddTicks(-(time.Ticks % TimeSpan.TicksPerSecond));

    /// <summary>A moment as the database holds it.</summary>
    public static long? Seconds(DateTime? time) => time is { } moment ? new DateTimeOffset(moment).ToUnixTimeSeconds() : null;

    /// <summary>The first day of its week.</summary>
    public static DateOnly Monday(DateOnly day) => day.AddDays(-(((int)day.DayOfWeek + 6) % 7));

    /// <summary>The first day of its month.</summary>
    public static DateOnly Month(DateOnly day) => day.AddDays(1 - day.Day);

    public static int MonthsBetween(DateOnly from, DateOnly to) => (12 * (to.Year - from.Year)) + to.Month - from.Month;

    /// <summary>The moment at which a day begins.</summary>
    public static DateTime Start(DateOnly day) => Start(day, Zone);

    public static DateTime Start(DateOnly day, TimeZoneInfo zone) => Moment(day.ToDateTime(TimeOnly.MinValue), zone);

    /// <summary>What the clocks show at a moment.</summary>
    public static DateTime Clock(DateTime moment) => Clock(moment, Zone);

    /// <summary>The same for the clocks of another zone.</summary>
    public static DateTime Clock(DateTime moment, TimeZoneInfo zone) => TimeZoneInfo.ConvertTimeFromUtc(moment, zone);

    /// <summary>
    /// The moment at which the clocks show a time. In spring they skip an hour: its times count on from before the change.
    /// In autumn they show one twice: its times are the first ones.
    /// </summary>
    public static DateTime Moment(DateTime clock) => Moment(clock, Zone);

    /// <summary>The same for the clocks of another zone.</summary>
    public static DateTime Moment(DateTime clock, TimeZoneInfo zone)
    {
        var offset = zone.IsAmbiguousTime(clock) ? zone.GetAmbiguousTimeOffsets(clock).Max() : zone.GetUtcOffset(clock);
        return DateTime.SpecifyKind(clock - offset, DateTimeKind.Utc);
    }
}
