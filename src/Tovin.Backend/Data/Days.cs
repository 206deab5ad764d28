namespace Tovin.Backend;

/// <summary>Days and clock times are those of France, whatever the clock of this computer says.</summary>
static class Days
{
    public static readonly TimeZoneInfo Zone = TimeZoneInfo.FindSystemTimeZoneById("Europe/Paris");

    public static DateOnly Of(DateTime time) => DateOnly.FromDateTime(Clock(time));

    /// <summary>As exact as a moment travels.</summary>
    public static DateTime ToSecond(DateTime time) => time.AddTicks(-(time.Ticks % TimeSpan.TicksPerSecond));

    /// <summary>The first day of its week.</summary>
    public static DateOnly Monday(DateOnly day) => day.AddDays(-(((int)day.DayOfWeek + 6) % 7));

    /// <summary>The moment at which a day begins.</summary>
    public static DateTime Start(DateOnly day) => Moment(day.ToDateTime(TimeOnly.MinValue));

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
