namespace Tovin.Calendar;

/// <summary>Subscribes to a feed. The server reads it at once, and refuses one that cannot be read.</summary>
public sealed class WebServiceApiCalendarAddSourceIcs(string name, string url) : WebServiceApiBase<CalendarSource>(
    RequestType.POST, $"/calendar/sources/ics", Answer.Object(Read), new() { ["display_name"] = name, ["url"] = url })
{
    private static CalendarSource Read(Dictionary<string, object?> answer) =>
        new CalendarSource(answer.NeedObject("source")) is { id.Length: > 0 } source ? source : throw new FormatException("Not a calendar");
}

/// <summary>Changes a calendar; what is not given stays.</summary>
public sealed class WebServiceApiCalendarUpdateSource(string sourceId, bool enabled, string? color, string? name = null, string? url = null)
    : WebServiceApiBase(RequestType.PATCH, $"/calendar/sources/{sourceId}", GetBody(enabled, color, name, url))
{
    private static Dictionary<string, object?> GetBody(bool enabled, string? color, string? name, string? url) =>
        new Dictionary<string, object?> { ["enabled"] = enabled, ["color"] = color, ["display_name"] = name, ["url"] = url }
            .Where(member => member.Value is not (null or "")).ToDictionary();
}

/// <summary>Has the server read a feed now.</summary>
public sealed class WebServiceApiCalendarSyncSource(string sourceId) : WebServiceApiBase(RequestType.POST, $"/calendar/sources/{sourceId}/sync");

/// <summary>Stops reading a feed and keeps its past events.</summary>
public sealed class WebServiceApiCalendarArchiveSource(string sourceId) : WebServiceApiBase(RequestType.POST, $"/calendar/sources/{sourceId}/archive");

/// <summary>Deletes a calendar with its events.</summary>
public sealed class WebServiceApiCalendarDeleteSource(string sourceId) : WebServiceApiBase(RequestType.DELETE, $"/calendar/sources/{sourceId}");

/// <summary>The addresses at which other calendar programs read the user's agenda.</summary>
public sealed record PersonalFeed(string url, string? webcalUrl)
{
    public static Func<object?, PersonalFeed> Read { get; } =
        Answer.Object(answer => new PersonalFeed(answer.NeedText("url"), DicTools.GetValueString(answer, "webcal_url")));
}

/// <summary>Reads the addresses of the user's own feed.</summary>
public sealed class WebServiceApiCalendarGetFeed() : WebServiceApiBase<PersonalFeed>(RequestType.GET, $"/calendar/feed", PersonalFeed.Read);

/// <summary>Gives the user's own feed new addresses; the former ones lead nowhere from now on.</summary>
public sealed class WebServiceApiCalendarRotateFeed() : WebServiceApiBase<PersonalFeed>(RequestType.POST, $"/calendar/feed/rotate", PersonalFeed.Read, []);
