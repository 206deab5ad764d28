/*
 * Turns the key-value map of a server answer into a group whose values are read once, at
 * construction, and have no setters. The list, detail and create screens work from these values:
 * Type picks the label, and ConversationId decides whether a chat can be opened.
 */
namespace Tovin.Social;

/// <summary>People who share a chat: friends, a class, or those with an interest in common.</summary>
public sealed class Group(Dictionary<string, object?> map)
{
    /// <summary>
    /// These names must match the keys of the answer exactly.
    /// </summary>
    public const string KEY_ID = "id";
    public const string KEY_NAME = "name";
    public const string KEY_TYPE = "type";
    public const string KEY_ESTABLISHMENT_ID = "establishment_id";
    public const string KEY_CREATED_BY = "created_by";
    public const string KEY_METADATA = "metadata";
    public const string KEY_CREATED_AT = "created_at";
    public const string KEY_UPDATED_AT = "updated_at";
    public const string KEY_MEMBER_COUNT = "member_count";
    public const string KEY_RESPONSIBLE_TEACHER_ID = "responsible_teacher_id";
    public const string KEY_RESPONSIBLE_TEACHER_NAME = "responsible_teacher_name";
    public const string KEY_CONVERSATION_ID = "conversation_id";

    /// <summary>
    /// Besides being compared with Type, these values are sent to the server, as the filter of the
    /// list and as the type of a new group, so they cannot be changed here alone.
    /// </summary>
    public const string TYPE_FRIENDS = "friends";
    public const string TYPE_CLASS = "class";
    public const string TYPE_THEMATIC = "thematic";

    public int Id { get; } = map.NeedId(KEY_ID);

    public string? Name { get; } = DicTools.GetValueString(map, KEY_NAME);

    /// <summary>
    /// Null or an unknown type is possible; LocKeyForType then gives the same label as for friends.
    /// </summary>
    public string? Type { get; } = DicTools.GetValueString(map, KEY_TYPE);

    public int? EstablishmentId { get; } = map.NullableInt(KEY_ESTABLISHMENT_ID);

    public int CreatedBy { get; } = DicTools.GetValueInt32(map, KEY_CREATED_BY);

    public Dictionary<string, object?>? Metadata { get; } = DicTools.GetValueDictionary(map, KEY_METADATA);

    public DateTime CreatedAt { get; } = map.LocalTime(KEY_CREATED_AT);

    public DateTime UpdatedAt { get; } = map.LocalTime(KEY_UPDATED_AT);

    /// <summary>
    /// Comes from the answer and is not counted from loaded members, so it can differ from the
    /// length of a member list read at another time.
    /// </summary>
    public int MemberCount { get; } = DicTools.GetValueInt32(map, KEY_MEMBER_COUNT);

    public int? ResponsibleTeacherId { get; } = map.NullableInt(KEY_RESPONSIBLE_TEACHER_ID);

    public string? ResponsibleTeacherName { get; } = DicTools.GetValueString(map, KEY_RESPONSIBLE_TEACHER_NAME);

    /// <summary>None, or not above 0, while it has no chat.</summary>
    public int? ConversationId { get; } = map.NullableInt(KEY_CONVERSATION_ID);

    /// <summary>The id of the text that names its type.</summary>
    public string LocKeyForType() => Type switch
    {
        TYPE_CLASS => "MenuGroups_Filter_Promo",
        TYPE_THEMATIC => "MenuGroups_Filter_Thematiques",
        _ => "MenuGroups_Filter_Amis",
    };
}
