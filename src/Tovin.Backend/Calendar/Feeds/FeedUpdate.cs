namespace Tovin.Backend;

/// <summary>An event that a source already has, with what its feed said of it.</summary>
sealed record KnownEvent(int Id, string Uid, DateTime? RuleStart, EventTimes Times, EventWords Words, bool IsInSeries, bool IsAnnotated);

/// <summary>One row to write: without id a new one, without event one to delete.</summary>
sealed record FeedChange(int? Id, FeedEvent? Event);

/// <summary>
/// What a fetched feed changes in its source. An event keeps its row, and with it all that the user added, as long as the feed
/// gives it the same name, also when the feed moves the whole series to another hour. Some feeds make up new names each time:
/// there it is known by its title and start.
/// </summary>
sealed class FeedUpdate
{
    private readonly FeedFile _file;
    private readonly DateTime _now;

    public FeedUpdate(List<KnownEvent> known, FeedFile file, DateTime now)
    {
        (_file, _now) = (file, now);
        var rows = known.GroupBy(row => row.Uid).ToDictionary(alike => alike.Key, alike => alike.ToList());
        var events = file.Events.DistinctBy(item => (item.Uid, item.RuleStart)).GroupBy(item => item.Uid).ToDictionary(alike => alike.Key, alike => alike.ToList());
        foreach (var (uid, alike) in events)
            Match(alike, rows.GetValueOrDefault(uid, []));

        List<FeedEvent> added = [.. events.Values.SelectMany(alike => alike)];
        List<KnownEvent> left = [.. rows.Values.SelectMany(alike => alike)];
        Pair(added, left, item => (item.Words.Title, item.Times.Start), row => (row.Words.Title, row.Times.Start));
        Changes.AddRange(added.Select(item => new FeedChange(null, item)));

        var isToCome = left.ToLookup(row => row.Times.Start > now);
        var gone = isToCome[true].Concat(Surplus(isToCome[false].Where(row => !row.IsAnnotated))); // what has been stays in the calendar
        Changes.AddRange(gone.Select(row => new FeedChange(row.Id, null)));
    }

    public List<FeedChange> Changes { get; } = [];

    /// <summary>Of occurrences that have moved with their series: its name, and their former and new start in it.</summary>
    public Dictionary<(string Uid, DateTime Former), DateTime> Moves { get; } = [];

    /// <summary>Finds the row of each event: by its start in the series, else by the day, else by the week. What is over never becomes what is to come.</summary>
    private void Match(List<FeedEvent> events, List<KnownEvent> rows)
    {
        var offset = _file.Series.GetValueOrDefault(events[0].Uid)?.ClockOffset ?? default;
        foreach (var name in new Func<DateTime?, DateTime, object?>[]
        {
            (ruleStart, start) => ruleStart,
            (ruleStart, start) => DayOf(ruleStart ?? start),
            (ruleStart, start) => (Days.Monday(DayOf(ruleStart ?? start)), start > _now),
        })
        {
            Pair(events, rows, item => name(item.RuleStart, item.Times.Start), row => name(row.RuleStart, row.Times.Start));
        }

        DateOnly DayOf(DateTime moment) => DateOnly.FromDateTime(moment + offset);
    }

    /// <summary>Takes from both lists what has the same name, in the order of time.</summary>
    private void Pair(List<FeedEvent> events, List<KnownEvent> rows, Func<FeedEvent, object?> nameOf, Func<KnownEvent, object?> nameOfRow)
    {
        var (found, matched) = (rows.ToLookup(nameOfRow), new HashSet<object>(ReferenceEqualityComparer.Instance));
        foreach (var alike in events.GroupBy(nameOf))
        {
            foreach (var (row, item) in found[alike.Key].OrderBy(row => row.Times.Start).Zip(alike.OrderBy(item => item.Times.Start)))
            {
                Keep(row, item);
                matched.UnionWith([row, item]);
            }
        }
        events.RemoveAll(matched.Contains);
        rows.RemoveAll(matched.Contains);
    }

    private void Keep(KnownEvent row, FeedEvent item)
    {
        if (row.RuleStart is { } former && item.RuleStart is { } now && former != now)
            Moves[(row.Uid, former)] = now;
        if ((row.Uid, row.RuleStart, row.Times, row.Words, row.IsInSeries) != (item.Uid, item.RuleStart, item.Times, item.Words, _file.Series.ContainsKey(item.Uid)))
            Changes.Add(new(row.Id, item));
    }

    /// <summary>The oldest of the events that a feed no longer has, beyond what one file may hold: it could bring new names each hour.</summary>
    private static IEnumerable<KnownEvent> Surplus(IEnumerable<KnownEvent> past)
    {
        var characters = 0;
        return past.OrderByDescending(row => row.Times.Start).SkipWhile((row, index) =>
            index < FeedFile.MaxEvents && (characters += row.Words.Length) <= FeedFile.MaxCharacters);
    }
}
