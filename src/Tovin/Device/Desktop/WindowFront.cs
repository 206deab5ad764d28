using Avalonia.Controls;

namespace Tovin.Device;

/// <summary>Brings the window before the user's eyes, with the size that it had before it was put away.</summary>
public sealed class WindowFront
{
    /// <summary>How long a busy computer may take to give the keyboard to the window.</summary>
    private static readonly TimeSpan PassingTime = TimeSpan.FromSeconds(3);

    private readonly Window _window;
    private WindowState _shownState;
    private (nint Owner, long Since)? _keyboard;

    public WindowFront(Window window)
    {
        _window = window;
        window.PropertyChanged += (_, change) =>
        {
            if (change.NewValue is WindowState.Minimized && change.OldValue is WindowState state)
                _shownState = state;
        };
        window.Activated += (_, _) => OnActivated();
    }

    private nint? xWindow => OperatingSystem.IsLinux() && _window.TryGetPlatformHandle() is { HandleDescriptor: "XID" } handle ? handle.Handle : null;

    /// <summary>The user has asked for the window, from outside it: it gets the keyboard too.</summary>
    public void Activate()
    {
        Restore();
        if (!(xWindow is { } id && XWindow.Activate(id)))
            _window.Activate();
    }

    /// <summary>
    /// Keeps the window above the others until the user turns to it, or what it tells is over.
    /// The keyboard stays where it is: somebody may be typing there.
    /// </summary>
    public void Raise(Lifetime telling)
    {
        var isMinimized = _window.WindowState == WindowState.Minimized;
        if (_window.IsActive && !isMinimized)
            return;
        telling.OnEnd(() => (_window.Topmost, _keyboard) = (false, null));
        if (isMinimized && xWindow is { } id && XWindow.FindActive() is not 0 and var owner)
        {
            _keyboard = (owner, Clock.provider.GetTimestamp());
            XWindow.Activate(id);
            return;
        }
        Restore();
        _window.Topmost = true;
    }

    /// <summary>Some window managers bring back no window that does not ask for the keyboard too. Then it is only passed on.</summary>
    private void OnActivated()
    {
        var isPassing = _keyboard is var (_, since) && Clock.provider.GetElapsedTime(since) < PassingTime;
        if (isPassing)
            XWindow.Activate(xWindow!.Value, _keyboard!.Value.Owner);
        _keyboard = null;
        _window.Topmost = isPassing;
    }

    private void Restore()
    {
        if (_window.WindowState == WindowState.Minimized)
            _window.WindowState = _shownState;
    }
}
