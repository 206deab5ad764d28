namespace Tovin.Reflective;

/// <summary>One talk with the companion about a period; its first and last day both belong to it.</summary>
public sealed class ReflectiveSession(Dictionary<string, object?>? dic = null)
{
    public const string KEY_ID = "id";
    public const string KEY_USER_ID = "user_id";
    public const string KEY_PERIOD_START = "period_start";
    public const string KEY_PERIOD_END = "period_end";
    public const string KEY_PERIOD_LABEL = "period_label";
    public const string KEY_STATUS = "status";
    public const string KEY_AI_PERSONA_SNAPSHOT = "ai_persona_snapshot";
    public const string KEY_INDICATOR_SNAPSHOT = "indicator_snapshot";
    public const string KEY_CREATED_AT = "created_at";
    public const string KEY_UPDATED_AT = "updated_at";
    public const string KEY_CLOSED_AT = "closed_at";

    public int id { get; set; } = dic.Whole(KEY_ID);

    public int userId { get; set; } = dic.Whole(KEY_USER_ID);

    public DateTime periodStart { get; set; } = dic.LocalTime(KEY_PERIOD_START);

    public DateTime periodEnd { get; set; } = dic.LocalTime(KEY_PERIOD_END);

    public string? periodLabel { get; set; } = DicTools.GetValueString(dic, KEY_PERIOD_LABEL);

    public ReflectiveStatus status { get; set; } = ReflectiveStatusExtensions.FromApiString(DicTools.GetValueString(dic, KEY_STATUS));

    public Dictionary<string, object?>? aiPersonaSnapshot { get; set; } = DicTools.GetValueDictionary(dic, KEY_AI_PERSONA_SNAPSHOT);

    public Dictionary<string, object?>? indicatorSnapshot { get; set; } = DicTools.GetValueDictionary(dic, KEY_INDICATOR_SNAPSHOT);

    public DateTime createdAt { get; set; } = dic.LocalTime(KEY_CREATED_AT);

    public DateTime updatedAt { get; set; } = dic.LocalTime(KEY_UPDATED_AT);

    public DateTime? closedAt { get; set; } = dic.LocalTime(KEY_CLOSED_AT) is var time && time != DateTime.MinValue ? time : null;

    public bool isOpen => status == ReflectiveStatus.Open;
}

/// <summary>A new talk with its first message.</summary>
public sealed class ReflectiveSessionCreated(Dictionary<string, object?>? dic = null)
{
    public const string KEY_SESSION = "session";
    public const string KEY_GREETING = "greeting";

    public ReflectiveSession? session { get; set; } = DicTools.GetValueDictionary(dic, KEY_SESSION) is { } record ? new(record) : null;

    public ReflectiveMessage? greeting { get; set; } = DicTools.GetValueDictionary(dic, KEY_GREETING) is { } record ? new(record) : null;
}

/// <summary>One page of talks.</summary>
public sealed class ReflectiveSessionList(Dictionary<string, object?>? dic = null)
{
    public const string KEY_ITEMS = "items";
    public const string KEY_TOTAL = "total";

    public List<ReflectiveSession> items { get; set; } = dic.Records(KEY_ITEMS, item => new ReflectiveSession(item));

    public int total { get; set; } = dic.Whole(KEY_TOTAL);
}
