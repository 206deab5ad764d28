namespace Tovin.Backend;

/// <summary>An event that a source already has, with what its feed said of it.</summary>
sealed record KnownEvent(int Id, string Uid, DateTime? RuleStart, EventTimes Times, EventWords Words, bool IsInSeries, bool IsAnnotated);

/// <summary>One row to write: without id a new one, without event one to delete.</summary>
sealed record FeedChange(int? Id, FeedEvent? Event);

/// <summary>
/// What a fetched feed changes in its source. An event keeps its row, and with it all that the user added, as long as the feed
/// gives it the same name, also when the feed moves the whole series to another hour.
/// </summary>
sealed class FeedUpdate
{
    private readonly FeedFile _file;
    private readonly DateTime _now;

    public FeedUpdate(List<KnownEvent> known, FeedFile file, DateTime now)
    {
        (_file, _now) = (file, now);
        var rows = known.GroupBy(row => row.Uid).ToDictionary(alike => alike.Key, alike => alike.ToList());
        foreach (var alike in file.Events.DistinctBy(item => (item.Uid, item.RuleStart)).GroupBy(item => item.Uid))
            Match([.. alike], rows.GetValueOrDefault(alike.Key, []));

        var left = rows.Values.SelectMany(alike => alike).ToLookup(row => row.Times.Start > now);
        var gone = left[true].Concat(Surplus(left[false].Where(row => !row.IsAnnotated))); // what has been stays in the calendar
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
            var (found, matched) = (rows.ToLookup(row => name(row.RuleStart, row.Times.Start)), new HashSet<object>(ReferenceEqualityComparer.Instance));
            foreach (var alike in events.GroupBy(item => name(item.RuleStart, item.Times.Start)))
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
        Changes.AddRange(events.Select(item => new FeedChange(null, item)));

        DateOnly DayOf(DateTime moment) => DateOnly.FromDateTime(moment + offset);
    }

    private void Keep(KnownEvent row, FeedEvent item)
    {
        if (row.RuleStart is { } former && item.RuleStart is { } now && former != now)
            Moves[(row.Uid, former)] = now;
        if ((row.RuleStart, row.Times, row.Words, row.IsInSeries) != (item.RuleStart, item.Times, item.Words, _file.Series.ContainsKey(item.Uid)))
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
