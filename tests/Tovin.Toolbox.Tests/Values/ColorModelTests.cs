/*
 * Compares the colour conversions with the toolkit's own and sends each colour through HSV and HSL
 * and back without loss.
 */
using Avalonia.Media;
using Tovin.Foundation;
using Tovin.Toolbox.Values;

namespace Tovin.Toolbox.Tests.Values;

public class ColorModelTests
{
    [Fact]
    public void ColourModelsAgreeWithTheToolkitAndLoseNothing()
    {
        var random = new Random(1);
        var colours = Enumerable.Range(0, 2000).Select(_ => Color.FromUInt32(0xFF000000 | (uint)random.Next(1 << 24)));
        // The added greys have no saturation and so no natural hue.
        foreach (var colour in colours.Concat([Colors.Black, Colors.White, Colors.Gray, Colors.Red, Colors.Cyan]))
        {
            var hsv = UtilsColor.ToHSV(colour);
            var hsl = UtilsColor.ToHSL(hsv);

            // The toolkit gives hue in degrees, this model as a share of the circle, so a hue of 1
            // is red again.
            Assert.Equal(colour.ToHsv().H / 360, hsv.h, 0.001);
            Assert.Equal(colour.ToHsl().S, hsl.s, 0.001);
            Assert.Equal(colour, UtilsColor.ToRGB(UtilsColor.ToHSV(hsl)));
        }
        Assert.Equal(Colors.Red, UtilsColor.ToRGB(new HSVColor(1, 1, 1)));
    }
}
