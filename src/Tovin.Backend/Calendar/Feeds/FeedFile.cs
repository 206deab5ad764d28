namespace Tovin.Backend;

/// <summary>One event of a feed. <c>RuleStart</c> tells the occurrences of a repeating one apart.</summary>
sealed record FeedEvent(string Uid, DateTime? RuleStart, EventTimes Times, EventWords Words);

/// <summary>A repeating event of a feed: how it repeats, and how far its clocks are ahead of UTC where it begins.</summary>
sealed record FeedSeries(Recurrence Rule, TimeSpan ClockOffset);

/// <summary>A calendar in the form in which programs exchange them. Repeating events are read from a year back to two years ahead.</summary>
sealed class FeedFile
{
    public const string ContentType = "text/calendar; charset=utf-8";

    /// <summary>Occurrences in all.</summary>
    public const int MaxEvents = 5 * MaxEntries;

    /// <summary>Of all texts together. Each occurrence has its own, so a small file could else fill the disk.</summary>
    public const int MaxCharacters = 10_000_000;

    private const int MaxEntries = 10_000;

    public List<FeedEvent> Events { get; init; } = [];

    /// <summary>The repeating events, by their names.</summary>
    public Dictionary<string, FeedSeries> Series { get; } = [];

    /// <param name="home">The time zone of a calendar that names none.</param>
    /// <exception cref="FormatException">This is no calendar, or too large a one.</exception>
    public static FeedFile Read(string text, TimeZoneInfo home, DateTime now, CancellationToken cancellationToken)
    {
        var blocks = FeedBlock.ReadAll(text);
        var events = blocks.FindAll(block => block.Kind == "VEVENT");
        if (events.Count > MaxEntries)
            throw new FormatException("Too many events.");
        var (file, zones) = (new FeedFile(), new FeedZones(blocks, home, now, cancellationToken));
        foreach (var entries in events.Select(block => FeedEntry.Read(block, zones)).OfType<FeedEntry>().GroupBy(entry => entry.Uid))
            file.AddNamesakes([.. entries], now, cancellationToken);
        file.ShortenTexts();
        return file;
    }

    /// <summary>All entries of one name: an event or series with its changed occurrences. Some feeds give one name to several events.</summary>
    private void AddNamesakes(List<FeedEntry> entries, DateTime now, CancellationToken cancellationToken)
    {
        var originals = entries.Where(entry => entry.Replaces is null).OrderByDescending(entry => entry.Version).ToList();
        var main = originals.FirstOrDefault();
        var changes = entries.Where(entry => entry.Replaces is not null).OrderByDescending(entry => entry.Version)
            .Select(entry => new Change(entry, entry.Replaces!.Value.Like(main?.Start ?? entry.Replaces.Value)))
            .DistinctBy(change => change.RuleStart).OrderBy(change => change.RuleStart).ToList();
        if (main is not null && changes.Exists(change => change.Entry.Version < main.Version))
        {
            var dates = main.Starts(changes[0].Former.Clock.AddDays(-1), changes[^1].Former.Clock.AddDays(1), cancellationToken)
                .Select(date => date.Start.Moment).ToHashSet();
            changes.RemoveAll(change => change.Entry.Version < main.Version && !dates.Contains(change.RuleStart)); // of a former state of the series
        }
        var taken = changes.Select(change => change.RuleStart).ToHashSet();
        var ranges = changes.FindAll(change => change.Entry.ReachesFollowing);

        foreach (var entry in originals)
        {
            if (entry.Version < main!.Version && (entry.Repeats || main.Repeats))
                continue; // a former state of the series
            if (entry.Rules is [var rule, ..])
                Series.TryAdd(entry.Uid, new(rule.Describe(), entry.Start.Clock - entry.Start.Moment));
            foreach (var (start, length) in entry.Starts(now.AddYears(-1), now.AddYears(2), cancellationToken))
            {
                cancellationToken.ThrowIfCancellationRequested();
                var ruleStart = start.Moment;
                if (!taken.Add(ruleStart))
                    continue;
                var range = ranges.FindLast(change => change.RuleStart < ruleStart);
                Add(range is null ? entry.At(entry.Repeats || entry != main ? ruleStart : null, start, length) : range.Carry(start));
            }
        }
        foreach (var change in changes)
            Add(change.Entry.At(change.RuleStart, change.Entry.Start));
    }

    private void Add(FeedEvent? item)
    {
        if (item is not null)
            Events.Add(Events.Count < MaxEvents ? item : throw new FormatException("Too many events."));
    }

    private long CountCharacters() => Events.Sum(item => (long)item.Words.Length);

    /// <summary>Cuts the longest texts until all fit.</summary>
    private void ShortenTexts()
    {
        for (var length = Limits.Notes / 2; CountCharacters() > MaxCharacters; length /= 2)
        {
            var cut = new Dictionary<string, string>(ReferenceEqualityComparer.Instance); // occurrences go on sharing their texts
            for (var index = 0; index < Events.Count; index++)
            {
                var (item, words) = (Events[index], Events[index].Words);
                Events[index] = item with { Words = new(Cut(words.Title!), Cut(words.Location!), Cut(words.Description!)) };
            }

            string Cut(string text) => cut.TryGetValue(text, out var known) ? known : cut[text] = text.Cut(length);
        }
    }

    /// <summary>An entry that stands in the place of an occurrence.</summary>
    private sealed record Change(FeedEntry Entry, FeedTime Former)
    {
        public DateTime RuleStart { get; } = Former.Moment;

        /// <summary>A later occurrence, moved as far as this one was.</summary>
        public FeedEvent? Carry(FeedTime start)
        {
            var distance = FeedLength.Between(Former, start);
            var ticks = Math.Min(Entry.Start.Clock.Ticks + (distance.ByClock + distance.Exact).Ticks, DateTime.MaxValue.Ticks);
            return Entry.At(start.Moment, Entry.Start with { Clock = new(ticks) });
        }
    }
}
