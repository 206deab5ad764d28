/*
 * Turns the desktop's settings, fetched over the session bus, into ReadingSettings. ReadAsync asks
 * for three namespaces, and Interpret looks up values by "namespace key" through Read, which
 * brings them to numbers. With no answer at all, the text scale is 1, motion is not reduced and
 * darkness stays undecided.
 */
using System.Globalization;
using Tmds.DBus.Protocol;

namespace Tovin.Device;

/// <summary>The settings service of Linux desktops. None of them has a setting for bold text.</summary>
public sealed class LinuxSystemSettings : ISystemSettings
{
    private const string Appearance = "org.freedesktop.appearance";
    private const string Gnome = "org.gnome.desktop.interface";
    private const string Kde = "org.kde.kdeglobals.KDE";

    public async Task<ReadingSettings> ReadAsync() => Interpret(await LinuxDesktop.ReadSettingsAsync(Appearance, Gnome, Kde));

    internal static ReadingSettings Interpret(IReadOnlyDictionary<string, VariantValue> settings) => new()
    {
        TextScale = Read(settings, $"{Gnome} text-scaling-factor") ?? 1,
        EnlargesWindows = true,
        ReduceMotion = Read(settings, $"{Appearance} reduced-motion") == 1
            || Read(settings, $"{Gnome} enable-animations") == 0
            || Read(settings, $"{Kde} AnimationDurationFactor") == 0,
        IsDark = Read(settings, $"{Appearance} color-scheme") is { } scheme ? scheme == 1 : null,
    };

    private static double? Read(IReadOnlyDictionary<string, VariantValue> settings, string name)
    {
        // Null rather than 0, because 0 would match the tests for switched-off animations and
        // reduce motion where nothing is set.
        if (!settings.TryGetValue(name, out var value))
            return null;
        // A false enable-animations becomes 0, and the text "0.5" becomes 0.5.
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
