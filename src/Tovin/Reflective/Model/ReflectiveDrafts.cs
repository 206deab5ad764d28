using Tovin.Accounts;

namespace Tovin.Reflective;

/// <summary>Words for the companion. By their key the server tells a second try from a second message.</summary>
public sealed record Unsent(string text, string key)
{
    public Unsent(string text) : this(text, Guid.NewGuid().ToString("N"))
    {
    }
}

/// <summary>What the user has written and the server does not have, by talk. It outlasts its screen and the program's end.</summary>
public sealed class ReflectiveDrafts : IAccountData
{
    private const string KEY_MESSAGE = "message";

    private readonly DraftFile _file;
    private readonly Dictionary<int, Unsent> _typed = [];
    private readonly Dictionary<int, ReflectiveSynthesis> _syntheses = [];

    /// <summary>Kept as not sent: the program may end before the answer.</summary>
    private readonly List<(int sessionId, Unsent message)> _onTheirWay = [];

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

    public string GetTyped(int sessionId) => _typed.GetValueOrDefault(sessionId)?.text ?? "";

    public void SetTyped(int sessionId, string text)
    {
        if (text == GetTyped(sessionId))
            return;
        _typed[sessionId] = new Unsent(text);
        _file.SetDirty();
    }

    /// <summary>The typed words leave the input as a message. It ends with <see cref="MarkArrived"/> or <see cref="GiveBack"/>.</summary>
    public Unsent MarkSent(int sessionId)
    {
        _typed.Remove(sessionId, out var message);
        _onTheirWay.Add((sessionId, message!));
        _file.SaveAtOnce();
        return message!;
    }

    public void MarkArrived(int sessionId, Unsent message)
    {
        _onTheirWay.Remove((sessionId, message));
        _file.SaveAtOnce();
    }

    /// <summary>Puts a message that could not be sent before what was typed since. Unchanged, it goes again under its own key.</summary>
    public void GiveBack(int sessionId, Unsent message)
    {
        _onTheirWay.Remove((sessionId, message));
        _typed[sessionId] = GetTyped(sessionId) is { Length: > 0 } typed ? new Unsent($"{message.text}\n{typed}") : message;
        _file.SetDirty();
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
        foreach (var (sessionId, message) in _typed.Select(one => (one.Key, one.Value)).Where(one => one.Value.text != "").Concat(_onTheirWay))
            yield return new() { [ReflectiveSynthesis.KEY_SESSION_ID] = sessionId, [KEY_MESSAGE] = message.text, [ReflectiveSynthesis.KEY_REPEAT] = message.key };
        foreach (var (sessionId, synthesis) in _syntheses)
        {
            yield return new()
            {
                [ReflectiveSynthesis.KEY_SESSION_ID] = sessionId,
                [ReflectiveSynthesis.KEY_TITLE] = synthesis.title,
                [ReflectiveSynthesis.KEY_PERIOD_LABEL] = synthesis.periodLabel,
                [ReflectiveSynthesis.KEY_BODY] = synthesis.body,
                [ReflectiveSynthesis.KEY_STRUCTURED] = synthesis.BuildStructuredDict(),
                [ReflectiveSynthesis.KEY_REPEAT] = synthesis.repeatKey,
            };
        }
    }

    private void Restore(Dictionary<string, object?> record)
    {
        var sessionId = record.NeedId(ReflectiveSynthesis.KEY_SESSION_ID);
        if (record.ContainsKey(KEY_MESSAGE))
        {
            var message = new Unsent(record.NeedText(KEY_MESSAGE)); // earlier versions kept no key
            GiveBack(sessionId, message with { key = DicTools.GetValueString(record, ReflectiveSynthesis.KEY_REPEAT) ?? message.key });
        }
        else
            _syntheses[sessionId] = new ReflectiveSynthesis(record);
    }
}
