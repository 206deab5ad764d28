using Ical.Net;
using Ical.Net.DataTypes;
using Ical.Net.Evaluation;
using Ical.Net.Serialization;
using Item = Ical.Net.CalendarComponents.CalendarEvent;

namespace Tovin.Backend;

/// <summary>One event of a feed. <c>RuleStart</c> tells the occurrences of a repeating one apart.</summary>
sealed record FeedEvent(string Uid, DateTime? RuleStart, EventTimes Times, string Title, string Location, string Description);

/// <summary>A calendar in the form in which programs exchange them. Repeating events are read from a year back to two years ahead.</summary>
sealed class FeedFile
{
    public const string ContentType = "text/calendar; charset=utf-8";

    private const string Zone = "Europe/Paris";
    private const int MaxItems = 10_000;
    private const int MaxEvents = 5 * MaxItems;

    private readonly HashSet<(string?, DateTime)> _changed = [];
    private readonly HashSet<string?> _single = [];

    public List<FeedEvent> Events { get; init; } = [];

    /// <summary>How the repeating events repeat.</summary>
    public Dictionary<string, Recurrence> Rules { get; } = [];

    /// <exception cref="FormatException">This is no calendar, or too large a one.</exception>
    public static FeedFile Read(string text, DateTime now, CancellationToken cancellationToken)
    {
        var file = new FeedFile();
        foreach (var item in file.Load(text))
        {
            cancellationToken.ThrowIfCancellationRequested();
            try
            {
                file.Add(item, now);
            }
            catch (Exception e) when (e is not FormatException)
            {
                // One event that makes no sense must not cost the user the others.
            }
        }
        return file;
    }

    public static string Write(string name, IEnumerable<FeedEvent> events)
    {
        var calendar = new Calendar { ProductId = "-//Tovin//Tovin//FR" };
        calendar.AddProperty("X-WR-CALNAME", name);
        foreach (var item in events)
        {
            calendar.Events.Add(new Item
            {
                Uid = item.Uid,
                Start = Time(item.Times.Start, item.Times.AllDay),
                End = Time(item.Times.End, item.Times.AllDay),
                Summary = item.Title,
                Location = item.Location,
                Description = item.Description,
            });
        }
        return new CalendarSerializer().SerializeToString(calendar)!;

        static CalDateTime Time(DateTime time, bool isDay) => isDay ? new(Days.Of(time)) : new(time);
    }

    private List<Item> Load(string text)
    {
        try
        {
            var calendars = CalendarCollection.Load(text);
            var items = calendars.SelectMany(calendar => calendar.Events).ToList();
            foreach (var item in items.Where(item => item.RecurrenceIdentifier is not null))
                _changed.Add((item.Uid, ToUtc(item.RecurrenceIdentifier!.StartTime)));
            return calendars.Count > 0 && items.Count <= MaxItems ? items : throw new FormatException("No calendar or too many events.");
        }
        catch (Exception e) when (e is not FormatException)
        {
            throw new FormatException("The calendar cannot be read.", e);
        }
    }

    private void Add(Item item, DateTime now)
    {
        if (item is not { Uid: { } uid, Start: { } start })
            return;
        item.Start = start = Place(start);
        if (item.End is { } end)
            item.End = Place(end);
        if (item.RecurrenceIdentifier is { } identifier)
            Add(item, ToUtc(identifier.StartTime), start);
        else if (item.RecurrenceRule is { } rule ? IsCountable(rule) : item.RecurrenceDates.GetAllPeriods().Any())
            AddOccurrences(item, uid, now);
        else
            Add(item, _single.Add(uid) ? null : ToUtc(start), start); // some feeds give several events one name
    }

    /// <summary>Whoever repeats by the second could keep this computer busy for hours.</summary>
    private static bool IsCountable(RecurrenceRule rule) =>
        rule is { Frequency: >= FrequencyType.Daily, BySecond.Count: <= 1, ByMinute.Count: <= 1 };

    private void AddOccurrences(Item item, string uid, DateTime now)
    {
        if (item.RecurrenceRule is { } rule)
            Rules[uid] = Describe(rule);
        foreach (var occurrence in item.GetOccurrences(new CalDateTime(now.AddYears(-1)), new EvaluationOptions { MaxUnmatchedIncrementsLimit = 1000 }))
        {
            var start = occurrence.Period.StartTime;
            var ruleStart = ToUtc(start);
            if (ruleStart > now.AddYears(2))
                break;
            if (!_changed.Contains((uid, ruleStart)))
                Add(item, ruleStart, start);
        }
    }

    private void Add(Item item, DateTime? ruleStart, CalDateTime start)
    {
        if (item.Status == "CANCELLED")
            return;
        if (Events.Count == MaxEvents)
            throw new FormatException("Too many events.");
        var end = start.Add(item.EffectiveDuration);
        var times = EventTimes.Of(ToUtc(start), ToUtc(end), allDay: !start.HasTime);
        Events.Add(new(item.Uid!, ruleStart, times, item.Summary ?? "", item.Location ?? "", item.Description ?? ""));
    }

    private static Recurrence Describe(RecurrenceRule rule) => new Recurrence(
        rule.Frequency.ToString().ToUpperInvariant(),
        rule.Interval,
        rule.ByDay.ConvertAll(day => day.DayOfWeek.ToString()[..2].ToUpperInvariant()),
        rule.Count,
        rule.Until is { } until ? ToUtc(until) : null).Clean();

    /// <summary>Times without a zone, or with one that nobody knows, are those of France.</summary>
    private static CalDateTime Place(CalDateTime time) =>
        !time.HasTime || (time.TzId is { } zone && TimeZoneInfo.TryFindSystemTimeZoneById(zone, out _)) ? time : new(time.Value, Zone);

    private static DateTime ToUtc(CalDateTime time) => time.HasTime ? Place(time).AsUtc : Days.Start(time.Date);
}
