/*
 * Holds a message as read from the server's dictionary, with lists and pairs of such messages. The
 * plain fields are read once at construction, but everything about a proposed action is looked up
 * in metadata on each access. MarkResolvedLocally therefore only has to change metadata for
 * IsConfirmed, IsCancelled and IsResolved to follow. Missing fields do not fail here; the readers
 * in ReflectiveAnswers check for the required ones beforehand.
 */
namespace Tovin.Reflective;

/// <summary>One message of a talk, perhaps with an action that the companion proposes. Its id is 0 until the server has stored it.</summary>
public sealed class ReflectiveMessage(Dictionary<string, object?>? dic = null)
{
    public const string KEY_ID = "id";
    public const string KEY_SESSION_ID = "session_id";
    public const string KEY_ROLE = "role";
    public const string KEY_CONTENT = "content";
    public const string KEY_TOKEN_COUNT = "token_count";
    public const string KEY_LLM_MODEL = "llm_model";
    public const string KEY_LATENCY_MS = "latency_ms";
    public const string KEY_CREATED_AT = "created_at";
    public const string KEY_METADATA = "metadata";

    /// <summary>
    /// Nested in metadata: pending_action holds the action's name, its params and, once answered,
    /// confirmed_at or cancelled_at.
    /// </summary>
    public const string META_PENDING_ACTION = "pending_action";
    public const string META_ACTION = "action";
    public const string META_PARAMS = "params";
    public const string META_CONFIRMED_AT = "confirmed_at";
    public const string META_CANCELLED_AT = "cancelled_at";

    /// <summary>
    /// The bubble chooses both its summary and its icon by these names, so a new action needs a
    /// case in each; until then it shows as unknown with a question mark.
    /// </summary>
    public const string ACTION_CREATE_EVENT = "create_event";
    public const string ACTION_UPDATE_EVENT = "update_event";
    public const string ACTION_DELETE_EVENT = "delete_event";
    public const string ACTION_LOG_ENERGY = "log_energy";

    public int id { get; set; } = dic.Whole(KEY_ID);

    public int sessionId { get; set; } = dic.Whole(KEY_SESSION_ID);

    public ReflectiveRole role { get; set; } = ReflectiveRoleExtensions.FromApiString(DicTools.GetValueString(dic, KEY_ROLE));

    public string? content { get; set; } = DicTools.GetValueString(dic, KEY_CONTENT);

    public int tokenCount { get; set; } = dic.Whole(KEY_TOKEN_COUNT);

    public string? llmModel { get; set; } = DicTools.GetValueString(dic, KEY_LLM_MODEL);

    public int latencyMs { get; set; } = dic.Whole(KEY_LATENCY_MS);

    public DateTime createdAt { get; set; } = dic.LocalTime(KEY_CREATED_AT);

    public Dictionary<string, object?>? metadata { get; set; } = DicTools.GetValueDictionary(dic, KEY_METADATA);

    /// <summary>
    /// Stays true after the user has answered, so that the bubble can show the outcome; IsResolved
    /// tells the two states apart.
    /// </summary>
    public bool HasPendingAction => GetPendingAction() != null;

    public string? PendingActionName => GetPendingActionField(META_ACTION);

    /// <summary>
    /// Null when the action has no parameters, which the bubble's summary treats as an unknown
    /// action.
    /// </summary>
    public Dictionary<string, object?>? PendingActionParams => GetPendingActionDict(META_PARAMS);

    /// <summary>
    /// The presence of a time is what counts: a missing or empty one means not confirmed, and its
    /// format is not checked.
    /// </summary>
    public bool IsConfirmed => !string.IsNullOrEmpty(GetPendingActionField(META_CONFIRMED_AT));

    public bool IsCancelled => !string.IsNullOrEmpty(GetPendingActionField(META_CANCELLED_AT));

    public bool IsResolved => IsConfirmed || IsCancelled;

    public string? proposedTitle => DicTools.GetValueString(PendingActionParams, "title");

    /// <summary>When the proposed event begins, in local time; none for an action without a time.</summary>
    public DateTime? proposedStart => PendingActionParams.LocalTime("start_iso") is var start && start != DateTime.MinValue ? start.InLocalZone() : null;

    /// <summary>The event that the action is about, 0 for none.</summary>
    public long eventId => DicTools.GetValueLong(PendingActionParams, "event_id");

    /// <summary>
    /// Null when there is no metadata or no action in it; the lookups below pass that null on, so
    /// callers need no check of their own.
    /// </summary>
    public Dictionary<string, object?>? GetPendingAction() => DicTools.GetValueDictionary(metadata, META_PENDING_ACTION);

    public string? GetPendingActionField(string key) => DicTools.GetValueString(GetPendingAction(), key);

    public Dictionary<string, object?>? GetPendingActionDict(string key) => DicTools.GetValueDictionary(GetPendingAction(), key);

    /// <summary>Notes the user's answer as the server has just done.</summary>
    public void MarkResolvedLocally(bool confirmed)
    {
        // With no action present a new one is started, after which HasPendingAction is true.
        var action = GetPendingAction() ?? [];
        // Only the time for the given answer is written. After a call with false, cancelled_at is
        // set, IsCancelled and IsResolved are true, and a message not confirmed before stays so.
        action[confirmed ? META_CONFIRMED_AT : META_CANCELLED_AT] = Clock.UtcNow.ToString("O");
        (metadata ??= [])[META_PENDING_ACTION] = action;
    }
}

/// <summary>The messages of a talk, the oldest first.</summary>
public sealed class ReflectiveMessageList(Dictionary<string, object?>? dic = null)
{
    public const string KEY_ITEMS = "items";
    public const string KEY_HAS_MORE = "has_more";

    /// <summary>
    /// Each record becomes a message of its own, in the order received.
    /// </summary>
    public List<ReflectiveMessage> items { get; set; } = dic.Records(KEY_ITEMS, item => new ReflectiveMessage(item));

    public bool hasMore { get; set; } = DicTools.GetValueBool(dic, KEY_HAS_MORE);
}

/// <summary>A message as the server has stored it, and its answer.</summary>
public sealed class ReflectiveMessagePair(Dictionary<string, object?>? dic = null)
{
    public const string KEY_USER_MESSAGE = "user_message";
    public const string KEY_ASSISTANT_MESSAGE = "assistant_message";

    /// <summary>
    /// Null instead of an empty message when the record is absent, so callers can tell a missing
    /// message from a blank one.
    /// </summary>
    public ReflectiveMessage? userMessage { get; set; } = DicTools.GetValueDictionary(dic, KEY_USER_MESSAGE) is { } record ? new(record) : null;

    /// <summary>
    /// May be null in an accepted answer, since the reader of the post requires only the user's
    /// message.
    /// </summary>
    public ReflectiveMessage? assistantMessage { get; set; } = DicTools.GetValueDictionary(dic, KEY_ASSISTANT_MESSAGE) is { } record ? new(record) : null;
}
