namespace Tovin.Calendar;

/// <summary>
/// When an event takes place, as its editor holds it: a day, two times in seconds of the day, or the whole day.
/// An event that lies within a day stays there. One that passes midnight or lasts several days keeps doing so.
/// </summary>
public sealed record EventSchedule
{
    public const int LAST_SECOND = Day - 1;

    private const int Day = 24 * 60 * 60;

    private readonly bool _isWithinDay;
    private readonly bool _isOvernight;
    private readonly int _wholeDays = 1;
    private int _duration;

    /// <summary>A schedule within one day. An end before the start is raised to it.</summary>
    public EventSchedule(DateTime date, float startTime, float endTime, bool allDay)
    {
        (this.date, this.allDay, _isWithinDay) = (date.Date, allDay, true);
        start = ToMinute(startTime);
        _duration = Math.Max(0, ToEnd(endTime) - start);
    }

    /// <summary>The schedule between two clock times. Whole days end at the midnight after the last one.</summary>
    public EventSchedule(DateTime from, DateTime to, bool allDay)
    {
        (date, this.allDay) = (from.Date, allDay);
        start = ToMinute(from.TimeOfDay.TotalSeconds);
        _wholeDays = (CalendarTime.GetLastDay(from, to) - date).Days + 1;
        if (allDay)
            to = date.AddDays(_wholeDays).AddSeconds(-1); // the last day still belongs to it when it gets times
        var endDays = (to.Date - date).Days;
        _isWithinDay = endDays <= 0;
        _duration = (int)Math.Clamp((long)endDays * Day + ToEnd((float)to.TimeOfDay.TotalSeconds) - start, 0, int.MaxValue - Day);
        _isOvernight = _duration < Day;
    }

    public DateTime date { get; set; }

    public bool allDay { get; set; }

    public int start { get; private set; }

    /// <summary>The time of day of the end, on whichever day that is.</summary>
    public int end => endFromDate % Day;

    /// <summary>The first time of day that can be chosen as the end.</summary>
    public int earliestEnd => _isWithinDay ? start : 0;

    /// <summary>The day on which the event ends.</summary>
    public DateTime lastDate => date.AddDays(allDay ? _wholeDays - 1 : endFromDate / Day);

    public long startTimestamp => allDay ? CalendarTime.ToDayTimestamp(date) : CalendarTime.ToTimestamp(date.AddSeconds(start));

    public long endTimestamp => allDay
        ? CalendarTime.ToDayTimestamp(date.AddDays(_wholeDays))
        : CalendarTime.ToEndTimestamp(date.AddSeconds(start), TimeSpan.FromSeconds(endFromDate - start));

    /// <summary>Whole days end at midnight wherever the user is.</summary>
    public bool isOver => CalendarTime.ToUtc(allDay ? CalendarTime.ToTimestamp(date.AddDays(_wholeDays)) : endTimestamp) < Clock.UtcNow;

    public Dictionary<string, object?> GetDataAsDic() => new()
    {
        [CalendarItem.KEY_START] = CalendarTime.ToText(startTimestamp),
        [CalendarItem.KEY_END] = CalendarTime.ToText(endTimestamp),
        [CalendarItem.KEY_ALL_DAY] = allDay,
    };

    private int endFromDate => _isWithinDay ? Math.Min(start + _duration, LAST_SECOND) : start + _duration;

    /// <summary>The end moves along. Where the end of the day stops it, the length is remembered for the next move.</summary>
    public void SetStart(float time) => start = ToMinute(time);

    /// <summary>A night ends the next time that the clock shows this time; several days end on the same day as before.</summary>
    public void SetEnd(float time)
    {
        var length = (_isOvernight ? 0 : endFromDate / Day * Day) + ToEnd(time) - start;
        _duration = length >= 0 ? length : _isWithinDay ? 0 : length + Day;
    }

    private static int ToMinute(double seconds) => (int)Math.Clamp(seconds, 0, LAST_SECOND) / 60 * 60;

    /// <summary>The last second of the day stands for its end, so that the length is a round one.</summary>
    private int ToEnd(float time) => _isWithinDay && time >= LAST_SECOND ? Day : ToMinute(time);
}
