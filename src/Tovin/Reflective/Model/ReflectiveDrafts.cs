using Tovin.Accounts;

namespace Tovin.Reflective;

/// <summary>What the user has written and the server does not have, by talk. It outlasts its screen and the program's end.</summary>
public sealed class ReflectiveDrafts : IAccountData
{
    private const string KEY_MESSAGE = "message";

    private readonly DraftFile _file;
    private readonly Dictionary<int, string> _typed = [];
    private readonly Dictionary<int, ReflectiveSynthesis> _syntheses = [];

    /// <summary>Kept as not sent: the program may end before the answer.</summary>
    private readonly List<(int sessionId, string text)> _onTheirWay = [];

    public ReflectiveDrafts(Account account, AuthManager auth)
    {
        _file = new DraftFile(account, auth, ".companion.json", ReflectiveSynthesis.KEY_SESSION_ID, Collect);
        _file.Read(Restore);
    }

    /// <summary>A message of this talk is among its typed words again.</summary>
    public Signal<int> onReturned { get; } = new();

    /// <summary>This talk has changed at the server after the screen that asked for it had closed.</summary>
    public Signal<int> onLateAnswer { get; } = new();

    public bool holdsDrafts => !_file.isEmpty;

    public Task LoadAsync() => Task.CompletedTask;

    public void Forget() => _file.Forget();

    public string GetTyped(int sessionId) => _typed.GetValueOrDefault(sessionId, "");

    public void SetTyped(int sessionId, string text)
    {
        _typed[sessionId] = text;
        _file.SetDirty();
    }

    /// <summary>The message leaves the input. It ends with <see cref="MarkArrived"/> or <see cref="GiveBack"/>.</summary>
    public void MarkSent(int sessionId, string text)
    {
        _onTheirWay.Add((sessionId, text));
        SetTyped(sessionId, "");
        _file.SaveAtOnce();
    }

    public void MarkArrived(int sessionId, string text)
    {
        _onTheirWay.Remove((sessionId, text));
        _file.SaveAtOnce();
    }

    /// <summary>Puts a message that could not be sent before what was typed since.</summary>
    public void GiveBack(int sessionId, string text)
    {
        _onTheirWay.Remove((sessionId, text));
        SetTyped(sessionId, GetTyped(sessionId) is { Length: > 0 } typed ? $"{text}\n{typed}" : text);
        onReturned.Raise(sessionId);
    }

    public ReflectiveSynthesis? GetSynthesis(int sessionId) => _syntheses.GetValueOrDefault(sessionId);

    /// <param name="synthesis">None when nothing is left unsaved.</param>
    public void SetSynthesis(int sessionId, ReflectiveSynthesis? synthesis)
    {
        if (synthesis != null)
            _syntheses[sessionId] = synthesis;
        else if (!_syntheses.Remove(sessionId))
            return;
        _file.SetDirty();
    }

    private IEnumerable<Dictionary<string, object?>> Collect()
    {
        foreach (var (sessionId, text) in _typed.Select(one => (one.Key, one.Value)).Where(one => one.Value != "").Concat(_onTheirWay))
            yield return new() { [ReflectiveSynthesis.KEY_SESSION_ID] = sessionId, [KEY_MESSAGE] = text };
        foreach (var (sessionId, synthesis) in _syntheses)
        {
            yield return new()
            {
                [ReflectiveSynthesis.KEY_SESSION_ID] = sessionId,
                [ReflectiveSynthesis.KEY_TITLE] = synthesis.title,
                [ReflectiveSynthesis.KEY_PERIOD_LABEL] = synthesis.periodLabel,
                [ReflectiveSynthesis.KEY_BODY] = synthesis.body,
                [ReflectiveSynthesis.KEY_STRUCTURED] = synthesis.BuildStructuredDict(),
            };
        }
    }

    private void Restore(Dictionary<string, object?> record)
    {
        var sessionId = record.NeedId(ReflectiveSynthesis.KEY_SESSION_ID);
        if (record.ContainsKey(KEY_MESSAGE))
            GiveBack(sessionId, record.NeedText(KEY_MESSAGE));
        else
            _syntheses[sessionId] = new ReflectiveSynthesis(record);
    }
}
