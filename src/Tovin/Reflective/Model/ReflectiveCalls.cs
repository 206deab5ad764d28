/*
 * Defines the requests of the reflective feature, each joining an HTTP method, a path, an optional
 * body and a reader for the answer. The readers come mostly from With, which throws a
 * FormatException when a required key is missing or null and only then builds the record. This
 * check matters because the records fill gaps with defaults and would hide a malformed answer.
 * Requests that may be sent twice take over a repeat key from the message or draft they carry.
 */
using System.Globalization;
using static Tovin.Reflective.ReflectiveAnswers;

namespace Tovin.Reflective;

/// <summary>The records take defaults for what is missing; an answer may not, or a stranger's would pass for the user's own data.</summary>
internal static class ReflectiveAnswers
{
    /// <summary>
    /// The required keys are those that default preferences write out, so a key added to ToApiDict
    /// becomes required here by itself.
    /// </summary>
    public static readonly Func<object?, ReflectivePrefs> Prefs = With(dic => new ReflectivePrefs(dic), [.. new ReflectivePrefs().ToApiDict().Keys]);

    /// <summary>
    /// Only the body is required; a synthesis without a title is accepted.
    /// </summary>
    public static readonly Func<object?, ReflectiveSynthesis> Synthesis = With(dic => new ReflectiveSynthesis(dic), ReflectiveSynthesis.KEY_BODY);

    /// <summary>
    /// An empty list passes, as it is a value; an answer without the key fails instead of looking
    /// like an empty list.
    /// </summary>
    public static readonly Func<object?, ReflectiveSynthesisList> Syntheses = With(dic => new ReflectiveSynthesisList(dic), ReflectiveSynthesisList.KEY_ITEMS);

    /// <summary>An object in which all these keys have a value.</summary>
    public static Func<object?, T> With<T>(Func<Dictionary<string, object?>, T> read, params string[] keys) => Answer.Object(dic =>
        keys.FirstOrDefault(key => dic.GetValueOrDefault(key) == null) is { } missing ? throw new FormatException($"\"{missing}\" is missing") : read(dic));
}

public sealed class WebServiceApiReflectivePrefsGet() : WebServiceApiBase<ReflectivePrefs>(RequestType.GET, $"/reflective/prefs", Prefs);

/// <summary>
/// Sends only the changed entries but expects the full preferences back, checked like those of the
/// GET.
/// </summary>
public sealed class WebServiceApiReflectivePrefsPatch(Dictionary<string, object?> changes)
    : WebServiceApiBase<ReflectivePrefs>(RequestType.PATCH, $"/reflective/prefs", Prefs, changes);

public sealed class WebServiceApiReflectiveSessionCreate((DateTime start, DateTime end) days) : WebServiceApiBase<ReflectiveSessionCreated>(
    RequestType.POST,
    $"/reflective/sessions",
    Answer.Object(Read),
    new() { [ReflectiveSession.KEY_PERIOD_START] = ToText(days.start), [ReflectiveSession.KEY_PERIOD_END] = ToText(days.end) })
{
    protected override TimeSpan timeOut => TimeSpan.FromSeconds(90);

    // The invariant culture keeps the Gregorian calendar and plain digits: under Thai settings the
    // year 2024 would otherwise be written 2567. The time of day is dropped.
    private static string ToText(DateTime day) => day.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);

    private static ReflectiveSessionCreated Read(Dictionary<string, object?> dic)
    {
        // Checked before the record is built, because its defaults would hide a missing session or
        // id.
        dic.NeedObject(ReflectiveSessionCreated.KEY_SESSION).NeedId();
        return new(dic);
    }
}

public sealed class WebServiceApiReflectiveSessionList : WebServiceApiBase<ReflectiveSessionList>
{
    /// <summary>
    /// Limit and offset are written into the path, while the status goes through AddQuery, which
    /// receives null when none is given.
    /// </summary>
    public WebServiceApiReflectiveSessionList(int limit, int offset, ReflectiveStatus? status = null) : base(
        RequestType.GET, $"/reflective/sessions?limit={limit}&offset={offset}", With(dic => new ReflectiveSessionList(dic), ReflectiveSessionList.KEY_ITEMS)) =>
        AddQuery("status", status?.ToApiString());
}

/// <summary>
/// Yields no record, so the chat sets the session's status itself after success.
/// </summary>
public sealed class WebServiceApiReflectiveSessionClose(int sessionId) : WebServiceApiBase(RequestType.POST, $"/reflective/sessions/{sessionId}/close");

/// <summary>
/// An afterId of 0 starts at the first message, which is how the chat loads a talk.
/// </summary>
public sealed class WebServiceApiReflectiveMessageList(int sessionId, int afterId, int limit) : WebServiceApiBase<ReflectiveMessageList>(
    RequestType.GET,
    $"/reflective/sessions/{sessionId}/messages?after_id={afterId}&limit={limit}",
    With(dic => new ReflectiveMessageList(dic), ReflectiveMessageList.KEY_ITEMS));

public sealed class WebServiceApiReflectiveMessagePost : WebServiceApiBase<ReflectiveMessagePair>
{
    /// <summary>
    /// The key belongs to the message, not to this call, so a message sent again carries the same
    /// one. Only the stored user message is required in the answer; the companion's reply may be
    /// absent.
    /// </summary>
    public WebServiceApiReflectiveMessagePost(int sessionId, Unsent message) : base(
        RequestType.POST,
        $"/reflective/sessions/{sessionId}/messages",
        With(dic => new ReflectiveMessagePair(dic), ReflectiveMessagePair.KEY_USER_MESSAGE),
        new() { [ReflectiveMessage.KEY_CONTENT] = message.text, ["timezone"] = Clock.provider.LocalTimeZone.Id }) => repeatKey = message.key;

    /// <summary>
    /// The companion's reply comes in the same response as the stored message, so the wait includes
    /// the time to write it.
    /// </summary>
    protected override TimeSpan timeOut => TimeSpan.FromSeconds(180);
}

/// <summary>Carries the action out; answered with a new message that says so.</summary>
public sealed class WebServiceApiReflectiveMessageConfirmAction(int sessionId, int messageId) : WebServiceApiBase<ReflectiveMessage>(
    RequestType.POST,
    $"/reflective/sessions/{sessionId}/messages/{messageId}/confirm-action",
    With(dic => new ReflectiveMessage(dic), ReflectiveMessage.KEY_ID));

/// <summary>Answered with an empty message.</summary>
public sealed class WebServiceApiReflectiveMessageCancelAction(int sessionId, int messageId) : WebServiceApiBase<ReflectiveMessage>(
    RequestType.POST, $"/reflective/sessions/{sessionId}/messages/{messageId}/cancel-action", With(dic => new ReflectiveMessage(dic)));

public sealed class WebServiceApiReflectiveSynthesisListForSession(int sessionId)
    : WebServiceApiBase<ReflectiveSynthesisList>(RequestType.GET, $"/reflective/sessions/{sessionId}/syntheses", Syntheses);

public sealed class WebServiceApiReflectiveSynthesisListAll(int limit, int offset)
    : WebServiceApiBase<ReflectiveSynthesisList>(RequestType.GET, $"/reflective/syntheses?limit={limit}&offset={offset}", Syntheses);

public sealed class WebServiceApiReflectiveSynthesisGet(int id)
    : WebServiceApiBase<ReflectiveSynthesis>(RequestType.GET, $"/reflective/syntheses/{id}", Synthesis);

/// <summary>A draft, which the server does not keep.</summary>
public sealed class WebServiceApiReflectiveSynthesisGenerate(int sessionId)
    : WebServiceApiBase<ReflectiveSynthesis>(RequestType.POST, $"/reflective/sessions/{sessionId}/syntheses/generate", Synthesis, [])
{
    /// <summary>
    /// Overridden because this POST only produces a draft and stores nothing.
    /// </summary>
    protected override bool isSave => false;

    protected override TimeSpan timeOut => TimeSpan.FromSeconds(120);
}

/// <summary>Stores the next version.</summary>
public sealed class WebServiceApiReflectiveSynthesisCreate : WebServiceApiBase
{
    /// <summary>
    /// The first call for a draft leaves its key in the draft; later calls take it from there. If
    /// the first has key A and a retry starts with key B, the retry is sent with A, so both count
    /// as one save. ReflectiveDrafts writes the key to its file along with the draft.
    /// </summary>
    public WebServiceApiReflectiveSynthesisCreate(int sessionId, ReflectiveSynthesis draft)
        : base(RequestType.POST, $"/reflective/sessions/{sessionId}/syntheses", BodyOf(draft)) =>
        repeatKey = draft.repeatKey ??= repeatKey;

    /// <summary>
    /// Static because it runs as an argument of the base constructor, before the instance may be
    /// used.
    /// </summary>
    private static Dictionary<string, object?> BodyOf(ReflectiveSynthesis draft)
    {
        var body = new Dictionary<string, object?>
        {
            [ReflectiveSynthesis.KEY_TITLE] = draft.title ?? "",
            [ReflectiveSynthesis.KEY_BODY] = draft.body ?? "",
            [ReflectiveSynthesis.KEY_STRUCTURED] = draft.BuildStructuredDict(),
        };
        // An empty label is left out of the body, unlike title and body text, which are sent as
        // empty strings.
        if (!string.IsNullOrEmpty(draft.periodLabel))
            body[ReflectiveSynthesis.KEY_PERIOD_LABEL] = draft.periodLabel;
        return body;
    }
}
