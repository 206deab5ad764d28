using System.Globalization;

namespace Tovin.Backend;

/// <summary>One event as a calendar file writes it: a single one, a whole series, or a changed occurrence of one.</summary>
sealed class FeedEntry
{
    private const int MaxUid = 255;
    private const int MaxRules = 10;

    private readonly FeedBlock _block;
    private readonly FeedZones _zones;
    private readonly FeedLength _length;
    private readonly bool _isCancelled;
    private readonly EventWords _words;

    private FeedEntry(FeedBlock block, FeedZones zones, FeedTime start)
    {
        (_block, _zones, Start) = (block, zones, start);
        _length = zones.ReadTime(block["DTEND"]) is { } end ? FeedLength.Between(start, end) : FeedLength.Read(block["DURATION"]?.Value) ?? default;
        _isCancelled = block.Text("STATUS").Trim().Equals("CANCELLED", StringComparison.OrdinalIgnoreCase);
        _words = new(block.Text("SUMMARY").Cut(Limits.Name), block.Text("LOCATION").Cut(Limits.Name), block.Text("DESCRIPTION").Cut(Limits.Notes));
        Uid = block.Text("UID") switch
        {
            "" => Secret.Hash($"{start.Moment:s} {_words.Title}"),
            { Length: > MaxUid } uid => Secret.Hash(uid),
            var uid => uid,
        };
        Version = int.TryParse(block.Text("SEQUENCE"), CultureInfo.InvariantCulture, out var version) ? version : 0;
        Replaces = zones.ReadTime(block["RECURRENCE-ID"]);
        ReachesFollowing = "THISANDFUTURE".Equals(block["RECURRENCE-ID"]?.Parameter("RANGE"), StringComparison.OrdinalIgnoreCase);
        Rules = ReadRules("RRULE");
    }

    /// <summary>An event without a name of its own is known by its title and start.</summary>
    public string Uid { get; }

    public int Version { get; }

    public FeedTime Start { get; }

    /// <summary>The occurrence of its series in whose place it stands.</summary>
    public FeedTime? Replaces { get; }

    /// <summary>Whether the later occurrences change as this one did.</summary>
    public bool ReachesFollowing { get; }

    public List<FeedRule> Rules { get; }

    public bool Repeats => Rules.Count > 0 || _block["RDATE"] is not null;

    /// <summary>Null without a start.</summary>
    public static FeedEntry? Read(FeedBlock block, FeedZones zones) => zones.ReadStart(block["DTSTART"]) is { } start ? new(block, zones, start) : null;

    /// <summary>The starts of its series: those of its rules between two clock times, and those that it lists, some with a length of their own.</summary>
    public IEnumerable<(FeedTime Start, FeedLength? Length)> Starts(DateTime from, DateTime to, CancellationToken cancellationToken)
    {
        var gaps = ReadDates("EXDATE").Select(date => date.Start).Concat(StartsOf(ReadRules("EXRULE"))).Select(start => start.Moment).ToHashSet();
        var regular = StartsOf(Rules).Prepend(Start).Where(start => Rules.Count == 0 || (start.Clock >= from && start.Clock <= to));
        return ReadDates("RDATE").Concat(regular.Select(start => (Start: start, Length: (FeedLength?)null)))
            .DistinctBy(date => date.Start.Moment).Where(date => !gaps.Contains(date.Start.Moment));

        IEnumerable<FeedTime> StartsOf(List<FeedRule> rules) => rules.SelectMany(rule => rule.Starts(Start, from, to, cancellationToken));
    }

    /// <summary>Null when it is cancelled, or lies in years that the calendar does not have.</summary>
    public FeedEvent? At(DateTime? ruleStart, FeedTime start, FeedLength? length = null)
    {
        if (_isCancelled)
            return null;
        try
        {
            var (begin, end) = (start.Moment, (length ?? _length).EndAfter(start));
            return new(Uid, ruleStart, EventTimes.Of(begin, end < begin ? begin : end, start.IsDay), _words);
        }
        catch (Exception e) when (e is Failure or ArgumentOutOfRangeException)
        {
            return null;
        }
    }

    private List<FeedRule> ReadRules(string name) => [.. _block.All(name).Take(MaxRules).Select(FeedRule.Read).OfType<FeedRule>()];

    private IEnumerable<(FeedTime Start, FeedLength? Length)> ReadDates(string name)
    {
        foreach (var line in _block.All(name))
        {
            var zone = _zones.Of(line);
            foreach (var period in line.Value.Split(',').Select(text => text.Split('/')))
            {
                if (FeedTime.Read(period[0], zone)?.Like(Start) is not { } start)
                    continue;
                var rest = period.ElementAtOrDefault(1);
                yield return (start, FeedTime.Read(rest, zone) is { } end ? FeedLength.Between(start, end) : FeedLength.Read(rest));
            }
        }
    }
}
