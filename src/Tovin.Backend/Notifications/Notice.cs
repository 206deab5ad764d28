namespace Tovin.Backend;

/// <summary>Something to tell a user. Each kind there is has its method here.</summary>
sealed record Notice(string Kind, string Title, string Body, Dictionary<string, string> Ids)
{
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

    public static Notice ReferentRemoved(Account by) =>
        new("referent_removed", "Tu n’es plus son contact d’urgence", by.DisplayName, new() { ["user_id"] = $"{by.Id}" });

    public static Notice FeedSwitchedOff(CalendarSource source) =>
        new("calendar_source", "Agenda non synchronisé", source.DisplayName, new() { ["source_id"] = $"{source.Id}" });

    public static Notice Of(Alert alert, Account sender) =>
        new("alert", alert.Title, sender.DisplayName, new() { ["alert_id"] = $"{alert.Id}", ["alert_type"] = alert.Type }) { IsUrgent = true };

    /// <summary>The body has the clock of France. Start and place go along, so that a device elsewhere can say its own time.</summary>
    public static Notice Reminder(int eventId, string title, string timeAndPlace, DateTime start, bool isAllDay, string place) => new(
        "agenda_reminder", title, timeAndPlace,
        new() { ["event_id"] = $"{eventId}", [isAllDay ? "day" : "start"] = $"{start:s}Z", ["place"] = place })
    { OnlyUntil = start };
}
