/*
 * Holds one member entry of a group's member list and derives from its role what the screens ask:
 * whether to show a badge and which actions to offer.
 */
namespace Tovin.Social;

/// <summary>Somebody's place in a group.</summary>
public sealed class GroupMember(Dictionary<string, object?> map)
{
    public const string KEY_GROUP_ID = "group_id";
    public const string KEY_USER_ID = "user_id";
    public const string KEY_ROLE = "role";
    public const string KEY_JOINED_AT = "joined_at";
    public const string KEY_DISPLAY_NAME = "display_name";
    public const string KEY_AVATAR_URL = "avatar_url";

    /// <summary>
    /// ROLE_MEMBER is also the default role sent when somebody is added.
    /// </summary>
    public const string ROLE_OWNER = "owner";
    public const string ROLE_MODERATOR = "moderator";
    public const string ROLE_MEMBER = "member";

    public int GroupId { get; } = DicTools.GetValueInt32(map, KEY_GROUP_ID);

    public int UserId { get; } = map.NeedId(KEY_USER_ID);

    public string? Role { get; } = DicTools.GetValueString(map, KEY_ROLE);

    public DateTime JoinedAt { get; } = map.LocalTime(KEY_JOINED_AT);

    public string? DisplayName { get; } = DicTools.GetValueString(map, KEY_DISPLAY_NAME);

    public string? AvatarUrl { get; } = DicTools.GetValueString(map, KEY_AVATAR_URL);

    /// <summary>
    /// The comparison is exact and respects case, so null or an unknown role is neither owner nor
    /// moderator and gives no rights.
    /// </summary>
    public bool IsOwner => Role == ROLE_OWNER;

    public bool IsModerator => Role == ROLE_MODERATOR;

    public bool CanModerate => IsOwner || IsModerator;
}
