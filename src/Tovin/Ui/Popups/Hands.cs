using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;

namespace Tovin.Ui;

/// <summary>
/// What the user is doing with keys and pointer. What the program opens by itself comes when they rest, and takes the
/// keyboard from nobody who writes.
/// </summary>
public sealed class Hands
{
    /// <summary>Whoever is on the way to a button gets there within this time.</summary>
    public static readonly TimeSpan Pause = TimeSpan.FromSeconds(0.6);

    private readonly Window _window;
    private long? _usedAt;
    private bool _wrote;

    public Hands(Window window)
    {
        _window = window;
        Watch(InputElement.KeyDownEvent, e => _wrote = isInText && Writes(e));
        Watch(InputElement.TextInputEvent, _ => _wrote = isInText);
        Watch(InputElement.PointerPressedEvent, _ => _wrote = false);
        Watch(InputElement.PointerMovedEvent, _ => { });
    }

    /// <summary>The keyboard is in a text that can be written in.</summary>
    public bool isInText => _window.FocusManager?.GetFocusedElement() is TextBox { IsReadOnly: false, IsEffectivelyEnabled: true, IsEffectivelyVisible: true };

    /// <summary>The last that the user did was to write, and the text still has the keyboard: nothing that opens now was asked for.</summary>
    public bool areWriting => _wrote && isInText;

    /// <summary>How long they must still be left alone; nothing or less when they rest.</summary>
    public TimeSpan untilRest => _usedAt is { } moment ? Pause - Clock.provider.GetElapsedTime(moment) : TimeSpan.Zero;

    private bool Writes(KeyEventArgs e) => e.KeyModifiers is KeyModifiers.None or KeyModifiers.Shift && e.Key switch
    {
        Key.Escape or Key.Tab => false,
        Key.Enter => _window.FocusManager?.GetFocusedElement() is TextBox { AcceptsReturn: true },
        _ => true,
    };

    private void Watch<T>(RoutedEvent<T> input, Action<T> note) where T : RoutedEventArgs => _window.AddHandler(
        input,
        (_, e) =>
        {
            _usedAt = Clock.provider.GetTimestamp();
            note(e);
        },
        RoutingStrategies.Tunnel,
        handledEventsToo: true);
}
