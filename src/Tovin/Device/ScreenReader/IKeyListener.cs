using Avalonia.Input;

namespace Tovin.Device;

/// <summary>A key that goes down or up.</summary>
/// <param name="text">What it writes, if anything.</param>
/// <param name="isSecret">Typed into a password box: what it writes must not be told.</param>
public sealed record KeyStroke(PhysicalKey key, KeyModifiers modifiers, bool isPress, string? text, bool isSecret);

/// <summary>A screen reader that learns of keys only from the program which gets them.</summary>
public interface IKeyListener
{
    bool isListening { get; }

    /// <summary>Whether the reader takes the key as a command of its own. Never fails.</summary>
    Task<bool> OfferAsync(KeyStroke stroke);
}
