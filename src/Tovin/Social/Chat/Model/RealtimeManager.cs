/*
 * Keeps a set of subscribed conversations and one ServerSocket that serves them all, and turns its
 * frames into signals. Subscribe fills the set and connects; each time the socket opens, the whole
 * set is sent again, so a drop loses no subscription. When the set runs empty, the socket stays
 * for the Linger time and is then ended, unless Subscribe comes first. Minimising the window ends
 * it at once but leaves the set, from which Connect starts anew when the window returns. Who is
 * online is forgotten with each drop.
 */
using Tovin.Accounts;

namespace Tovin.Social;

/// <summary>
/// Hears of new messages, typing and presence in the chats that are open. The websocket is up only while one is, and a
/// little longer, and never while the window is minimised.
/// </summary>
public sealed class RealtimeManager : IAccountData
{
    private static readonly TimeSpan Linger = TimeSpan.FromSeconds(30);
    private static readonly TimeSpan TypingPause = TimeSpan.FromSeconds(2.5);

    private readonly Account _account;
    private readonly Shell _shell;
    private readonly Latest _lingering;
    private readonly HashSet<int> _subscriptions = [];
    private readonly HashSet<int> _online = [];
    private readonly Dictionary<int, long> _typingSentAt = [];
    private Lifetime? _connection;
    private ServerSocket? _socket;

    public RealtimeManager(Account account, Shell shell)
    {
        (_account, _shell, _lingering) = (account, shell, new Latest(account.lifetime));
        shell.onMinimizedChanged.Listen(account.lifetime, FollowWindow);
        shell.onWindowActivated.Listen(account.lifetime, Connect);
    }

    /// <summary>From now on nothing of this chat is missed. What was written before, or while the connection was down, must be fetched.</summary>
    public Signal<int> onSubscribed { get; } = new();

    /// <summary>The message itself and the id of the one before it, only where the server has sent them along.</summary>
    public Signal<(int conversationId, int messageId, Message? message, int previousId)> onMessageNew { get; } = new();

    public Signal<(int conversationId, int userId, bool isTyping)> onTyping { get; } = new();

    public Signal<(int userId, bool online)> onPresence { get; } = new();

    public Task LoadAsync() => Task.CompletedTask;

    public bool IsUserOnline(int userId) => _online.Contains(userId);

    public void Subscribe(int conversationId)
    {
        // A second call for the same conversation ends here, as Add returns false: calls are not
        // counted, so one Unsubscribe is enough to end it.
        if (conversationId <= 0 || !_subscriptions.Add(conversationId))
            return;
        _lingering.Stop();
        // Without a socket this does nothing; Connect then makes one, whose onOpened handler
        // subscribes the conversation.
        Send("subscribe", conversationId);
        Connect();
    }

    public void Unsubscribe(int conversationId)
    {
        if (!_subscriptions.Remove(conversationId))
            return;
        _typingSentAt.Remove(conversationId);
        Send("unsubscribe", conversationId);
        if (_subscriptions.Count > 0)
            return;
        ForgetPresence(); // the server no longer tells who leaves
        _lingering.After(Linger, Disconnect);
    }

    public void SendTypingStart(int conversationId)
    {
        // Limits how often a typing user is announced: with a start sent at 0 s, calls at 1 s and
        // 2 s send nothing, and one at 2.5 s sends again. SendTypingStop removes the time, so that
        // the next start goes out without a pause.
        if (_socket is not { isOpen: true } || !_subscriptions.Contains(conversationId)
            || (_typingSentAt.TryGetValue(conversationId, out var sentAt) && Clock.provider.GetElapsedTime(sentAt) < TypingPause))
        {
            return;
        }
        _typingSentAt[conversationId] = Clock.provider.GetTimestamp();
        Send("typing_start", conversationId);
    }

    public void SendTypingStop(int conversationId)
    {
        _typingSentAt.Remove(conversationId);
        if (_subscriptions.Contains(conversationId))
            Send("typing_stop", conversationId);
    }

    /// <summary>Connects when a chat is open, without waiting for the end of the pause after a drop.</summary>
    public void Connect()
    {
        _socket?.TryNow();
        // A socket that exists is kept, also between a drop and its next try, so a second one is
        // not opened beside it.
        if (_socket != null || _subscriptions.Count == 0 || _account.userId == 0 || _shell.isMinimized)
            return;
        _connection = _account.lifetime.CreateChild();
        _socket = new ServerSocket(_connection, AskEntryAsync);
        _socket.onOpened += () => _subscriptions.ToList().ForEach(id => Send("subscribe", id));
        _socket.onFrame += OnFrame;
        _socket.onDropped += _ => OnDropped();
        _socket.Start();
    }

    private static async Task<ServerSocket.Entry?> AskEntryAsync(CancellationToken cancellation) =>
        await new WebServiceApiWsTicket().ReadAsync(cancellation) is { } ticket ? new($"/api/ws?ticket={Uri.EscapeDataString(ticket)}") : null;

    private void Disconnect()
    {
        // Both fields must become null, or Connect would take the ended socket for a live one and
        // not make another.
        _connection?.End();
        (_connection, _socket) = (null, null);
        ForgetPresence();
    }

    private void OnDropped()
    {
        // During the Linger time no chat needs the socket back, so a drop ends it early.
        if (_subscriptions.Count == 0)
            Disconnect();
        else
            ForgetPresence();
    }

    private void FollowWindow()
    {
        if (_shell.isMinimized)
            Disconnect();
        else
            Connect();
    }

    private void Send(string type, int conversationId) => _socket?.Send(new() { ["type"] = type, ["conversation_id"] = conversationId });

    private void OnFrame(Dictionary<string, object?> frame)
    {
        var (conversationId, userId, state) = (Id("conversation_id"), Id("user_id"), frame.GetValueOrDefault("state") as string);
        switch (frame.GetValueOrDefault("type"))
        {
            // An answer that comes after Unsubscribe is passed over, or it would mark users as
            // online for a chat that is no longer followed.
            case "subscribed" when _subscriptions.Contains(conversationId):
                DicTools.GetValueList(frame, "online_user_ids")?.ForEach(id => SetOnline(ToId(id), true));
                onSubscribed.Raise(conversationId);
                break;
            case "message_new":
                onMessageNew.Raise((conversationId, Id("message_id"), MessageIn(frame), Id("previous_id")));
                break;
            case "typing":
                onTyping.Raise((conversationId, userId, state == "start"));
                break;
            case "presence_changed":
                SetOnline(userId, state == "online");
                break;
        }

        int Id(string key) => ToId(frame.GetValueOrDefault(key));
    }

    private static Message? MessageIn(Dictionary<string, object?> frame) =>
        frame.GetValueOrDefault("message") is Dictionary<string, object?> map && ToId(map.GetValueOrDefault(Message.KEY_ID)) > 0 ? new(map) : null;

    /// <summary>
    /// Gives 0 for what is missing, not a long, below 1 or too large, such as 3000000000, so
    /// callers need only test for &gt; 0.
    /// </summary>
    private static int ToId(object? value) => value is long number and > 0 and <= int.MaxValue ? (int)number : 0;

    private void SetOnline(int userId, bool online)
    {
        if (userId > 0 && (online ? _online.Add(userId) : _online.Remove(userId)))
            onPresence.Raise((userId, online));
    }

    /// <summary>
    /// Goes through a copy, because SetOnline removes from _online; listeners hear of each user who
    /// is forgotten.
    /// </summary>
    private void ForgetPresence() => _online.ToList().ForEach(userId => SetOnline(userId, false));
}
