using Avalonia.Media;

namespace Tovin.Foundation.Tests;

public class UtilsColorTests
{
    [Theory]
    [InlineData("#ff7F00", "#FF7F00")]
    [InlineData("ff7f00", "#010203")]
    [InlineData("#f70", "#010203")]
    [InlineData("#ff7f0080", "#010203")]
    [InlineData("#+f7f00", "#010203")]
    [InlineData(null, "#010203")]
    public void ReadsColours(string? text, string expected)
    {
        var colour = UtilsColor.FromHTML(text, Color.FromRgb(1, 2, 3));

        Assert.Equal(expected, UtilsColor.ToHTML(colour));
        Assert.Equal(255, colour.A);
    }

    [Fact]
    public void DarkensOnlyColoursThatAChartWouldLose()
    {
        Assert.Equal(Color.FromArgb(100, 216, 212, 208), UtilsColor.SaturateForChart(Color.FromArgb(100, 255, 250, 245)));
        Assert.Equal(Colors.Yellow, UtilsColor.SaturateForChart(Colors.Yellow));
    }

    [Fact]
    public void ChoosesTheContrastByLuminance()
    {
        Assert.Equal(0.216, UtilsColor.GetLuminance(Colors.Gray), 0.001);
        Assert.Equal([Colors.White, Colors.Black, Colors.White], new[] { Colors.Gray, Colors.Lime, Colors.Magenta }.Select(UtilsColor.GetContrastColor));
    }
}
