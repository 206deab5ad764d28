using System.Text.Json;

namespace Tovin.Backend;

/// <summary>
/// Who is connected and which chats they look at. A subscription is a wish, not a right: each frame comes with the
/// people who may get it now, fresh from the database.
/// </summary>
sealed class ChatHub
{
    private readonly Lock _lock = new();
    private readonly Dictionary<int, Dictionary<LiveSocket, HashSet<int>>> _chatsBySocketByAccount = [];

    /// <summary>True when this brings its user online.</summary>
    public bool Enter(LiveSocket socket)
    {
        lock (_lock)
        {
            var isFirst = _chatsBySocketByAccount.TryAdd(socket.AccountId, []);
            _chatsBySocketByAccount[socket.AccountId][socket] = [];
            return isFirst;
        }
    }

    /// <summary>True when it was its user's last one.</summary>
    public bool Leave(LiveSocket socket)
    {
        lock (_lock)
        {
            var sockets = _chatsBySocketByAccount[socket.AccountId];
            sockets.Remove(socket);
            return sockets.Count == 0 && _chatsBySocketByAccount.Remove(socket.AccountId);
        }
    }

    public void Subscribe(LiveSocket socket, int chatId, List<int> members)
    {
        lock (_lock)
        {
            _chatsBySocketByAccount[socket.AccountId][socket].Add(chatId);
            socket.Send(Frame(new { Type = "subscribed", ConversationId = chatId, OnlineUserIds = members.Where(_chatsBySocketByAccount.ContainsKey) }));
        }
    }

    public void Unsubscribe(LiveSocket socket, int chatId)
    {
        lock (_lock)
            _chatsBySocketByAccount[socket.AccountId][socket].Remove(chatId);
    }

    public void TellMessage(int chatId, int messageId, IEnumerable<int> accounts) =>
        Tell(chatId, accounts, Frame(new { Type = "message_new", ConversationId = chatId, MessageId = messageId }));

    /// <summary>With the message itself: whoever has the one before it can show it without asking.</summary>
    public void TellMessage(MessageRoutes.MessageAnswer message, int previousId, IEnumerable<int> accounts) => Tell(
        message.ConversationId,
        accounts,
        Frame(new { Type = "message_new", message.ConversationId, MessageId = message.Id, PreviousId = previousId, Message = message }));

    public void TellTyping(int chatId, int typistId, bool isTyping, IEnumerable<int> accounts) =>
        Tell(chatId, accounts, Frame(new { Type = "typing", ConversationId = chatId, UserId = typistId, State = isTyping ? "start" : "stop" }));

    /// <summary>Tells the state of this moment, so that the last frame is right however quickly somebody comes and goes.</summary>
    public void TellPresence(int accountId, ILookup<int, int> sharedChatsByAccount)
    {
        lock (_lock)
        {
            var state = _chatsBySocketByAccount.ContainsKey(accountId) ? "online" : "offline";
            var frame = Frame(new { Type = "presence_changed", UserId = accountId, State = state });
            foreach (var shared in sharedChatsByAccount)
                Send(shared.Key, shared, frame);
        }
    }

    private void Tell(int chatId, IEnumerable<int> accounts, byte[] frame)
    {
        int[] chat = [chatId];
        lock (_lock)
        {
            foreach (var accountId in accounts)
                Send(accountId, chat, frame);
        }
    }

    private void Send(int accountId, IEnumerable<int> anyOfChats, byte[] frame)
    {
        if (!_chatsBySocketByAccount.TryGetValue(accountId, out var sockets))
            return;
        foreach (var (socket, chats) in sockets)
        {
            if (chats.Overlaps(anyOfChats))
                socket.Send(frame);
        }
    }

    private static byte[] Frame<T>(T content) => JsonSerializer.SerializeToUtf8Bytes(content, Json.Options);
}
