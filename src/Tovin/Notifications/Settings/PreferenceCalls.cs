namespace Tovin.Notifications;

/// <summary>The user's choices by the name of their type; a type that is not named has its default.</summary>
public sealed record NotificationPrefs(Dictionary<string, object?> enabled, Dictionary<string, object?> times);

public sealed class WebServiceApiNotificationPrefsGet() : WebServiceApiBase<NotificationPrefs>(
    RequestType.GET, $"/me/notification-prefs", Answer.Object(data => new NotificationPrefs(data.NeedObject("enabled"), data.NeedObject("times"))));

/// <summary>Changes one switch ("enabled") or one time of day ("times").</summary>
public sealed class WebServiceApiNotificationPrefsPatch(string part, NotificationsManager.Type notification, object value)
    : WebServiceApiBase(RequestType.PATCH, $"/me/notification-prefs", new() { [part] = new Dictionary<string, object?> { [$"{notification}"] = value } });
