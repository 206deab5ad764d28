using Tovin.Accounts;

namespace Tovin.Social;

/// <summary>
/// What the user has written in one chat and the server has not yet confirmed. Messages leave one after the other, also
/// when their screen has closed; what fails comes back into the text.
/// </summary>
public sealed class Draft(int conversationId, Account account, DraftFile file)
{
    private static readonly FailureSign Failure = new()
    {
        textId = "MenuConversation_SendError",
        refusals =
        [
            (403, "MenuConversation_SendError_Closed"), (404, "MenuConversation_SendError_Closed"), (409, "MenuConversation_SendError_NoTeacher"),
            (500, "MenuConversation_SendError_NotStored"), (503, "MenuConversation_SendError_NotStored"),
        ],
    };

    private readonly List<Outgoing> _waiting = [];

    /// <summary>The server may have stored them before the connection broke, so a second try must bear the same keys.</summary>
    private readonly List<Outgoing> _returned = [];

    private Task _sending = Task.CompletedTask;

    /// <summary>What stands in the input.</summary>
    public string text { get; private set; } = "";

    public Signal<Message> onSent { get; } = new();

    /// <summary>What could not be sent stands in <see cref="text"/> again, before what was typed since.</summary>
    public Signal onReturned { get; } = new();

    public bool isEmpty => text == "" && _waiting.Count == 0;

    /// <summary>What is on its way counts as not sent: the program may end before the answer.</summary>
    private string unsentText => string.Join('\n', _waiting.Select(message => message.text).Append(text).Where(part => part != ""));

    public void SetText(string typed)
    {
        text = typed;
        if (typed == "")
            _returned.Clear(); // the same words, written anew, are another message
        file.SetDirty();
    }

    /// <summary>Sends the text, which is empty from then on. Ends when nothing is on its way any more.</summary>
    public Task SendAsync()
    {
        var rest = text.Trim();
        foreach (var tried in _returned.Where(tried => rest == tried.text || rest.StartsWith(tried.text + "\n", StringComparison.Ordinal)))
        {
            _waiting.Add(tried);
            rest = rest[tried.text.Length..].Trim();
        }
        if (rest != "")
            _waiting.Add(new Outgoing(rest, Guid.NewGuid().ToString("N")));
        SetText("");
        file.SaveAtOnce();
        return _sending.IsCompleted ? _sending = SendWaitingAsync() : _sending;
    }

    public Dictionary<string, object?> GetDataAsDic() => new()
    {
        ["conversation_id"] = conversationId,
        ["text"] = unsentText,
        ["tried"] = _waiting.Concat(_returned).Select(tried => new Dictionary<string, object?> { ["text"] = tried.text, ["key"] = tried.key }).ToList(),
    };

    public void Restore(Dictionary<string, object?> data)
    {
        text = data.NeedText("text");
        _returned.AddRange(data.NeedList("tried", tried => new Outgoing(tried.NeedText("text"), tried.NeedText("key"))));
    }

    private async Task SendWaitingAsync()
    {
        while (_waiting is [var next, ..] && !account.hasEnded)
        {
            var call = new WebServiceApiMessagePost(conversationId, next.text, next.key);
            if (!await AppManager.instance!.SaveInBackgroundAsync(SendAsync(call), Failure with { title = L.Get("MenuConversation_Send") }, call))
                return;
        }
    }

    /// <summary>What arrives, or comes back, while the account ends is noted too.</summary>
    private async Task<bool> SendAsync(WebServiceApiMessagePost call)
    {
        if (await call.ReadAsync() is not { } message)
        {
            GiveBack();
            return false;
        }
        _waiting.RemoveAt(0);
        file.SaveAtOnce();
        onSent.Raise(message);
        return true;
    }

    private void GiveBack()
    {
        text = unsentText;
        _returned.AddRange(_waiting);
        _waiting.Clear();
        onReturned.Raise();
    }

    /// <summary>A message with the key by which the server tells a second try from a second message.</summary>
    private sealed record Outgoing(string text, string key);
}
