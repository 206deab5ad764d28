using System.Globalization;
using Ical.Net;
using Ical.Net.DataTypes;
using Ical.Net.Evaluation;
using Item = Ical.Net.CalendarComponents.CalendarEvent;

namespace Tovin.Backend;

/// <summary>A rule of repetition. Ical.Net finds its clock times; zones and ends are minded here, where the work can be stopped.</summary>
sealed class FeedRule(RecurrenceRule pattern, int? count, FeedTime? until)
{
    private const int MaxLength = 2000;

    private static readonly string[] PatternKeys =
        ["FREQ", "INTERVAL", "WKST", "BYSECOND", "BYMINUTE", "BYHOUR", "BYDAY", "BYMONTHDAY", "BYYEARDAY", "BYWEEKNO", "BYMONTH", "BYSETPOS"];

    /// <summary>Null for a rule that makes no sense, or that repeats so often that counting it through would take hours.</summary>
    public static FeedRule? Read(FeedLine line)
    {
        if (line.Value.Length > MaxLength)
            return null;
        var parts = line.Value.ToUpperInvariant().Replace(" ", "").Split(';').Select(part => part.Split('='))
            .Where(part => part is [_, not ""]).DistinctBy(part => part[0]).ToDictionary(part => part[0], part => part[1]);
        var text = string.Join(';', PatternKeys.Where(parts.ContainsKey).Select(key => $"{key}={string.Join(',', parts[key].Split(',').Distinct())}"));
        if (!parts.ContainsKey("FREQ") || ReadPattern(text) is not { } pattern || !IsCountable(pattern))
            return null;
        var hasCount = int.TryParse(parts.GetValueOrDefault("COUNT"), CultureInfo.InvariantCulture, out var count) && count > 0;
        return new(pattern, hasCount ? count : null, FeedTime.Read(parts.GetValueOrDefault("UNTIL")));
    }

    /// <summary>As far as the program's own form of a rule can tell it.</summary>
    public Recurrence Describe() => new Recurrence(
        pattern.Frequency.ToString().ToUpperInvariant(),
        pattern.Interval,
        pattern.ByDay.ConvertAll(day => day.DayOfWeek.ToString()[..2].ToUpperInvariant()),
        count,
        until?.Moment).Clean();

    /// <summary>The starts that it gives between two clock times.</summary>
    public IEnumerable<FeedTime> Starts(FeedTime first, DateTime from, DateTime to, CancellationToken cancellationToken)
    {
        cancellationToken.ThrowIfCancellationRequested(); // a rule that never finds a day takes longest of all
        using var clocks = Clocks(first, count is null && from > first.Clock ? from : first.Clock).GetEnumerator();
        for (var number = 0; number != count && TryMoveNext(clocks); number++)
        {
            cancellationToken.ThrowIfCancellationRequested();
            var start = first with { Clock = clocks.Current };
            if (start.Clock > to || IsOver(start))
                break;
            if (start.Clock >= from)
                yield return start;
        }
    }

    private IEnumerable<DateTime> Clocks(FeedTime first, DateTime from)
    {
        var item = new Item { Start = new(first.Clock, hasTime: !first.IsDay), RecurrenceRule = pattern };
        foreach (var occurrence in item.GetOccurrences(new CalDateTime(from.Date), new EvaluationOptions { MaxUnmatchedIncrementsLimit = 3000 }))
            yield return DateTime.SpecifyKind(occurrence.Period.StartTime.Value, DateTimeKind.Unspecified);
    }

    /// <summary>An end without a zone is one by the event's clocks; a bare day means its midnight, as other readers take it.</summary>
    private bool IsOver(FeedTime start) => until is { } end && (end.Zone is null || start.IsDay ? start.Clock > end.Clock : start.Moment > end.Moment);

    private static bool IsCountable(RecurrenceRule rule) =>
        rule is { Frequency: >= FrequencyType.Daily, Interval: > 0, BySecond.Count: <= 1, ByMinute.Count: <= 1, ByHour.Count: <= 24 }
        && rule.BySetPosition.TrueForAll(position => position is >= -366 and <= 366 and not 0);

    private static RecurrenceRule? ReadPattern(string text)
    {
        try
        {
            return new(text);
        }
        catch (Exception e) when (e is ArgumentException or FormatException or OverflowException)
        {
            return null;
        }
    }

    /// <summary>A rule that finds no further day, like the 31st of February, ends there.</summary>
    private static bool TryMoveNext(IEnumerator<DateTime> clocks)
    {
        try
        {
            return clocks.MoveNext();
        }
        catch (Exception e) when (e is EvaluationException or ArgumentException or OverflowException)
        {
            return false;
        }
    }
}
