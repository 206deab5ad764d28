using Tovin.Notifications;

namespace Tovin.Social;

/// <summary>
/// The messages of one chat as far as they are loaded: an unbroken run that grows at both ends. Ids rise with time, so
/// whatever lies between the oldest and the newest one is known, and nothing comes twice.
/// </summary>
/// <param name="userId">Whose own messages need no read mark.</param>
public sealed class ChatHistory(int conversationId, int userId, Lifetime lifetime)
{
    public const int PageSize = 50;

    private bool _isAppending;
    private bool _appendPending;
    private int _oldestSeenId;
    private int _lastForeignId;
    private int _markedReadId;

    /// <summary>The newest page has come; it may be empty.</summary>
    public event Action<List<Message>>? onLoaded;

    /// <summary>The newest page has not come, or the user may no longer read here. Tells the server's status.</summary>
    public event Action<int>? onFailed;

    public event Action<List<Message>>? onNewer;

    public event Action<List<Message>>? onOlder;

    public bool isLoaded { get; private set; }

    public int lastSeenId { get; private set; }

    public bool hasMoreOlder { get; private set; }

    public bool isLoadingOlder { get; private set; }

    /// <summary>Fetches what is new, or the newest page while none is loaded. Asked again meanwhile, it fetches once more after that.</summary>
    public async Task AppendAsync()
    {
        _appendPending = true;
        if (_isAppending)
            return;
        _isAppending = true;
        try
        {
            while (_appendPending)
            {
                _appendPending = false;
                await (isLoaded ? FetchNewerAsync() : FetchNewestAsync());
            }
        }
        finally
        {
            _isAppending = false;
        }
    }

    /// <summary>Takes a message that came by itself. False when others may lie between it and the newest known one: then it must be fetched.</summary>
    public bool TryAppend(Message message, int previousId)
    {
        if (!isLoaded || previousId != lastSeenId || message.Id <= previousId)
            return false;
        onNewer?.Invoke(Take([message], _ => true));
        lifetime.Run(MarkReadAsync);
        return true;
    }

    /// <summary>False when the page has not come; it can be asked for again.</summary>
    public async Task<bool> LoadOlderAsync()
    {
        isLoadingOlder = true;
        var page = await WebServiceApiMessagesList.Before(conversationId, _oldestSeenId, PageSize).ReadAsync(lifetime.closing);
        isLoadingOlder = false;
        if (page == null)
            return false;
        var older = Take(page.items, message => message.Id < _oldestSeenId);
        hasMoreOlder = older.Count > 0 && page.items.Count >= PageSize;
        onOlder?.Invoke(older);
        return true;
    }

    private async Task FetchNewestAsync()
    {
        var call = WebServiceApiMessagesList.Before(conversationId, 0, PageSize);
        if (await call.ReadAsync(lifetime.closing) is not { } page)
        {
            onFailed?.Invoke(call.errorCode);
            return;
        }
        (isLoaded, hasMoreOlder) = (true, page.items.Count >= PageSize);
        var newest = Take(page.items, _ => true);
        onLoaded?.Invoke(newest);
        lifetime.Run(MarkReadAsync);
    }

    private async Task FetchNewerAsync()
    {
        var call = WebServiceApiMessagesList.After(conversationId, lastSeenId, PageSize);
        if (await call.ReadAsync(lifetime.closing) is not { } page)
        {
            if (call.errorCode is 403 or 404)
                onFailed?.Invoke(call.errorCode);
            return;
        }
        if (Take(page.items, message => message.Id > lastSeenId) is { Count: > 0 } newer)
        {
            _appendPending |= page.items.Count >= PageSize;
            onNewer?.Invoke(newer);
        }
        lifetime.Run(MarkReadAsync);
    }

    private List<Message> Take(IEnumerable<Message> come, Func<Message, bool> isUnknown)
    {
        List<Message> messages = [.. come.Where(isUnknown).DistinctBy(message => message.Id).OrderBy(message => message.Id)];
        if (messages.Count > 0)
        {
            lastSeenId = Math.Max(lastSeenId, messages[^1].Id);
            _oldestSeenId = _oldestSeenId == 0 ? messages[0].Id : Math.Min(_oldestSeenId, messages[0].Id);
            _lastForeignId = Math.Max(_lastForeignId, messages.FindLast(message => message.SenderId != userId)?.Id ?? 0);
        }
        return messages;
    }

    private async Task MarkReadAsync()
    {
        if (_lastForeignId <= _markedReadId)
            return;
        var messageId = _markedReadId = _lastForeignId;
        if (await new WebServiceApiConversationMarkRead(conversationId, messageId).RunAsync())
            NavBarUnreadBadge.RefreshAll();
        else if (_markedReadId == messageId)
            _markedReadId = 0; // goes again with the next fetch
    }
}
