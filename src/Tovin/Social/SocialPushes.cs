using Avalonia.Controls;
using FluentIcons.Common;
using Tovin.Notifications;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Social;

/// <summary>What the server tells of the people around the user.</summary>
internal static class SocialPushes
{
    private static readonly PushKind Message = new()
    {
        type = Type.Message,
        icon = Symbol.Comment,
        topic = push => TopicOf(ChatOf(push)),
        isSeen = push => IsSeen(ChatOf(push)),
        open = push => app.Run(() => app.menuManager.OpenAsync<MenuConversationDetail>(chat => chat.SetConversationId(ChatOf(push)))),
    };

    private static AppManager app => AppManager.instance!;

    public static void AddTo(PushKinds kinds)
    {
        kinds.Add("message", Message);
        kinds.Add("broadcast", Message);
        kinds.Add("broadcast_private_reply", Message);
        kinds.Add("relationship_request", new PushKind
        {
            type = Type.RelationshipRequest,
            icon = Symbol.PersonAdd,
            title = _ => L.Get("Push_RelationshipRequest"),
            open = _ => MenuContacts.OpenOnPendingTab(),
        });
        kinds.Add("relationship_accepted", new PushKind()); // has no words, nor has the next: the lists and counts follow
        kinds.Add("relationship_ended", new PushKind());
        kinds.Add("alert", new PushKind { isUrgent = true, icon = Symbol.PersonAlert, title = DescribeAlert });
        kinds.Add("referent_removed", new PushKind
        {
            icon = Symbol.PersonDelete,
            title = push => L.Get(push.Get("alerts") == "yours" ? "Push_ReferentLost" : "Push_ReferentRemoved"),
            body = push => push.Get("name"),
        });
    }

    /// <summary>A notice of this chat has this topic.</summary>
    public static string TopicOf(int conversationId) => $"chat_{conversationId}";

    /// <summary>Hears of changes among the user's contacts, also when one may have been missed.</summary>
    public static void FollowContacts(Lifetime lifetime, Action follow) => PushDispatcher.OnIncoming.Listen(lifetime, push =>
    {
        if (push == null || push.IsAboutContacts())
            follow();
    });

    /// <summary>A link with somebody has been asked for, or has changed.</summary>
    public static bool IsAboutContacts(this Push push) => push.Get("relationship_id") != null || push.Get("user_id") != null;

    private static int ChatOf(Push push) => push.IdOf("conversation_id");

    /// <summary>A message needs no notice while its chat is before the user's eyes.</summary>
    private static bool IsSeen(int conversationId) => app.popupManager.topPopup == null
        && app.shell.window is { IsActive: true, WindowState: not WindowState.Minimized }
        && app.menuManager.currentMenu is MenuConversationDetail chat && chat.conversationId == conversationId;

    private static string? DescribeAlert(Push push) =>
        AlertTypes.ALL.FirstOrDefault(known => known.Key == push.Get("alert_type")) is { } type ? string.Format(L.Get("Push_Alert"), type.DisplayName()) : null;
}
