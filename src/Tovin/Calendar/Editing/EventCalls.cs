namespace Tovin.Calendar;

/// <summary>Creates an event of the user's own, and is answered with its first occurrence.</summary>
public sealed class WebServiceApiCalendarCreateEvent(Dictionary<string, object?> dic)
    : WebServiceApiBase<ServedEvent>(RequestType.POST, $"/calendar/events", ServedEvent.Changed, dic);

/// <summary>Deletes an event of the user's own. One that is already gone counts as deleted.</summary>
public sealed class WebServiceApiCalendarDeleteEvent : WebServiceApiBase
{
    public WebServiceApiCalendarDeleteEvent(string eventId, string? scope) : base(RequestType.DELETE, $"/calendar/events/{eventId}")
    {
        if (scope != null)
            AddQuery(CalendarItem.KEY_SCOPE, scope);
    }
}

/// <summary>Takes the user's changes off one occurrence of a feed's event, or off the rest of its series.</summary>
public sealed class WebServiceApiCalendarResetAnnotationScope(string eventId, string scope) : WebServiceApiBase<ServedEvent>(
    RequestType.POST, $"/calendar/events/{eventId}/annotation-scope/reset", ServedEvent.Changed, new() { [CalendarItem.KEY_SCOPE] = scope });

/// <summary>Has the server remind the user some minutes before an event.</summary>
public sealed class WebServiceApiCalendarCreateReminder(string eventId, int offsetMinutes, string scope) : WebServiceApiBase<CalendarReminder>(
    RequestType.POST,
    $"/calendar/events/{eventId}/reminders",
    Answer.Object(dic => new CalendarReminder(dic) is { id: not null } reminder ? reminder : throw new FormatException("Not a reminder")),
    new() { ["offset_minutes"] = offsetMinutes, [CalendarItem.KEY_SCOPE] = scope });

/// <summary>Deletes a reminder, for all the occurrences that it reaches.</summary>
public sealed class WebServiceApiCalendarDeleteReminder(string eventId, string reminderId, string scope)
    : WebServiceApiBase(RequestType.DELETE, $"/calendar/events/{eventId}/reminders/{reminderId}?scope={scope}");
