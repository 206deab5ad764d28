using System.Numerics;
using Avalonia.Media;

namespace Tovin.Ui;

/// <summary>
/// What the two sliders of the colour picker do to a colour: softer and darker. The colour area is painted with it,
/// so that what is picked is what is seen. Colours are red, green and blue from 0 to 1.
/// </summary>
/// <param name="Pastel">0 to 0.5.</param>
/// <param name="Brightness">0.25 to 1.</param>
public readonly record struct ColorPatch(float Pastel, float Brightness)
{
    private const float TargetS = 0.25f;
    private const float TargetV = 0.95f;
    private const float WhiteMix = 0.25f;

    public static Vector3 ToVector(Color color) => new Vector3(color.R, color.G, color.B) / 255;

    public static Color ToColor(Vector3 color)
    {
        var bytes = Vector3.Clamp(color, Vector3.Zero, Vector3.One) * 255;
        return Color.FromRgb((byte)MathF.Round(bytes.X), (byte)MathF.Round(bytes.Y), (byte)MathF.Round(bytes.Z));
    }

    public Vector3 Apply(Vector3 color)
    {
        color *= Brightness;
        if (Pastel == 0)
            return color;
        var light = Change(ToLinear(color), 1 - Pastel, TargetS * Pastel, TargetV * Pastel);
        return ToGamma(Vector3.Lerp(light, Vector3.One, Pastel * WhiteMix));
    }

    /// <summary>The colour from which <see cref="Apply"/> makes the given one, or the nearest there is.</summary>
    public Vector3 Invert(Vector3 color)
    {
        if (Pastel != 0)
        {
            var white = Pastel * WhiteMix;
            var light = Vector3.Max((ToLinear(color) - new Vector3(white)) / (1 - white), Vector3.Zero);
            var back = 1 / (1 - Pastel);
            color = ToGamma(Change(light, back, -TargetS * Pastel * back, -TargetV * Pastel * back));
        }
        return Vector3.Clamp(color / Brightness, Vector3.Zero, Vector3.One);
    }

    /// <summary>Whether the colour can be had with these sliders: a soft patch makes no black, a dark one no yellow.</summary>
    public bool CanMake(Vector3 color) => Vector3.Distance(Apply(Invert(color)), color) < 0.01f;

    /// <summary>Scales and moves saturation and value; the hue stays. A grey has none and stays grey.</summary>
    private static Vector3 Change(Vector3 light, float scale, float addS, float addV)
    {
        var most = MathF.Max(light.X, MathF.Max(light.Y, light.Z));
        var range = most - MathF.Min(light.X, MathF.Min(light.Y, light.Z));
        var value = Math.Clamp(most * scale + addV, 0, 1);
        if (range == 0)
            return new Vector3(value);
        var saturation = Math.Clamp(range / most * scale + addS, 0, 1);
        return value * (Vector3.One - saturation * (new Vector3(most) - light) / range);
    }

    private static Vector3 ToLinear(Vector3 color) => Each(color, ColorExtensions.ToLinear);

    private static Vector3 ToGamma(Vector3 light) => Each(light, ColorExtensions.ToGamma);

    private static Vector3 Each(Vector3 color, Func<double, double> convert) =>
        new((float)convert(color.X), (float)convert(color.Y), (float)convert(color.Z));
}
