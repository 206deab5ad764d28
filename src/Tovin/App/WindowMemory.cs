using Avalonia;
using Avalonia.Controls;

namespace Tovin.App;

/// <summary>Gives the window the size and the state that it had when the program last ran.</summary>
public sealed class WindowMemory
{
    private const string WidthKey = "window_width";
    private const string HeightKey = "window_height";
    private const string MaximizedKey = "window_maximized";

    /// <summary>What the title bar takes of the screen, which is not known before the window is shown.</summary>
    private const double TitleHeight = 40;

    /// <summary>A window that is maximised may learn its new size before its new state: only what has come to rest is kept.</summary>
    private static readonly TimeSpan RestTime = TimeSpan.FromSeconds(0.5);

    private readonly Window _window;
    private ITimer? _resting;

    private WindowMemory(Window window) => _window = window;

    /// <summary>Called before the window is shown.</summary>
    public static void Attach(Window window)
    {
        var memory = new WindowMemory(window);
        memory.Restore();
        window.PropertyChanged += memory.OnChanged;
        window.Closing += (_, _) => memory.Keep();
    }

    /// <summary>The screen may be a smaller one than last time.</summary>
    private void Restore()
    {
        var room = _window.Screens.Primary is { } screen ? screen.WorkingArea.Size.ToSize(screen.Scaling) : Size.Infinity;
        _window.Width = Math.Max(_window.MinWidth, Math.Min(PlayerPrefs.GetInt(WidthKey, (int)_window.Width), room.Width));
        _window.Height = Math.Max(_window.MinHeight, Math.Min(PlayerPrefs.GetInt(HeightKey, (int)_window.Height), room.Height - TitleHeight));
        if (PlayerPrefs.GetInt(MaximizedKey) == 1)
            _window.WindowState = WindowState.Maximized;
    }

    private void OnChanged(object? sender, AvaloniaPropertyChangedEventArgs change)
    {
        if (change.Property != TopLevel.ClientSizeProperty && change.Property != Window.WindowStateProperty)
            return;
        _resting?.Dispose();
        _resting = UiTimer.Once(RestTime, Keep);
    }

    private void Keep()
    {
        _resting?.Dispose();
        if (_window.WindowState == WindowState.Minimized)
            return;
        PlayerPrefs.SetInt(MaximizedKey, _window.WindowState == WindowState.Normal ? 0 : 1);
        if (_window.WindowState == WindowState.Normal)
        {
            PlayerPrefs.SetInt(WidthKey, (int)Math.Round(_window.ClientSize.Width));
            PlayerPrefs.SetInt(HeightKey, (int)Math.Round(_window.ClientSize.Height));
        }
        PlayerPrefsExt.SetDirty();
    }
}
