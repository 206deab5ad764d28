using Tovin.Accounts;

namespace Tovin.Reflective;

/// <summary>What the user has written and the server does not have, by talk. It outlasts its screen, but is never put on the disk.</summary>
public sealed class ReflectiveDrafts : IAccountData
{
    public Dictionary<int, string> messages { get; } = [];

    public Dictionary<int, ReflectiveSynthesis> syntheses { get; } = [];

    /// <summary>A message of this talk stands in <see cref="messages"/> again.</summary>
    public Signal<int> onReturned { get; } = new();

    /// <summary>This talk has changed at the server after the screen that asked for it had closed.</summary>
    public Signal<int> onLateAnswer { get; } = new();

    public Task LoadAsync() => Task.CompletedTask;

    /// <summary>Puts a message that could not be sent before what was typed since.</summary>
    public void GiveBack(int sessionId, string text)
    {
        messages[sessionId] = messages.GetValueOrDefault(sessionId) is { Length: > 0 } typed ? $"{text}\n{typed}" : text;
        onReturned.Raise(sessionId);
    }
}
