using System.Globalization;

namespace Tovin.Notifications;

/// <summary>A row of the user's list of what has happened.</summary>
public sealed class AppNotification(Dictionary<string, object?> data) : Push(data, DicTools.GetValueDictionary(data, "data"))
{
    private readonly string? _createdAt = DicTools.GetValueString(data, "created_at");

    public int id { get; } = data.NeedId();

    /// <summary>By the user's clock.</summary>
    public DateTime? createdAt => DateTimeOffset.TryParse(_createdAt, CultureInfo.InvariantCulture, out var time) ? Clock.At(time) : null;

    public bool isRead { get; } = DicTools.GetValueBool(data, "read");
}

/// <summary>The newest first.</summary>
public sealed class WebServiceApiNotificationsList(bool unreadOnly, int limit, int offset) : WebServiceApiBase<Paged<AppNotification>>(
    RequestType.GET, $"/notifications?unread_only={unreadOnly}&limit={limit}&offset={offset}", Answer.Page(data => new AppNotification(data)));

public sealed class WebServiceApiNotificationMarkRead(int id) : WebServiceApiBase(RequestType.POST, $"/notifications/{id}/read");

public sealed class WebServiceApiNotificationsMarkAllRead() : WebServiceApiBase(RequestType.POST, $"/notifications/read");
