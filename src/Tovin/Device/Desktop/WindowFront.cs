using Avalonia.Controls;

namespace Tovin.Device;

/// <summary>Brings the window before the user's eyes, with the size that it had before it was put away.</summary>
public sealed class WindowFront
{
    private readonly Window _window;
    private WindowState _shownState;

    public WindowFront(Window window)
    {
        _window = window;
        window.PropertyChanged += (_, change) =>
        {
            if (change.NewValue is WindowState.Minimized && change.OldValue is WindowState state)
                _shownState = state;
        };
        window.Activated += (_, _) => window.Topmost = false;
    }

    /// <summary>The user has asked for the window, from outside it: it gets the keyboard too.</summary>
    public void Activate()
    {
        Restore();
        if (!(OperatingSystem.IsLinux() && _window.TryGetPlatformHandle() is { HandleDescriptor: "XID" } handle && XWindow.Activate(handle.Handle)))
            _window.Activate();
    }

    /// <summary>
    /// Keeps the window above the others until the user turns to it, or what it tells is over.
    /// The keyboard stays where it is: somebody may be typing there.
    /// </summary>
    public void Raise(Lifetime telling)
    {
        Restore();
        if (_window.IsActive)
            return;
        _window.Topmost = true;
        telling.OnEnd(() => _window.Topmost = false);
    }

    private void Restore()
    {
        if (_window.WindowState == WindowState.Minimized)
            _window.WindowState = _shownState;
    }
}
