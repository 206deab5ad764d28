using Avalonia.Media;
using Tovin.Foundation;

namespace Tovin.Toolbox.Values;

/// <summary>Hue as a share of the full turn, saturation and value, each from 0 to 1.</summary>
public record struct HSVColor(float h, float s, float v)
{
    /// <summary>Brightness, another name of the value.</summary>
    public float b
    {
        readonly get => v;
        set => v = value;
    }
}

/// <summary>Hue as a share of the full turn, saturation and lightness, each from 0 to 1.</summary>
public record struct HSLColor(float h, float s, float l);

/// <summary>Conversions between them and the toolkit's colours.</summary>
public static class ColorModels
{
    extension(UtilsColor)
    {
        /// <summary>Writes hue, saturation and value themselves as the three bytes.</summary>
        public static string ToHTML(HSVColor c) => $"#{(int)(c.h * 255):X2}{(int)(c.s * 255):X2}{(int)(c.v * 255):X2}";

        public static HSVColor ToHSV(Color color)
        {
            var (r, g, b) = (color.R / 255f, color.G / 255f, color.B / 255f);
            return b > g && b > r ? RGBToHSVHelper(4, b, r, g)
                : g > r ? RGBToHSVHelper(2, g, b, r)
                : RGBToHSVHelper(0, r, g, b);
        }

        /// <param name="offset">The hue of the strongest channel, in sixths of the turn.</param>
        public static HSVColor RGBToHSVHelper(float offset, float dominantcolor, float colorone, float colortwo)
        {
            if (dominantcolor == 0)
                return default;
            var diff = dominantcolor - Math.Min(colorone, colortwo);
            var hue = (offset + (colorone - colortwo) / (diff == 0 ? 1 : diff)) / 6;
            return new(hue < 0 ? hue + 1 : hue, diff / dominantcolor, dominantcolor);
        }

        /// <summary>An opaque colour.</summary>
        public static Color ToRGB(HSVColor color)
        {
            var (h, s, v) = color;
            var sector = MathF.Floor(6 * h);
            var f = 6 * h - sector;
            var (p, q, t) = (v * (1 - s), v * (1 - s * f), v * (1 - s * (1 - f)));
            var (r, g, b) = s == 0 ? (v, v, v) : sector switch
            {
                0 or 6 => (v, t, p),
                1 => (q, v, p),
                2 => (p, v, t),
                3 => (p, q, v),
                4 => (t, p, v),
                5 or -1 => (v, p, q),
                _ => (0, 0, 0),
            };
            return Color.FromRgb(UtilsColor.ToChannel(r), UtilsColor.ToChannel(g), UtilsColor.ToChannel(b));
        }

        public static HSLColor ToHSL(HSVColor color)
        {
            var a = color.v * (2 - color.s);
            return new(color.h, Saturation(color.s * color.v, a < 1 ? a : 2 - a), a / 2);
        }

        public static HSVColor ToHSV(HSLColor color)
        {
            var t = color.s * (color.l < 0.5f ? color.l : 1 - color.l);
            return new(color.h, Saturation(2 * t, color.l + t), color.l + t);
        }
    }

    /// <summary>Black and white leave no room for colour: they have no saturation.</summary>
    private static float Saturation(float chroma, float room) => room == 0 ? 0 : chroma / room;
}
