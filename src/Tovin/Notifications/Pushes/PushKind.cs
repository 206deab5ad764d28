using FluentIcons.Common;

namespace Tovin.Notifications;

/// <summary>How one kind of push is told. The feature that it is about registers it.</summary>
public sealed record PushKind
{
    /// <summary>The switch that silences it; none for what is always shown.</summary>
    public NotificationsManager.Type? type { get; init; }

    /// <summary>Somebody calls for help: it stands out, and its notice stays until it is seen.</summary>
    public bool isUrgent { get; init; }

    public Symbol icon { get; init; } = Symbol.Alert;

    /// <summary>What is always the same sentence, in the reader's language. Where it answers none, the server's words stand.</summary>
    public Func<Push, string?> title { get; init; } = _ => null;

    /// <inheritdoc cref="title"/>
    public Func<Push, string?> body { get; init; } = _ => null;

    /// <summary>A notice takes the place of an earlier one of its topic.</summary>
    public Func<Push, string> topic { get; init; } = push => $"{push.name}_{push.title}_{push.body}";

    /// <summary>Whether the user has what it tells before the eyes, and needs no notice.</summary>
    public Func<Push, bool> isSeen { get; init; } = _ => false;

    /// <summary>What a tap opens; none for a kind that has no screen.</summary>
    public Action<Push>? open { get; init; }
}

/// <summary>The kinds that the program knows, by their name at the server.</summary>
public sealed class PushKinds
{
    private static readonly PushKind Unknown = new();

    private readonly Dictionary<string, PushKind> _kinds = [];

    public void Add(string name, PushKind kind) => _kinds.Add(name, kind);

    internal PushKind Of(string name) => _kinds.GetValueOrDefault(name, Unknown);
}
