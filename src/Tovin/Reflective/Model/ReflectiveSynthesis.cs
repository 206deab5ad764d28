namespace Tovin.Reflective;

/// <summary>One version of what the user keeps of a talk.</summary>
public sealed class ReflectiveSynthesis(Dictionary<string, object?>? dic = null)
{
    public const string KEY_ID = "id";
    public const string KEY_USER_ID = "user_id";
    public const string KEY_SESSION_ID = "session_id";
    public const string KEY_TITLE = "title";
    public const string KEY_PERIOD_LABEL = "period_label";
    public const string KEY_BODY = "body";
    public const string KEY_PREVIEW = "preview";
    public const string KEY_TOPICS = "topics";
    public const string KEY_REQUESTS = "requests";
    public const string KEY_CONCLUSIONS = "conclusions";
    public const string KEY_VERSION = "version";
    public const string KEY_CREATED_AT = "created_at";
    public const string KEY_STRUCTURED = "structured";
    public const string KEY_REPEAT = "key";

    public int id { get; set; } = dic.Whole(KEY_ID);

    public int userId { get; set; } = dic.Whole(KEY_USER_ID);

    public int sessionId { get; set; } = dic.Whole(KEY_SESSION_ID);

    public string? title { get; set; } = DicTools.GetValueString(dic, KEY_TITLE);

    public string? periodLabel { get; set; } = DicTools.GetValueString(dic, KEY_PERIOD_LABEL);

    public string? body { get; set; } = DicTools.GetValueString(dic, KEY_BODY);

    public string? preview { get; set; } = DicTools.GetValueString(dic, KEY_PREVIEW);

    public List<string> topics { get; set; } = ParseStringList(DicTools.GetValueDictionary(dic, KEY_STRUCTURED), KEY_TOPICS);

    public List<string> requests { get; set; } = ParseStringList(DicTools.GetValueDictionary(dic, KEY_STRUCTURED), KEY_REQUESTS);

    public List<string> conclusions { get; set; } = ParseStringList(DicTools.GetValueDictionary(dic, KEY_STRUCTURED), KEY_CONCLUSIONS);

    public int version { get; set; } = dic.Whole(KEY_VERSION);

    public DateTime createdAt { get; set; } = dic.LocalTime(KEY_CREATED_AT);

    /// <summary>Under which it was sent without an answer. It holds for these very words.</summary>
    public string? repeatKey { get; set; } = DicTools.GetValueString(dic, KEY_REPEAT);

    public static List<string> ParseStringList(Dictionary<string, object?>? structured, string key) =>
        [.. (DicTools.GetValueListAsStringArray(structured, key) ?? []).OfType<string>()];

    public Dictionary<string, object?> BuildStructuredDict() => new() { [KEY_TOPICS] = topics, [KEY_REQUESTS] = requests, [KEY_CONCLUSIONS] = conclusions };
}

/// <summary>Syntheses, the newest first.</summary>
public sealed class ReflectiveSynthesisList(Dictionary<string, object?>? dic = null)
{
    public const string KEY_ITEMS = "items";
    public const string KEY_TOTAL = "total";

    public List<ReflectiveSynthesis> items { get; set; } = dic.Records(KEY_ITEMS, item => new ReflectiveSynthesis(item));

    public int total { get; set; } = dic.Whole(KEY_TOTAL);
}
