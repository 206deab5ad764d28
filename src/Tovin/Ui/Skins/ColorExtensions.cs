using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>Brightness of colours, and what follows from it for the text on them.</summary>
public static class ColorExtensions
{
    private const double InkThreshold = 0.4;

    /// <summary>The brightness at which black and white text read equally well.</summary>
    private const double EvenThreshold = 0.18;

    /// <summary>Relative luminance: 0 for black, 1 for white.</summary>
    public static double Luminance(this Color color) => UtilsColor.GetLuminance(color);

    public static bool IsDark(this Color color, double threshold) => color.Luminance() <= threshold;

    /// <summary>The name of the text colour that can be read on a ground.</summary>
    public static SkinColorDefinitions Ink(this Color ground, double threshold = InkThreshold) =>
        ground.IsDark(threshold) ? SkinColorDefinitions.White_100 : SkinColorDefinitions.Black_100;

    /// <summary>For a colour that must be shown as it is: the skin's dark ink would be too weak on the middle ones.</summary>
    public static IImmutableSolidColorBrush FullInk(this Color ground) => ground.IsDark(EvenThreshold) ? Brushes.White : Brushes.Black;

    /// <summary>
    /// The fill for a colour that a user chose (events, tags, own badges): the hue stays, the brightness is
    /// limited so that <see cref="Ink"/> on it always reaches a contrast of 4.5. The stored colour never changes.
    /// </summary>
    public static Color UserFill(this Color color, bool darkSkin)
    {
        var luminance = color.Luminance();
        var limit = darkSkin ? Math.Min(luminance, 0.11)
            : luminance <= InkThreshold ? Math.Min(luminance, 0.18)
            : luminance;
        return limit < luminance ? Scale(color, limit / luminance) : color;
    }

    /// <summary>A channel from 0 to 1 as an amount of light.</summary>
    internal static double ToLinear(double value) => value <= 0.04045 ? value / 12.92 : Math.Pow((value + 0.055) / 1.055, 2.4);

    /// <summary>An amount of light as a channel from 0 to 1.</summary>
    internal static double ToGamma(double value) => value <= 0.0031308 ? value * 12.92 : 1.055 * Math.Pow(value, 1 / 2.4) - 0.055;

    private static Color Scale(Color color, double factor)
    {
        return new Color(color.A, Scaled(color.R), Scaled(color.G), Scaled(color.B));

        byte Scaled(byte channel) => (byte)Math.Round(255 * ToGamma(ToLinear(channel / 255.0) * factor));
    }
}
