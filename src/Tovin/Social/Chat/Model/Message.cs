namespace Tovin.Social;

/// <summary>One text in a chat.</summary>
public sealed class Message(Dictionary<string, object?> map)
{
    public const string KEY_ID = "id";
    public const string KEY_CONVERSATION_ID = "conversation_id";
    public const string KEY_SENDER_ID = "sender_id";
    public const string KEY_CONTENT = "content";
    public const string KEY_CREATED_AT = "created_at";
    public const string KEY_SENDER_DISPLAY_NAME = "sender_display_name";
    public const string KEY_SENDER_AVATAR_URL = "sender_avatar_url";
    public const string KEY_WAS_REDIRECTED = "was_redirected";

    /// <summary>The most characters that the server takes.</summary>
    public const int MaxLength = 8000;

    /// <summary>Grows with time.</summary>
    public int Id { get; } = map.NeedId(KEY_ID);

    public int ConversationId { get; } = DicTools.GetValueInt32(map, KEY_CONVERSATION_ID);

    public int SenderId { get; } = DicTools.GetValueInt32(map, KEY_SENDER_ID);

    public string? Content { get; } = DicTools.GetValueString(map, KEY_CONTENT);

    public DateTime CreatedAt { get; } = map.LocalTime(KEY_CREATED_AT);

    /// <summary>None once the account is deleted.</summary>
    public string? SenderDisplayName { get; } = DicTools.GetValueString(map, KEY_SENDER_DISPLAY_NAME);

    public string? SenderAvatarUrl { get; } = DicTools.GetValueString(map, KEY_SENDER_AVATAR_URL);

    /// <summary>It was written in a broadcast chat and went to the teachers alone.</summary>
    public bool WasRedirected { get; } = DicTools.GetValueBool(map, KEY_WAS_REDIRECTED);
}
