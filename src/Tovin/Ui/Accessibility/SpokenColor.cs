/*
 * Finds localized words for a colour by testing its HSV and HSL values in a fixed order, from
 * black and white through grey or hue to shade.
 */
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>Colours in everyday words: a code tells a listener nothing.</summary>
public static class SpokenColor
{
    /// <summary>Each name holds up to its hue, in degrees.</summary>
    private static readonly (double end, string name)[] Hues =
    [
        (15, "Red"), (42, "Orange"), (68, "Yellow"), (160, "Green"), (190, "Turquoise"), (255, "Blue"), (295, "Purple"), (345, "Pink"), (360, "Red"),
    ];

    public static string NameOf(Color color)
    {
        var (hsl, hsv) = (color.ToHsl(), color.ToHsv());
        var (isDark, isLight) = (hsl.L < 0.3, hsl.L > 0.7);
        if (hsv.V < 0.12)
            return Word("Black");
        if (hsv.S < 0.08 && hsv.V > 0.95)
            return Word("White");
        var hue = hsv.S < 0.12 ? "Grey" : Hues.First(one => hsv.H <= one.end).name;
        // Hue 30 at value 0.6 is Orange in the table and returns here, before Dark could be added.
        if (hue == "Orange" && hsv.V < 0.7)
            return Word("Brown");
        // The Dark and Light texts are format strings that take in the hue's word.
        return isDark || isLight ? string.Format(Word(isDark ? "Dark" : "Light"), Word(hue)) : Word(hue);
    }

    private static string Word(string name) => L.Get("Accessibility_Color_" + name);
}
