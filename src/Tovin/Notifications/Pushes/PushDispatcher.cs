using Avalonia.Controls;
using Tovin.Calendar;
using Tovin.Social;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Notifications;

/// <summary>Shows what the server pushes, and knows the screen that each kind leads to.</summary>
public static class PushDispatcher
{
    /// <summary>A push has come, or may have been missed: whoever shows a count or a list asks for it again.</summary>
    public static Signal OnIncoming { get; } = new();

    private static AppManager app => AppManager.instance!;

    public static void Dispatch(Push push)
    {
        OnIncoming.Raise();
        var manager = app.notificationsManager;
        if (push.title == "" || IsSeen(push) || (push.type is { } type && !manager.IsEnabled(type)))
            return;
        var topic = push.conversationId > 0 ? TopicOf(push.conversationId) : $"{push.kind}_{push.title}_{push.body}";
        manager.notices.Show(topic, push.title, push.body, push.isAlert ? OpenList : BuildNavigation(push), push.isAlert);
        if (push.isAlert)
            InterfaceSounds.instance.PlayAlert(AudioVolumes.Channel.Alerts);
    }

    /// <summary>What a click on it opens; none for a kind that has no screen.</summary>
    public static Action? BuildNavigation(Push push) => push.type switch
    {
        Type.Message when push.conversationId > 0 =>
            () => app.Run(() => app.menuManager.OpenAsync<MenuConversationDetail>(chat => chat.SetConversationId(push.conversationId))),
        Type.RelationshipRequest => MenuContacts.OpenOnPendingTab,
        Type.CalendarSource => () => app.Run(OpenSourcesAsync),
        _ => null,
    };

    /// <summary>The user looks at a chat: its notice goes. The read mark does not tell that, a chat behind another window sends it too.</summary>
    public static void OnChatSeen(int conversationId) => app.notificationsManager.notices.Withdraw(TopicOf(conversationId));

    private static string TopicOf(int conversationId) => $"chat_{conversationId}";

    /// <summary>A message needs no notice while its chat is before the user's eyes.</summary>
    private static bool IsSeen(Push push) => push.conversationId > 0 && app.popupManager.topPopup == null
        && app.shell.window is { IsActive: true, WindowState: not WindowState.Minimized }
        && app.menuManager.currentMenu is MenuConversationDetail chat && chat.conversationId == push.conversationId;

    /// <summary>A click takes the notice away, perhaps before it was read: the list still says who calls for help.</summary>
    private static void OpenList() => app.Run(() => app.menuManager.OpenAsync<MenuNotifications>());

    private static async Task OpenSourcesAsync()
    {
        await app.menuManager.OpenAsync<MenuAgenda>();
        if (app.menuManager.currentMenu is MenuAgenda { lifetime.hasEnded: false })
            app.popupManager.OpenPopup<PopupAgendaSources>();
    }
}
