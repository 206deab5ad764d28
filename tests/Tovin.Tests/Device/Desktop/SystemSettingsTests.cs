/*
 * Checks how the reading settings of the system become a text scale and flags for stillness and
 * darkness. SystemSettings.Apply leaves its result in a static value, so the first test has to put
 * that back. The Linux part hands a dictionary of named values to Interpret and so needs no
 * desktop.
 */
using Avalonia.Headless.XUnit;
using Tmds.DBus.Protocol;

namespace Tovin.Tests.Device;

public class SystemSettingsTests
{
    /// <summary>
    /// A window scale of 3 is read as 2 × 1.5: the enlargement of 1.5 is already in it and the
    /// texts stay at 1. A window scale of 2 holds nothing of 1.25, so the texts still grow by it. A
    /// wish for 9 ends at 3.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(1.25, 1, 1.25)] // the window has its usual size: the texts grow
    [InlineData(1.25, 1.25, 1)] // the desktop has enlarged the window
    [InlineData(1.5, 3, 1)] // on a screen with twice the points
    [InlineData(1.25, 2, 1.25)]
    [InlineData(9, 1, 3)]
    public void Texts_are_enlarged_once(double textScale, double windowScale, double expected)
    {
        SystemSettings.Apply(new ReadingSettings { TextScale = textScale, EnlargesWindows = true }, windowScale);
        Assert.Equal(expected, SystemSettings.textScale);
        // The scale is static and would otherwise enlarge the texts in later tests.
        SystemSettings.Apply(new ReadingSettings(), 1);
    }

    [Fact]
    public void Linux_desktops_say_in_different_ways_that_they_keep_still()
    {
        (string Name, VariantValue Value)[] ways =
        [
            ("org.freedesktop.appearance reduced-motion", 1u),
            ("org.gnome.desktop.interface enable-animations", false),
            ("org.kde.kdeglobals.KDE AnimationDurationFactor", "0"),
        ];
        Assert.All(ways, way => Assert.True(Read(way).ReduceMotion));
        Assert.False(Read(("org.gnome.desktop.interface enable-animations", true), ("org.kde.kdeglobals.KDE AnimationDurationFactor", "1")).ReduceMotion);
        // Without any setting the scale is 1 and IsDark is null, which is not the same as light.
        Assert.Equal((1, null), (Read().TextScale, Read().IsDark));
        Assert.True(Read(("org.freedesktop.appearance color-scheme", 1u)).IsDark);

        static ReadingSettings Read(params (string Name, VariantValue Value)[] settings) =>
            LinuxSystemSettings.Interpret(settings.ToDictionary(setting => setting.Name, setting => setting.Value));
    }
}
