using Avalonia.Media;
using static Tovin.Calendar.CalendarItem;

namespace Tovin.Calendar;

/// <summary>What the user says of an event in its editor, and how the server is told.</summary>
public sealed record EventValues(EventSchedule schedule, string title, string description, string location)
{
    private const long Minute = 60_000;

    /// <summary>None for a feed's event that goes on following the colour of its calendar.</summary>
    public Color? color { get; init; }

    public int plannedEnergy { get; init; }

    public int actualEnergy { get; init; }

    public IReadOnlyList<string> tags { get; init; } = [];

    public string? thumb { get; init; }

    public CalendarRecurrence? recurrence { get; init; }

    /// <summary>The same for two forms that would save the same.</summary>
    public string GetFingerprint() =>
        JSON.Serialize(new List<object?> { (this with { tags = [.. tags.Order(StringComparer.Ordinal)] }).ToNewEvent(), thumb });

    /// <summary>Whether texts or times are others than those that the event has from its feed.</summary>
    public bool Overrides(CalendarItem item) => GetOverride(item).Count > 0;

    public Dictionary<string, object?> ToNewEvent() => new(ToEvent(ToAnnotation(null))) { [KEY_MODE] = CalendarSource.PROVIDER_INTERNAL };

    /// <summary>The change of one of the user's own events.</summary>
    public Dictionary<string, object?> ToChangeOf(CalendarItem item) =>
        new(ToEvent(ToAnnotation(ToExtra([])))) { [KEY_CLEAR_RECURRENCE] = item.recurrence != null && recurrence == null };

    /// <summary>The change of a feed's event, which is kept beside it.</summary>
    public Dictionary<string, object?> ToAnnotationOf(CalendarItem item) => ToAnnotation(ToExtra(GetOverride(item)));

    private Dictionary<string, object?> ToEvent(Dictionary<string, object?> annotation) => new()
    {
        [KEY_ALL_DAY] = schedule.allDay,
        [KEY_TITLE] = title,
        [KEY_DESCRIPTION] = description,
        [KEY_LOCATION] = location,
        [KEY_START] = CalendarTime.ToText(schedule.startTimestamp),
        [KEY_END] = CalendarTime.ToText(schedule.endTimestamp),
        [KEY_ANNOTATION] = annotation,
        [KEY_RECURRENCE] = recurrence?.ToBody(),
        [KEY_TZID] = CalendarTime.ZONE_ID,
    };

    private Dictionary<string, object?> ToAnnotation(Dictionary<string, object?>? extra)
    {
        var annotation = new Dictionary<string, object?>();
        if (color is { } chosen)
            annotation[CalendarAnnotation.KEY_COLOR] = UtilsColor.ToHTML(chosen);
        annotation[CalendarAnnotation.KEY_ENERGY_PLANNED_POINTS] = plannedEnergy;
        annotation[CalendarAnnotation.KEY_ENERGY_POINTS] = actualEnergy;
        if (extra != null)
            annotation[CalendarAnnotation.KEY_EXTRA] = extra;
        annotation[CalendarAnnotation.KEY_TAGS] = tags.ToList<object?>();
        return annotation;
    }

    private Dictionary<string, object?> ToExtra(Dictionary<string, object?> changes)
    {
        var extra = new Dictionary<string, object?>();
        if (changes.Count > 0)
            extra[CalendarExtra.KEY_OVERRIDE] = changes;
        if (thumb != null)
            extra[CalendarExtra.KEY_THUMB] = thumb;
        return extra;
    }

    /// <summary>The values that differ from the feed's. All others go on following the feed.</summary>
    private Dictionary<string, object?> GetOverride(CalendarItem item)
    {
        var changes = new Dictionary<string, object?>();
        SetOverride(KEY_TITLE, title != (item.title ?? ""), title);
        SetOverride(KEY_LOCATION, location != item.location, location);
        SetOverride(KEY_DESCRIPTION, description != item.description, description);
        SetTime(KEY_START, schedule.startTimestamp, item.startTimestamp);
        SetTime(KEY_END, schedule.endTimestamp, item.endTimestamp);
        SetOverride(KEY_ALL_DAY, schedule.allDay != item.allDay, schedule.allDay);
        return changes;

        void SetOverride(string key, bool differs, object? value)
        {
            if (differs)
                changes[key] = value;
        }

        // The editor has no seconds.
        void SetTime(string key, long time, long own) => SetOverride(key, time / Minute != own / Minute, CalendarTime.ToText(time));
    }
}
