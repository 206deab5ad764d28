namespace Tovin.Backend;

/// <summary>Something to tell a user. Each kind there is has its method here.</summary>
sealed record Notice(string Kind, string Title, string Body, Dictionary<string, string> Ids)
{
    /// <summary>A device that connects later reads the lists anyway.</summary>
    private static readonly TimeSpan ChangeLife = TimeSpan.FromMinutes(1);

    /// <summary>The message, for those that take over the row of their chat.</summary>
    public Message? Message { get; private init; }

    public bool IsUrgent { get; private init; }

    /// <summary>Set for what is only worth telling until a moment; it is pushed, but not listed.</summary>
    public DateTime? OnlyUntil { get; private init; }

    public static Notice Of(Message message, Account sender, Conversation chat, bool isDirect) => new(
        chat.ParentId is not null ? "broadcast_private_reply" : chat.IsBroadcast ? "broadcast" : "message",
        isDirect ? sender.DisplayName : $"{sender.DisplayName} · {chat.Title}",
        message.Content.Cut(Message.PreviewLength),
        new() { ["conversation_id"] = $"{chat.Id}", ["message_id"] = $"{message.Id}" })
    { Message = message };

    public static Notice Request(Relationship link) =>
        new("relationship_request", "Nouvelle demande", link.From.DisplayName, new() { ["relationship_id"] = $"{link.Id}" });

    /// <summary>For whoever asked. It has no words and is not listed: the program's lists and counts follow.</summary>
    public static Notice Accepted(Relationship link) => Changed("relationship_accepted", link);

    /// <summary>The same for the other one when a link ends, whatever way.</summary>
    public static Notice Ended(Relationship link) => Changed("relationship_ended", link);

    /// <summary>For somebody who no longer gets this person's alerts.</summary>
    public static Notice ReferentRemoved(Account by) => ReferentGone(by, "Tu n’es plus son contact d’urgence", "theirs");

    /// <summary>For somebody whose alerts this person no longer gets.</summary>
    public static Notice ReferentLost(Account referent) => ReferentGone(referent, "Ne reçoit plus tes alertes", "yours");

    public static Notice FeedSwitchedOff(CalendarSource source) =>
        new("calendar_source", "Calendrier non synchronisé", source.DisplayName, new() { ["source_id"] = $"{source.Id}" });

    public static Notice Of(Alert alert, Account sender) =>
        new("alert", alert.Title, sender.DisplayName, new() { ["alert_id"] = $"{alert.Id}", ["alert_type"] = alert.Type }) { IsUrgent = true };

    /// <summary>The body has the clock of France. Start and place go along, so that a device elsewhere can say its own time.</summary>
    public static Notice Reminder(int eventId, string title, string timeAndPlace, EventTimes times, string place, DateTime until) => new(
        "agenda_reminder", title, timeAndPlace,
        new() { ["event_id"] = $"{eventId}", [times.AllDay ? "day" : "start"] = $"{times.Start:s}Z", ["place"] = place })
    { OnlyUntil = until };

    private static Notice Changed(string kind, Relationship link) =>
        new(kind, "", "", new() { ["relationship_id"] = $"{link.Id}" }) { OnlyUntil = link.UpdatedAt + ChangeLife };

    /// <param name="whose">Whose alerts it is about, so that the program can say it in the reader's language.</param>
    private static Notice ReferentGone(Account other, string what, string whose) => new(
        "referent_removed", "Contact d’urgence", $"{other.DisplayName} · {what}",
        new() { ["user_id"] = $"{other.Id}", ["name"] = other.DisplayName, ["alerts"] = whose });
}
