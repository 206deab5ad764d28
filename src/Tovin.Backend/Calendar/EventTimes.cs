namespace Tovin.Backend;

/// <summary>When an event is. An all-day event reaches from the beginning of its first day to the end of its last.</summary>
readonly record struct EventTimes(DateTime Start, DateTime End, bool AllDay)
{
    public static readonly DateOnly FirstDay = new(1900, 1, 1);
    public static readonly DateOnly LastDay = new(2199, 12, 31);

    /// <summary>What the clocks of a zone show at the start. Whole days are the same everywhere.</summary>
    public DateTime ClockIn(TimeZoneInfo zone) => Days.Clock(Start, ClocksOf(AllDay, zone));

    public DateTime EndClockIn(TimeZoneInfo zone) => Days.Clock(End, ClocksOf(AllDay, zone));

    /// <summary>The moments for somebody there: whole days begin and end at the midnight of the place.</summary>
    public EventTimes SeenFrom(TimeZoneInfo zone) =>
        AllDay ? this with { Start = Days.Moment(ClockIn(zone), zone), End = Days.Moment(EndClockIn(zone), zone) } : this;

    /// <summary>By the clocks, so that a night with a change of time is as long as any other. Within the hour that comes twice they tell none.</summary>
    public TimeSpan LengthIn(TimeZoneInfo zone) =>
        EndClockIn(zone) - ClockIn(zone) is var length && length > TimeSpan.Zero ? length : End - Start;

    /// <summary>Whole days are those of France for everybody, so that they have the same date wherever their user is.</summary>
    public static TimeZoneInfo ClocksOf(bool allDay, TimeZoneInfo zone) => allDay ? Days.Zone : zone;

    /// <param name="zone">Whose clocks are meant, when not those of France.</param>
    public static EventTimes At(DateTime clock, TimeSpan length, bool allDay, TimeZoneInfo? zone = null)
    {
        zone = ClocksOf(allDay, zone ?? Days.Zone);
        var start = Days.Moment(clock, zone);
        // What begins in an hour that the clocks skip moves on as a whole, else it could end where it begins.
        var end = zone.IsInvalidTime(clock) ? start + length : Days.Moment(clock + length, zone);
        return new(start, end < start ? start : end, allDay);
    }

    /// <summary>Times as somebody sent them. An all-day event grows to whole days.</summary>
    public static EventTimes Of(DateTime start, DateTime end, bool allDay)
    {
        (start, end) = (Days.ToSecond(start), Days.ToSecond(end));
        if (end < start)
            throw Failure.Invalid("La fin est avant le début.");
        if (DateOnly.FromDateTime(start) < FirstDay || DateOnly.FromDateTime(end) > LastDay)
            throw Failure.Invalid("Cette date est trop éloignée.");
        if (!allDay)
            return new(start, end, false);
        var (first, last) = (Days.Of(start), Days.Of(end));
        if (last == first || Days.Start(last) < end)
            last = last.AddDays(1);
        return new(Days.Start(first), Days.Start(last), true);
    }
}
