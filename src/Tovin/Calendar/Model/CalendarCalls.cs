namespace Tovin.Calendar;

/// <summary>An event as the server gave it, with its record, which a known event takes over.</summary>
public sealed record ServedEvent(CalendarItem item, Dictionary<string, object?> record)
{
    /// <summary>The answer to a change: the event as it is now.</summary>
    public static Func<object?, ServedEvent> Changed { get; } = Answer.Object(answer => Read(answer.NeedObject(CalendarItem.KEY_EVENT_RESULT)));

    public static ServedEvent Read(Dictionary<string, object?> record) =>
        new CalendarItem(record) is { id: not null, startTimestamp: > 0 } item ? new(item, record) : throw new FormatException("Not an event");
}

/// <summary>Reads the events of some days, the first and the last included.</summary>
public sealed class WebServiceApiCalendarGetEvents(DateTime from, DateTime to)
    : WebServiceApiBase<List<ServedEvent>>(RequestType.GET, $"/calendar/events?from={from:yyyy-MM-dd}&to={to:yyyy-MM-dd}", Answer.List(ServedEvent.Read));

/// <summary>Reads the calendars that feed the agenda.</summary>
public sealed class WebServiceApiCalendarGetSources() : WebServiceApiBase<List<CalendarSource>>(RequestType.GET, $"/calendar/sources", Read)
{
    private static List<CalendarSource> Read(object? json)
    {
        var sources = Answer.List(record => new CalendarSource(record))(json);
        return sources.Exists(source => source.isInternal) ? sources : throw new FormatException("The user's own calendar is missing");
    }
}

/// <summary>Changes one of the user's own events.</summary>
public sealed class WebServiceApiCalendarUpdateEvent(string eventId, Dictionary<string, object?> dic)
    : WebServiceApiBase<ServedEvent>(RequestType.PATCH, $"/calendar/events/{eventId}", ServedEvent.Changed, dic);

/// <summary>Changes the user's layer on one occurrence of a feed's event.</summary>
public sealed class WebServiceApiCalendarSetAnnotation(Dictionary<string, object?> dic)
    : WebServiceApiBase(RequestType.POST, $"/calendar/annotations/upsert", dic);

/// <summary>Changes the user's layer on a feed's whole series, or on the rest of it.</summary>
public sealed class WebServiceApiCalendarApplyAnnotationScope(string eventId, Dictionary<string, object?> dic)
    : WebServiceApiBase<ServedEvent>(RequestType.POST, $"/calendar/events/{eventId}/annotation-scope", ServedEvent.Changed, dic);
