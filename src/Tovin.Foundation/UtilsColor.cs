using System.Globalization;
using Avalonia.Media;

namespace Tovin.Foundation;

/// <summary>Colours as the server and stored data write them ("#RRGGBB"), and colours fit for charts.</summary>
public static class UtilsColor
{
    private const float CHART_MAX_WHITENESS = 0.9f;

    /// <summary>Leaves out the opacity.</summary>
    public static string ToHTML(Color c) => $"#{c.R:X2}{c.G:X2}{c.B:X2}";

    /// <summary>An opaque colour, or the default when the text has another form.</summary>
    public static Color FromHTML(string? sColorString, Color defaultColor) =>
        sColorString is ['#', .. { Length: 6 } digits]
        && uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var rgb)
            ? Color.FromUInt32(0xFF000000 | rgb)
            : defaultColor;

    /// <summary>Whether a line of this colour would be lost on a white ground.</summary>
    public static bool IsTooLightForChart(Color c) => Math.Min(c.R, Math.Min(c.G, c.B)) > CHART_MAX_WHITENESS * 255;

    /// <summary>Darkens a colour that is too light, keeping its hue.</summary>
    public static Color SaturateForChart(Color c)
    {
        return IsTooLightForChart(c) ? new Color(c.A, Darken(c.R), Darken(c.G), Darken(c.B)) : c;

        static byte Darken(byte channel) => (byte)(channel * 0.85);
    }
}
