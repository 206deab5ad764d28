using System.Globalization;
using Tmds.DBus.Protocol;

namespace Tovin.Device;

/// <summary>The settings service of Linux desktops. None of them has a setting for bold text.</summary>
public sealed class LinuxSystemSettings : ISystemSettings
{
    private const string Appearance = "org.freedesktop.appearance";
    private const string Gnome = "org.gnome.desktop.interface";
    private const string Kde = "org.kde.kdeglobals.KDE";

    public async Task<ReadingSettings> ReadAsync(double windowScale) =>
        Interpret(await LinuxDesktop.ReadSettingsAsync(Appearance, Gnome, Kde), windowScale);

    internal static ReadingSettings Interpret(IReadOnlyDictionary<string, VariantValue> settings, double windowScale)
    {
        var textScale = Read(settings, $"{Gnome} text-scaling-factor") ?? 1;
        var isStill = Read(settings, $"{Appearance} reduced-motion") == 1
            || Read(settings, $"{Gnome} enable-animations") == 0
            || Read(settings, $"{Kde} AnimationDurationFactor") == 0;
        return new ReadingSettings(IsInWindow(textScale, windowScale) ? 1 : textScale, false, isStill);
    }

    /// <summary>
    /// Most desktops already enlarge whole windows by the text scale, on top of the screen's own scale, which is a whole number.
    /// </summary>
    private static bool IsInWindow(double textScale, double windowScale)
    {
        var screenScale = windowScale / textScale;
        return screenScale > 0.99 && Math.Abs(screenScale - Math.Round(screenScale)) < 0.01;
    }

    private static double? Read(IReadOnlyDictionary<string, VariantValue> settings, string name)
    {
        if (!settings.TryGetValue(name, out var value))
            return null;
        return value.Type switch
        {
            VariantValueType.Bool => value.GetBool() ? 1 : 0,
            VariantValueType.UInt32 => value.GetUInt32(),
            VariantValueType.Double => value.GetDouble(),
            VariantValueType.String when double.TryParse(value.GetString(), CultureInfo.InvariantCulture, out var number) => number,
            _ => null,
        };
    }
}
