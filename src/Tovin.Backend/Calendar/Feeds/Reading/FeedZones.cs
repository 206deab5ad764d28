using System.Globalization;

namespace Tovin.Backend;

/// <summary>The time zones of one calendar file: those that the system knows, else as the file itself describes them.</summary>
sealed class FeedZones
{
    private const int MaxChanges = 2000;

    private readonly Dictionary<string, List<FeedBlock>> _described = [];
    private readonly Dictionary<string, FeedZone?> _found = [];
    private readonly DateTime _now;
    private readonly CancellationToken _cancellationToken;

    /// <summary>That of the whole calendar. Many programs say only this, for all their times, or nothing.</summary>
    private readonly FeedZone _common;

    public FeedZones(List<FeedBlock> blocks, TimeZoneInfo home, DateTime now, CancellationToken cancellationToken)
    {
        (_now, _cancellationToken) = (now, cancellationToken);
        List<FeedBlock>? seasons = null;
        foreach (var block in blocks)
        {
            if (block.Kind == "VTIMEZONE")
                _described[block.Text("TZID").Trim()] = seasons = [];
            else if (block.Kind is "STANDARD" or "DAYLIGHT")
                seasons?.Add(block);
        }
        var named = blocks.Find(block => block.Kind == "VCALENDAR")?.Text("X-WR-TIMEZONE").Trim();
        _common = (named is { Length: > 0 and <= Limits.Name } ? Find(named) : null) ?? (clock => Days.Moment(clock, home));
    }

    /// <summary>What names no zone itself begins by the clocks of the whole calendar. The other times of an event go by those of its start.</summary>
    public FeedTime? ReadStart(FeedLine? line) => line is null ? null : FeedTime.Read(line.Value, Of(line) ?? _common);

    public FeedTime? ReadTime(FeedLine? line) => line is null ? null : FeedTime.Read(line.Value, Of(line));

    /// <summary>Null when the line names no zone, or one that nobody knows.</summary>
    public FeedZone? Of(FeedLine line)
    {
        _cancellationToken.ThrowIfCancellationRequested();
        if (line.Parameter("TZID")?.Trim() is not { Length: > 0 and <= Limits.Name } name)
            return null;
        if (!_found.TryGetValue(name, out var zone))
            _found[name] = zone = Find(name);
        return zone;
    }

    private FeedZone? Find(string name) => OfSystem(name) ?? OfFile(name) ?? BehindPrefix(name) ?? InOtherLetters(name);

    private static FeedZone? InOtherLetters(string name) =>
        TimeZoneInfo.GetSystemTimeZones().FirstOrDefault(zone => zone.Id.Equals(name, StringComparison.OrdinalIgnoreCase)) is { } zone ? OfSystem(zone.Id) : null;

    /// <summary>Only under its exact name: what another one means, the file may say itself.</summary>
    private static FeedZone? OfSystem(string name) => Days.FindZone(name) is { } zone && zone.Id == name ? clock => Days.Moment(clock, zone) : null;

    /// <summary>Some programs put their own name first: <c>/example.org/2007/Europe/Berlin</c>.</summary>
    private static FeedZone? BehindPrefix(string name)
    {
        var parts = name.Split('/');
        return Ending(3) ?? Ending(2) ?? Ending(1);

        FeedZone? Ending(int count) => parts.Length > count ? OfSystem(string.Join('/', parts[^count..])) : null;
    }

    private FeedZone? OfFile(string name)
    {
        var changes = _described.GetValueOrDefault(name, []).SelectMany(ReadChanges).Take(MaxChanges).OrderBy(change => change.Clock).ToList();
        if (changes.Count == 0)
            return null;
        var clocks = changes.ConvertAll(change => change.Clock);
        return clock =>
        {
            var found = clocks.BinarySearch(clock);
            var index = found < 0 ? ~found - 1 : found;
            return DateTime.SpecifyKind(clock - (index < 0 ? changes[0].Before : changes[index].After), DateTimeKind.Utc);
        };
    }

    private IEnumerable<Change> ReadChanges(FeedBlock season)
    {
        if (FeedTime.Read(season["DTSTART"]?.Value) is not { } first || ReadOffset(season.Text("TZOFFSETTO")) is not { } after)
            return [];
        var before = ReadOffset(season.Text("TZOFFSETFROM")) ?? after;
        var skipped = after > before ? after - before : TimeSpan.Zero; // times that the clocks skip count on from before the change
        first = first with { Zone = clock => DateTime.SpecifyKind(clock - before, DateTimeKind.Utc) };
        return season.All("RRULE").Select(FeedRule.Read).OfType<FeedRule>()
            .SelectMany(rule => rule.Starts(first, _now.AddYears(-50), _now.AddYears(20), _cancellationToken))
            .Concat(season.All("RDATE").SelectMany(line => line.Value.Split(',')).Select(text => FeedTime.Read(text)).OfType<FeedTime>())
            .Prepend(first)
            .Select(time => new Change(time.Clock + skipped, before, after));
    }

    private static TimeSpan? ReadOffset(string text) =>
        TimeSpan.TryParseExact(text.Trim().TrimStart('+', '-'), ["hhmm", "hhmmss"], CultureInfo.InvariantCulture, out var offset)
            ? text.Contains('-') ? -offset : offset
            : null;

    /// <summary>From this clock time on the zone is another span ahead of UTC.</summary>
    private sealed record Change(DateTime Clock, TimeSpan Before, TimeSpan After);
}
