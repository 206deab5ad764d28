namespace Tovin.Social;

/// <summary>The messages of a chat between people.</summary>
public class ChatBubbles : MessageList<Message>;
