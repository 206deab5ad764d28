using Avalonia;
using Avalonia.Controls;

namespace Tovin.App;

/// <summary>Gives the window the size and the state that it had when the program last ran, as far as its screen has room for them.</summary>
public sealed class WindowMemory
{
    private const string WidthKey = "window_width";
    private const string HeightKey = "window_height";
    private const string MaximizedKey = "window_maximized";

    private static readonly Size LeastSize = new(360, 640);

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
        window.ScalingChanged += (_, _) => Fit(window, GetScreen(window));
        window.Screens.Changed += (_, _) => Fit(window, GetScreen(window));
        window.Closing += (_, _) => memory.Keep();
    }

    /// <summary>What is docked at the window's foot must lie on the screen: where that is low, the least size gives way too.</summary>
    /// <param name="screen">The free part of it.</param>
    internal static void Fit(Window window, Size screen)
    {
        var room = screen.WithHeight(Math.Max(0, screen.Height - TitleHeight));
        (window.MinWidth, window.MinHeight) = (Math.Min(LeastSize.Width, room.Width), Math.Min(LeastSize.Height, room.Height));
        if (window.WindowState == WindowState.Normal)
            (window.Width, window.Height) = (Math.Min(window.Width, room.Width), Math.Min(window.Height, room.Height));
    }

    /// <summary>Some desktops call none of their screens the first.</summary>
    private static Size GetScreen(Window window)
    {
        var screen = (window.IsVisible ? window.Screens.ScreenFromWindow(window) : null) ?? window.Screens.Primary ?? window.Screens.All.FirstOrDefault();
        return screen?.WorkingArea.Size.ToSize(screen.Scaling) ?? Size.Infinity;
    }

    private void Restore()
    {
        (_window.Width, _window.Height) = (PlayerPrefs.GetInt(WidthKey, (int)_window.Width), PlayerPrefs.GetInt(HeightKey, (int)_window.Height));
        Fit(_window, GetScreen(_window));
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
