using Avalonia;
using Avalonia.Controls;
using Avalonia.Platform;

namespace Tovin.Device;

/// <summary>
/// What the user has set for the whole computer: text size, bold text, few movements, dark colours.
/// Read at the start and whenever the window regains the focus, because that is when somebody comes back from changing it.
/// </summary>
public static class SystemSettings
{
    private static readonly TimeSpan StartPatience = TimeSpan.FromMilliseconds(100);

    private static Task<ReadingSettings>? _first;

    /// <summary>Raised on the UI thread when any of the values has changed, also <see cref="MotionSettings.reduceMotion"/>.</summary>
    public static Signal onChanged { get; } = new();

    /// <summary>Where the settings come from. Tests replace it.</summary>
    public static ISystemSettings source { get; set; } =
        OperatingSystem.IsLinux() ? new LinuxSystemSettings()
        : OperatingSystem.IsWindows() ? new WindowsSystemSettings()
        : OperatingSystem.IsMacOS() ? new MacSystemSettings()
        : new NoSystemSettings();

    /// <summary>How much larger than usual texts are wanted, beyond what the whole window is enlarged.</summary>
    public static double textScale { get; private set; } = 1;

    public static bool boldText { get; private set; }

    /// <summary>The system's night mode.</summary>
    public static bool isDark { get; private set; }

    /// <summary>Starts reading on a worker, before there is a window, so that the first picture is right.</summary>
    public static void Prepare() => _first = Task.Run(source.ReadAsync);

    /// <summary>Keeps the values true while the window lives. Those that were prepared are there when this returns.</summary>
    public static void Watch(Window window)
    {
        if (_first is { } first && Task.WaitAny([first], StartPatience) == 0 && first.IsCompletedSuccessfully)
            Apply(first.Result, window.RenderScaling);
        window.Activated += async (_, _) => await RefreshAsync(window);
        if (Application.Current?.PlatformSettings is { } platform)
            platform.ColorValuesChanged += async (_, _) => await RefreshAsync(window);
    }

    private static async Task RefreshAsync(Window window) => Apply(await source.ReadAsync(), window.RenderScaling);

    internal static void Apply(ReadingSettings read, double windowScale)
    {
        var scale = read.EnlargesWindows && IsEnlarged(read.TextScale, windowScale) ? 1 : read.TextScale;
        var wanted = (
            Math.Clamp(Settings.textScale ?? scale, 0.5, 3),
            read.BoldText,
            read.IsDark ?? Application.Current?.PlatformSettings?.GetColorValues().ThemeVariant == PlatformThemeVariant.Dark,
            Settings.reducedMotion ?? read.ReduceMotion);
        if (wanted == (textScale, boldText, isDark, MotionSettings.reduceMotion))
            return;
        (textScale, boldText, isDark, MotionSettings.reduceMotion) = wanted;
        onChanged.Raise();
    }

    /// <summary>Whether the window's scale is the text scale times that of the screen, which is a whole number.</summary>
    private static bool IsEnlarged(double textScale, double windowScale)
    {
        var screenScale = windowScale / textScale;
        return screenScale > 0.99 && Math.Abs(screenScale - Math.Round(screenScale)) < 0.01;
    }
}
