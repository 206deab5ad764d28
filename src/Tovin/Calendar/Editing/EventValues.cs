using Avalonia.Media;
using static Tovin.Calendar.CalendarItem;

namespace Tovin.Calendar;

/// <summary>
/// What the user says of an event in its editor, and how the server is told. Of an event that exists only what the user has changed
/// in the form is sent: all the rest may be newer there by now, or belong to one date of a series alone.
/// </summary>
public sealed record EventValues(EventSchedule schedule, EventTexts texts)
{
    /// <summary>None for a feed's event that goes on following the colour of its calendar.</summary>
    public Color? color { get; init; }

    public int plannedEnergy { get; init; }

    public int actualEnergy { get; init; }

    public IReadOnlyList<string> tags { get; init; } = [];

    public string? thumb { get; init; }

    /// <summary>By the user's own calendar.</summary>
    public CalendarRecurrence? recurrence { get; init; }

    /// <summary>The same for two forms that would save the same.</summary>
    public string GetFingerprint() =>
        JSON.Serialize(new List<object?> { (this with { tags = [.. tags.Order(StringComparer.Ordinal)] }).ToNewEvent(), thumb });

    /// <summary>Whether the event is repeated otherwise than in another form.</summary>
    public bool HasOtherRule(EventValues other) => recurrence?.GetFingerprint() != other.recurrence?.GetFingerprint();

    /// <summary>Whether texts or times are others than those that the event has from its feed.</summary>
    public bool Overrides(CalendarItem item) => Differing(ToContent(), GetOwnContent(item)).Count > 0;

    public Dictionary<string, object?> ToNewEvent()
    {
        var record = ToContent();
        record[KEY_ANNOTATION] = ToMarks();
        record[KEY_MODE] = CalendarSource.PROVIDER_INTERNAL;
        AddRule(record, Clock.zoneId);
        return record;
    }

    /// <summary>The change of one of the user's own events.</summary>
    /// <param name="former">The form as it was before the user touched it.</param>
    /// <param name="extra">What the server has of the user's layer on this occurrence.</param>
    public Dictionary<string, object?> ToChangeOf(CalendarItem item, EventValues former, Dictionary<string, object?> extra)
    {
        var change = Differing(texts.GetDataAsDic(), former.texts.GetDataAsDic());
        if (Differing(schedule.GetDataAsDic(), former.schedule.GetDataAsDic()).Count > 0)
            change = change.Concat(schedule.GetDataAsDic()).ToDictionary(); // one of them says little without the others
        if (HasOtherRule(former))
        {
            AddRule(change, item.recurrence != null ? item.zoneId : Clock.zoneId);
            change[KEY_CLEAR_RECURRENCE] = recurrence == null;
        }
        if (ToAnnotation(former, extra, isChanged: false) is { Count: > 0 } annotation)
            change[KEY_ANNOTATION] = annotation;
        return change;
    }

    /// <summary>The change of a feed's event, which is kept beside it. What is as in the feed again follows it again.</summary>
    /// <inheritdoc cref="ToChangeOf"/>
    public Dictionary<string, object?> ToAnnotationOf(CalendarItem item, EventValues former, Dictionary<string, object?> extra)
    {
        var (changed, own) = (Differing(ToContent(), former.ToContent()), GetOwnContent(item));
        CalendarExtra.SetOverride(extra, changed.ToDictionary(member => member.Key, member => Equals(member.Value, own[member.Key]) ? null : member.Value));
        return ToAnnotation(former, extra, isChanged: changed.Count > 0);
    }

    private static Dictionary<string, object?> GetOwnContent(CalendarItem item) =>
        new EventValues(new EventSchedule(item.startDate, item.endDate, item.allDay), item.texts).ToContent();

    /// <summary>The members that are not the same in another record.</summary>
    private static Dictionary<string, object?> Differing(Dictionary<string, object?> record, Dictionary<string, object?> other) =>
        record.Where(member => JSON.Serialize(member.Value) != JSON.Serialize(other.GetValueOrDefault(member.Key))).ToDictionary();

    /// <summary>What a feed's event has too.</summary>
    private Dictionary<string, object?> ToContent() => texts.GetDataAsDic().Concat(schedule.GetDataAsDic()).ToDictionary();

    private Dictionary<string, object?> ToMarks()
    {
        var marks = new Dictionary<string, object?>
        {
            [CalendarAnnotation.KEY_ENERGY_PLANNED_POINTS] = plannedEnergy,
            [CalendarAnnotation.KEY_ENERGY_POINTS] = actualEnergy,
            [CalendarAnnotation.KEY_TAGS] = tags.ToList<object?>(),
        };
        if (color is { } chosen)
            marks[CalendarAnnotation.KEY_COLOR] = UtilsColor.ToHTML(chosen);
        return marks;
    }

    /// <param name="isChanged">Whether the extra has to be sent anyway. The server replaces it as a whole.</param>
    private Dictionary<string, object?> ToAnnotation(EventValues former, Dictionary<string, object?> extra, bool isChanged)
    {
        var annotation = Differing(ToMarks(), former.ToMarks());
        if (thumb != former.thumb)
            CalendarExtra.SetThumb(extra, thumb);
        if (thumb != former.thumb || isChanged)
            annotation[CalendarAnnotation.KEY_EXTRA] = extra;
        return annotation;
    }

    /// <summary>The rule goes by the clocks of its series, which begins where the user is.</summary>
    private void AddRule(Dictionary<string, object?> record, string? zoneId)
    {
        var clocks = new SeriesClocks(zoneId, schedule.startTimestamp, schedule.allDay);
        record[KEY_RECURRENCE] = recurrence != null ? clocks.ToServed(recurrence).ToBody() : null;
        if (zoneId != null)
            record[KEY_TZID] = zoneId;
    }
}
