namespace Tovin.Calendar;

/// <summary>Where an event stands in its day's column: from when to when, and in which of the columns that overlapping events share.</summary>
/// <param name="start">Minutes since midnight, as drawn.</param>
public sealed record EventLayout(CalendarItem item, int start, int end, int col)
{
    /// <summary>A shorter event is drawn this long, so that its title can be read.</summary>
    public const int ShortestMinutes = 30;

    private const int DayMinutes = 24 * 60;

    /// <summary>How many columns the event and all that overlap with it, directly or not, share.</summary>
    public int cols { get; private set; }

    /// <summary>Places the events of a day that have a time; the result is in the order in which they are read.</summary>
    public static List<EventLayout> Arrange(IEnumerable<CalendarItem> items)
    {
        var layouts = new List<EventLayout>();
        var clusterStart = 0;
        var taken = new List<int>(); // when each column becomes free
        foreach (var (item, start, end) in items.Where(item => !item.allDayWithOverride).Select(Measure).OrderBy(time => time.Start).ThenBy(time => time.End))
        {
            if (taken.TrueForAll(until => until <= start))
                CloseCluster();
            var col = taken.FindIndex(until => until <= start);
            if (col < 0)
            {
                col = taken.Count;
                taken.Add(end);
            }
            taken[col] = end;
            layouts.Add(new EventLayout(item, start, end, col));
        }
        CloseCluster();
        return layouts;

        void CloseCluster()
        {
            for (; clusterStart < layouts.Count; clusterStart++)
                layouts[clusterStart].cols = taken.Count;
            taken.Clear();
        }
    }

    /// <summary>What lasts beyond midnight is drawn to the end of its first day.</summary>
    private static (CalendarItem Item, int Start, int End) Measure(CalendarItem item)
    {
        var (from, to) = (item.startDateWithOverride, item.endDateWithOverride);
        var start = Math.Min((int)from.TimeOfDay.TotalMinutes, DayMinutes - ShortestMinutes);
        var end = to.Date > from.Date ? DayMinutes : (int)to.TimeOfDay.TotalMinutes;
        return (item, start, Math.Max(end, start + ShortestMinutes));
    }
}
