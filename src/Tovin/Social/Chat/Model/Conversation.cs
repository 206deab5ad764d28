using Tovin.Accounts;

namespace Tovin.Social;

/// <summary>A chat: of a group, of two contacts, of a course, or somebody's private one with the teachers.</summary>
public sealed class Conversation(Dictionary<string, object?> map)
{
    public const string KEY_ID = "id";
    public const string KEY_KIND = "kind";
    public const string KEY_GROUP_ID = "group_id";
    public const string KEY_COURSE_ID = "course_id";
    public const string KEY_PARENT_CONVERSATION_ID = "parent_conversation_id";
    public const string KEY_INITIATOR_USER_ID = "initiator_user_id";
    public const string KEY_BROADCAST_MODE = "broadcast_mode";
    public const string KEY_CREATED_AT = "created_at";
    public const string KEY_UPDATED_AT = "updated_at";
    public const string KEY_TITLE = "title";
    public const string KEY_LAST_MESSAGE_PREVIEW = "last_message_preview";
    public const string KEY_UNREAD_COUNT = "unread_count";
    public const string KEY_MUTED = "muted";
    public const string KEY_PEER_USER_ID = "peer_user_id";
    public const string KEY_PEER_NAME = "peer_name";
    public const string KEY_CLOSED = "closed";

    public const string KIND_GROUP_CHAT = "group_chat";
    public const string KIND_COURSE_CHAT = "course_chat";
    public const string KIND_PRIVATE_TO_ADMINS = "private_to_admins";

    public int Id { get; } = map.NeedId(KEY_ID);

    public string? Kind { get; } = DicTools.GetValueString(map, KEY_KIND);

    public int? GroupId { get; } = map.NullableInt(KEY_GROUP_ID);

    public int? CourseId { get; } = map.NullableInt(KEY_COURSE_ID);

    public int? ParentConversationId { get; } = map.NullableInt(KEY_PARENT_CONVERSATION_ID);

    public int? InitiatorUserId { get; } = map.NullableInt(KEY_INITIATOR_USER_ID);

    /// <summary>Only teachers and staff speak to all.</summary>
    public bool BroadcastMode { get; } = DicTools.GetValueBool(map, KEY_BROADCAST_MODE, true);

    public DateTime CreatedAt { get; } = map.LocalTime(KEY_CREATED_AT);

    public DateTime UpdatedAt { get; } = map.LocalTime(KEY_UPDATED_AT);

    public string? Title { get; } = DicTools.GetValueString(map, KEY_TITLE);

    public string? LastMessagePreview { get; } = DicTools.GetValueString(map, KEY_LAST_MESSAGE_PREVIEW);

    public int UnreadCount { get; } = DicTools.GetValueInt32(map, KEY_UNREAD_COUNT);

    public bool Muted { get; set; } = DicTools.GetValueBool(map, KEY_MUTED);

    /// <summary>The other one in a chat of two, else 0.</summary>
    public int PeerUserId { get; } = DicTools.GetValueInt32(map, KEY_PEER_USER_ID);

    public string? PeerName { get; } = DicTools.GetValueString(map, KEY_PEER_NAME);

    /// <summary>Nobody can write here any more.</summary>
    public bool Closed { get; } = DicTools.GetValueBool(map, KEY_CLOSED);

    public bool IsDirect => PeerUserId > 0;

    public bool IsGroupChat => Kind == KIND_GROUP_CHAT;

    public bool IsCourseChat => Kind == KIND_COURSE_CHAT;

    public bool IsPrivateToAdmins => Kind == KIND_PRIVATE_TO_ADMINS;

    /// <summary>One of the user's chats; none when it is not among them, or they could not be read.</summary>
    public static async Task<Conversation?> FindAsync(int id, CancellationToken cancellation)
    {
        var found = await PagedFetch.FindAsync((limit, offset) => new WebServiceApiConversationsList(limit, offset), one => one.Id == id, cancellation);
        found?.Muted = AppManager.instance!.account.presses.GetValueOrDefault(MuteOf(id), found.Muted);
        return found;
    }

    /// <summary>Turns the notifications of a chat off or on.</summary>
    /// <inheritdoc cref="AppManager.SavePressAsync"/>
    public static Task<bool?> SaveMuteAsync(int id, bool muted) =>
        AppManager.instance!.SavePressAsync(MuteOf(id), muted, wanted => new WebServiceApiConversationMute(id, wanted).RunAsync());

    /// <summary>Its name in a header.</summary>
    public string DisplayLabel()
    {
        if (IsPrivateToAdmins)
            return L.Get("MenuConversation_Kind_PrivateAdmins");
        if (IsDirect && !string.IsNullOrEmpty(PeerName))
            return PeerName;
        var name = string.IsNullOrEmpty(Title) ? $"#{Id}" : Title;
        return IsCourseChat ? L.Get("MenuConversation_Kind_Course").Replace("{0}", name) : name;
    }

    /// <summary>Whether what this user writes here goes to the teachers alone.</summary>
    public bool ShouldShowPrivateReplyHint(UserManager? userManager) =>
        BroadcastMode && (IsCourseChat || IsGroupChat) && userManager is { IsTeacher: false, IsStaff: false };

    private static object MuteOf(int id) => (KEY_MUTED, id);
}
