using Tovin.Calendar;
using Tovin.Social;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Notifications;

/// <summary>Something that the server tells: pushed, or as a row of the list of notifications.</summary>
/// <param name="ids">What it is about, where the record does not say so itself.</param>
public class Push(Dictionary<string, object?> record, Dictionary<string, object?>? ids = null)
{
    private readonly string _title = DicTools.GetValueString(record, "title") ?? "";
    private readonly string? _alertType = DicTools.GetValueString(ids ?? record, "alert_type");

    public string? kind { get; } = DicTools.GetValueString(record, "kind");

    /// <summary>The server writes familiar French. What is always the same sentence is said in the reader's language.</summary>
    public string title => kind switch
    {
        "alert" when AlertTypes.ALL.FirstOrDefault(known => known.Key == _alertType) is { } alert => string.Format(L.Get("Push_Alert"), alert.DisplayName()),
        "relationship_request" => L.Get("Push_RelationshipRequest"),
        "referent_removed" => L.Get("Push_ReferentRemoved"),
        "calendar_source" => L.Get("NotificationType_CalendarSource"),
        _ => _title,
    };

    /// <summary>It goes by the present day and time zone.</summary>
    public string body => DescribeEvent(ids ?? record) ?? DicTools.GetValueString(record, "body") ?? "";

    /// <summary>0 unless it tells of a message.</summary>
    public int conversationId { get; } = ParseTools.ParseIntSafe(DicTools.GetValueString(ids ?? record, "conversation_id"));

    /// <summary>Somebody calls the user for help.</summary>
    public bool isAlert => kind == "alert";

    /// <summary>The switch that silences it; none for what is always shown.</summary>
    public Type? type => kind switch
    {
        "message" or "broadcast" or "broadcast_private_reply" => Type.Message,
        "relationship_request" => Type.RelationshipRequest,
        "calendar_source" => Type.CalendarSource,
        "agenda_reminder" => Type.AgendaReminder,
        _ => null,
    };

    /// <summary>When and where the event of a reminder is, by the clock that the agenda shows. None for any other push.</summary>
    private static string? DescribeEvent(Dictionary<string, object?> ids)
    {
        string when;
        if (CalendarTime.TryParse(DicTools.GetValueString(ids, "day"), out var day))
            when = UtilsDateFormat.GetLocalizedDateTime(UtilsDateFormat.DatePattern.SHORTDATE_WITHOUT_YEAR, CalendarTime.ToDay(day));
        else if (CalendarTime.TryParse(DicTools.GetValueString(ids, "start"), out var moment) && CalendarTime.ToLocal(moment) is var start)
            when = start.Date == Clock.Now.Date ? UtilsDateFormat.GetTimeToString(start) : UtilsDateFormat.GetShortDayAndTime(start);
        else
            return null;
        return DicTools.GetValueString(ids, "place") is { Length: > 0 } place ? $"{when} · {place}" : when;
    }
}
