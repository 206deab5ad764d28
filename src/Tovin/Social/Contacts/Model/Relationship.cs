/*
 * Holds one link as the server's dictionary describes it, read once at construction; only
 * CategoryIds can be set later. "From" and "to" follow who asked, not who is signed in, so the
 * methods of RelationshipExtensions compare FromUserId with the current user to find the other
 * side. Type and Status stay plain text: an unknown value is kept and simply fails tests such as
 * IsPending.
 */
namespace Tovin.Social;

/// <summary>One link between two users: a friendship or a support link, asked for by one of them.</summary>
public sealed class Relationship(Dictionary<string, object?> data)
{
    /// <summary>
    /// These values are compared with the server's text and sent back to it when a link is created,
    /// so they must keep their spelling.
    /// </summary>
    public const string TYPE_FRIEND = "ami";
    public const string TYPE_REFERENT = "referent";
    public const string TYPE_TUTOR = "tuteur";
    public const string TYPE_CAREGIVER = "aidant";
    public const string TYPE_TEACHER = "enseignant";

    public const string STATUS_PENDING = "pending";
    public const string STATUS_ACCEPTED = "accepted";
    public const string STATUS_DECLINED = "declined";
    public const string STATUS_BLOCKED = "blocked";

    public int Id { get; } = data.NeedId();

    /// <summary>Who asked.</summary>
    public int FromUserId { get; } = DicTools.GetValueInt32(data, "from_user_id");

    public int ToUserId { get; } = DicTools.GetValueInt32(data, "to_user_id");

    public string? Type { get; } = DicTools.GetValueString(data, "type");

    public string? Status { get; } = DicTools.GetValueString(data, "status");

    /// <summary>"manual", or "admin_assign" for a link that an administrator has made.</summary>
    public string? Source { get; } = DicTools.GetValueString(data, "source");

    public DateTime CreatedAt { get; } = data.LocalTime("created_at");

    public DateTime UpdatedAt { get; } = data.LocalTime("updated_at");

    /// <summary>
    /// DateTime.MinValue stands for no time, and becomes null here so that callers can tell an
    /// unanswered request.
    /// </summary>
    public DateTime? RespondedAt { get; } = data.LocalTime("responded_at") is var time && time > DateTime.MinValue ? time : null;

    public string? FromUserDisplayName { get; } = DicTools.GetValueString(data, "from_user_display_name");

    public string? FromUserAvatarUrl { get; } = DicTools.GetValueString(data, "from_user_avatar_url");

    public string? ToUserDisplayName { get; } = DicTools.GetValueString(data, "to_user_display_name");

    public string? ToUserAvatarUrl { get; } = DicTools.GetValueString(data, "to_user_avatar_url");

    /// <summary>Where the signed-in user has filed this link.</summary>
    public IReadOnlyList<int> CategoryIds { get; set; } =
        [.. (DicTools.GetValueList(data, "category_ids") ?? []).OfType<object>().Select(id => ConvertTools.ToInt32(id))];

    /// <summary>
    /// A missing list becomes an empty one, but single entries can be null.
    /// </summary>
    public string?[] OtherUserGlobalRoles { get; } = DicTools.GetValueListAsStringArray(data, "other_user_global_roles") ?? [];

    public string? OtherUserCanTalk { get; } = DicTools.GetValueString(data, "other_user_can_talk");

    /// <summary>Names of emotions, joined by ";".</summary>
    public string? OtherUserEmotion { get; } = DicTools.GetValueString(data, "other_user_emotion");
}
