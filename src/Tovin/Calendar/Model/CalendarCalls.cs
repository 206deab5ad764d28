namespace Tovin.Calendar;

/// <summary>Reads the events of some days, the first and the last included.</summary>
public sealed class WebServiceApiCalendarGetEvents(string? token, DateTime from, DateTime to)
    : WebServiceApiBase(token, RequestType.GET, $"/calendar/events?from={from:yyyy-MM-dd}&to={to:yyyy-MM-dd}");

/// <summary>Reads the calendars that feed the agenda.</summary>
public sealed class WebServiceApiCalendarGetSources(string? token) : WebServiceApiBase(token, RequestType.GET, $"/calendar/sources");

/// <summary>Changes one of the user's own events.</summary>
public sealed class WebServiceApiCalendarUpdateEvent(string? token, string eventId, Dictionary<string, object?> dic)
    : WebServiceApiBase(token, RequestType.PATCH, $"/calendar/events/{eventId}", dic);

/// <summary>Changes the user's layer on one occurrence of a feed's event.</summary>
public sealed class WebServiceApiCalendarSetAnnotation(string? token, Dictionary<string, object?> dic)
    : WebServiceApiBase(token, RequestType.POST, $"/calendar/annotations/upsert", dic);

/// <summary>Changes the user's layer on a feed's whole series, or on the rest of it.</summary>
public sealed class WebServiceApiCalendarApplyAnnotationScope(string? token, string eventId, Dictionary<string, object?> dic)
    : WebServiceApiBase(token, RequestType.POST, $"/calendar/events/{eventId}/annotation-scope", dic);
