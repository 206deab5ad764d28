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
    /// <summary>Raised on the UI thread when any of the values has changed.</summary>
    public static event Action? onChanged;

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
    public static bool isDark => Application.Current?.PlatformSettings?.GetColorValues().ThemeVariant == PlatformThemeVariant.Dark;

    public static void Watch(Window window)
    {
        window.Activated += async (_, _) => await RefreshAsync(window.RenderScaling);
        if (Application.Current?.PlatformSettings is { } platform)
            platform.ColorValuesChanged += (_, _) => onChanged?.Invoke();
    }

    public static async Task RefreshAsync(double windowScale)
    {
        var read = await source.ReadAsync(windowScale);
        var scale = Math.Clamp(Settings.textScale ?? read.TextScale, 0.5, 3);
        var reduceMotion = Settings.reducedMotion ?? read.ReduceMotion;
        if ((scale, read.BoldText, reduceMotion) == (textScale, boldText, MotionSettings.reduceMotion))
            return;
        (textScale, boldText, MotionSettings.reduceMotion) = (scale, read.BoldText, reduceMotion);
        onChanged?.Invoke();
    }
}
