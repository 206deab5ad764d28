using System.Globalization;
using Avalonia.Media;

namespace Tovin.Foundation;

/// <summary>Colours as the server and stored data write them ("#RRGGBB"), and colours fit for charts.</summary>
public static class UtilsColor
{
    public const float CHART_MAX_WHITENESS = 0.9f;

    /// <summary>Leaves out the opacity.</summary>
    public static string ToHTML(Color c) => $"#{c.R:X2}{c.G:X2}{c.B:X2}";

    /// <summary>An opaque colour, or the default when the text has another form.</summary>
    public static Color FromHTML(string? sColorString, Color defaultColor) => HexaToColor(sColorString, out var color) ? color : defaultColor;

    /// <param name="color">Opaque; white when the text has another form.</param>
    public static bool HexaToColor(string? sColorString, out Color color)
    {
        color = Colors.White;
        if (sColorString is not ['#', .. { Length: 6 } digits]
            || !uint.TryParse(digits, NumberStyles.AllowHexSpecifier, CultureInfo.InvariantCulture, out var rgb))
            return false;
        color = Color.FromUInt32(0xFF000000 | rgb);
        return true;
    }

    /// <param name="alpha">From 0 to 1.</param>
    public static Color NewColorWithAlpha(Color old, float alpha) => new(ToChannel(alpha), old.R, old.G, old.B);

    /// <summary>Relative luminance: 0 for black, 1 for white.</summary>
    public static float GetLuminance(Color c)
    {
        return (float)(0.2126 * Linear(c.R / 255.0) + 0.7152 * Linear(c.G / 255.0) + 0.0722 * Linear(c.B / 255.0));

        static double Linear(double v) => v <= 0.03928 ? v / 12.92 : Math.Pow((v + 0.055) / 1.055, 2.4);
    }

    /// <summary>Black on a light ground, else white.</summary>
    public static Color GetContrastColor(Color bg) => GetLuminance(bg) > 0.5f ? Colors.Black : Colors.White;

    /// <summary>Whether a line of this colour would be lost on a white ground.</summary>
    public static bool IsTooLightForChart(Color c) => Math.Min(c.R, Math.Min(c.G, c.B)) > CHART_MAX_WHITENESS * 255;

    /// <summary>Darkens a colour that is too light, keeping its hue.</summary>
    public static Color SaturateForChart(Color c)
    {
        return IsTooLightForChart(c) ? new Color(c.A, Darken(c.R), Darken(c.G), Darken(c.B)) : c;

        static byte Darken(byte channel) => (byte)(channel * 0.85);
    }

    internal static byte ToChannel(float share) => (byte)MathF.Round(Math.Clamp(share, 0, 1) * 255);
}
