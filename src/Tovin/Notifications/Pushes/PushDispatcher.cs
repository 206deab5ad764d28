using System.Globalization;

namespace Tovin.Notifications;

/// <summary>Shows what the server pushes, and opens what it is about.</summary>
public static class PushDispatcher
{
    /// <summary>What takes longer from the server to this computer is told with its time, or it would look new.</summary>
    private static readonly TimeSpan Late = TimeSpan.FromMinutes(10);

    /// <summary>A push has come. None: some may have been missed, and whoever shows a count or a list asks for it again.</summary>
    public static Signal<Push?> OnIncoming { get; } = new();

    private static AppManager app => AppManager.instance!;

    public static void Dispatch(Push push)
    {
        OnIncoming.Raise(push);
        var (kind, manager) = (push.kind, app.notificationsManager);
        if (push.title == "" || kind.isSeen(push) || (kind.type is { } type && !manager.IsEnabled(type)))
            return;
        manager.notices.Show(kind.topic(push), push.title, DescribeNow(push), kind.isUrgent ? OpenList : BuildNavigation(push), kind.isUrgent);
        if (kind.isUrgent)
            InterfaceSounds.instance.PlayAlert(AudioVolumes.Channel.Alerts);
    }

    /// <summary>What a click on it opens; none for a kind that has no screen.</summary>
    public static Action? BuildNavigation(Push push) => push.kind.open is { } open ? () => open(push) : null;

    /// <summary>What is urgent stays until somebody comes, perhaps after hours: it has its time from the start.</summary>
    private static string DescribeNow(Push push) =>
        DateTimeOffset.TryParse(push.Get("sent_at"), CultureInfo.InvariantCulture, out var sent)
            && (push.kind.isUrgent || Clock.UtcNow - sent.UtcDateTime > Late)
            ? string.Format(L.Get("Push_Late"), push.body, UtilsDateFormat.GetShortDayAndTime(Clock.At(sent)))
            : push.body;

    /// <summary>A click takes the notice away, perhaps before it was read: the list still says who calls for help.</summary>
    private static void OpenList() => app.Run(() => app.menuManager.OpenAsync<MenuNotifications>());
}
