namespace Tovin.Calendar;

/// <summary>Where an event that is being carried would land: on a quarter of an hour, and never further than its day allows.</summary>
public sealed class EventMove(CalendarItem item)
{
    public const int SNAP_MINUTES = 15;

    private const int DayMinutes = 24 * 60;

    /// <summary>Less than this is the trembling of a hand that holds still.</summary>
    private const double LeastMinutes = 3;

    private readonly DateTime _origin = item.startDateWithOverride;

    public CalendarItem item { get; } = item;

    public int duration { get; } = Math.Max(1, (int)Math.Round(item.duration.TotalMinutes));

    public DateTime day { get; set; } = item.startDateWithOverride.Date;

    /// <summary>The start as the pointer has it, between the steps.</summary>
    public double minute { get; set => field = Math.Clamp(value, 0, latestStart); } = item.startMinuteWithOverride;

    /// <summary>An event that was only lifted keeps its time, also an odd one.</summary>
    public DateTime start => day == _origin.Date && Math.Abs(minute - _origin.TimeOfDay.TotalMinutes) < LeastMinutes
        ? _origin
        : day.AddMinutes(Math.Min(Math.Round(minute / SNAP_MINUTES), latestStart / SNAP_MINUTES) * SNAP_MINUTES);

    public DateTime end => start.AddMinutes(duration);

    public bool hasMoved => start != _origin;

    /// <summary>How much of the event lies in its first day.</summary>
    public double shownMinutes => Math.Max(EventLayout.ShortestMinutes, Math.Min(duration, DayMinutes - minute));

    /// <summary>An event ends with its day, unless it has passed midnight before.</summary>
    private int latestStart => (int)_origin.TimeOfDay.TotalMinutes + duration > DayMinutes ? DayMinutes - 1 : DayMinutes - duration;

    /// <summary>To the quarter of an hour before (-1) or after (1).</summary>
    public void Step(int direction) =>
        minute = SNAP_MINUTES * (direction > 0 ? Math.Floor(minute / SNAP_MINUTES) + 1 : Math.Ceiling(minute / SNAP_MINUTES) - 1);
}
