namespace Tovin.Calendar;

/// <summary>
/// Between the rule of a series as the server counts it, by the clocks of the place where it began, and as the user's own calendar
/// has it: far from there an event may fall on the day before or after. Whole days are those of France everywhere.
/// </summary>
internal sealed class SeriesClocks
{
    private readonly TimeZoneInfo _zone;
    private readonly int _daysAhead;

    /// <param name="zoneId">The time zone of that place; without one it is France.</param>
    /// <param name="start">When one of the events starts.</param>
    public SeriesClocks(string? zoneId, long start, bool allDay)
    {
        _zone = !allDay && zoneId != null && TimeZoneInfo.TryFindSystemTimeZoneById(zoneId, out var known) ? known : CalendarTime.dayZone;
        _daysAhead = (CalendarTime.ToClock(start, _zone).Date - (allDay ? CalendarTime.ToDay(start) : CalendarTime.ToLocal(start)).Date).Days;
    }

    public CalendarRecurrence ToShown(CalendarRecurrence rule) => Convert(rule, -_daysAhead, _zone, CalendarTime.dayZone);

    public CalendarRecurrence ToServed(CalendarRecurrence rule) => Convert(rule, _daysAhead, CalendarTime.dayZone, _zone);

    private static CalendarRecurrence Convert(CalendarRecurrence rule, int days, TimeZoneInfo from, TimeZoneInfo to)
    {
        var converted = rule.WithWeekDaysAfter(days);
        if (CalendarTime.TryParse(rule.until, out var end))
            converted.SetUntil(CalendarTime.ToClock(end, from).AddDays(days), to);
        return converted;
    }
}
