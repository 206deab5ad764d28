namespace Tovin.Social;

/// <summary>Lists the user's chats.</summary>
public sealed class WebServiceApiConversationsList(int limit, int offset)
    : WebServiceApiBase<Paged<Conversation>>(RequestType.GET, $"/conversations?limit={limit}&offset={offset}", Answer.Page(map => new Conversation(map)));

/// <summary>Reads a page of a chat, the oldest message first.</summary>
public sealed class WebServiceApiMessagesList : WebServiceApiBase<Paged<Message>>
{
    private WebServiceApiMessagesList(FormattableString path)
        : base(RequestType.GET, path, Answer.Page(map => new Message(map)))
    {
    }

    public static WebServiceApiMessagesList After(int conversationId, int afterId, int limit) =>
        new($"/conversations/{conversationId}/messages?after_id={afterId}&limit={limit}");

    /// <summary>Before 0 means the newest ones.</summary>
    public static WebServiceApiMessagesList Before(int conversationId, int beforeId, int limit) =>
        new($"/conversations/{conversationId}/messages?before_id={beforeId}&limit={limit}");
}

/// <summary>Posts a message. Sent again with the same key, it is stored once.</summary>
public sealed class WebServiceApiMessagePost(int conversationId, string text, string clientKey) : WebServiceApiBase<Message>(
    RequestType.POST, $"/conversations/{conversationId}/messages", Answer.Object(map => new Message(map)),
    new() { ["content"] = text, ["client_key"] = clientKey });

/// <summary>Says up to which message the user has read.</summary>
public sealed class WebServiceApiConversationMarkRead(int conversationId, int messageId)
    : WebServiceApiBase(RequestType.POST, $"/conversations/{conversationId}/reads", new() { ["message_id"] = messageId })
{
    protected override bool isSave => false;
}

/// <summary>Turns the notifications of a chat off or on.</summary>
public sealed class WebServiceApiConversationMute(int conversationId, bool muted)
    : WebServiceApiBase(RequestType.PUT, $"/conversations/{conversationId}/mute", new() { ["muted"] = muted });

/// <summary>Asks for what opens the chat's websocket, once.</summary>
public sealed class WebServiceApiWsTicket() : WebServiceApiBase<string>(RequestType.POST, $"/ws/ticket", Answer.Object(map => map.NeedText("ticket")))
{
    protected override bool isSave => false;
}
