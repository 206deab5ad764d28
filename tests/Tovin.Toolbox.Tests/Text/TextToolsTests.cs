/*
 * Checks the text helpers: a line reader with a movable position, file size formatting, numbering
 * of taken names, text masking and currency lookup. The tests share no state, and the expected
 * values hold the rules.
 */
using System.Globalization;
using Tovin.Toolbox.Text;

namespace Tovin.Toolbox.Tests.Text;

public class TextToolsTests
{
    [Fact]
    public void TheCursorPassesOverEmptyLinesAndStopsAtTheEnd()
    {
        var reader = new StringReader("\na\r\n\nbc");

        // A line end takes the line ends after it along, so the blank line before "bc" is skipped.
        // The one at the very start still gives an empty line.
        Assert.Equal(["", "a", "bc", null], Enumerable.Range(0, 4).Select(_ => reader.ReadLine()));
        Assert.Equal((-1, -1, 7), (reader.Peek(), reader.Read(), reader.Position));
        reader.Position = 5;
        // Two characters are left. The failed read does not move the position, as the next one
        // still gives 'b'.
        Assert.Throws<ArgumentOutOfRangeException>(() => reader.Read(3));
        // Extract takes a start and an exclusive end, counted from the start of the text.
        Assert.Equal(('b', "a"), ((char)reader.Read(), reader.Extract(1, 2)));
        reader.Skip(int.MaxValue);
        Assert.Equal(7, reader.Position);
    }

    [Theory]
    [InlineData("en-US", "{0:fs}", 1024, "1,024.00 B")]
    [InlineData("fr-FR", "{0:fs}", 1536, "1,50kB")]
    [InlineData("en-US", "{0:fs0}", 3 << 20, "3MB")]
    [InlineData("en-US", "{0:fs1}", 5L << 30, "5.0GB")]
    [InlineData("en-US", "{0:fs}", "2048", "2048")]
    [InlineData("en-US", "{0:X}", 255, "FF")]
    public void WritesFileSizes(string culture, string format, object size, string expected)
    {
        CultureInfo.CurrentCulture = new CultureInfo(culture);
        Assert.Equal(expected, string.Format(new FileSizeFormatProvider(), format, size));
    }

    [Theory]
    [InlineData("free", "free")]
    [InlineData("copy", "copy_2")]
    [InlineData("copy_1", "copy_02")]
    [InlineData("copy_0", "copy_2")]
    public void NumbersNamesThatAreTaken(string name, string expected) =>
        Assert.Equal(expected, UtilsString.GetFirstAvailableNumberedName(name, ["copy", "copy_0", "copy_1", "copy_01"], "_"));

    [Fact]
    public void MaskedTextsComeBack()
    {
        var masked = UtilsString.Encrypt("été 😀");

        Assert.DoesNotContain("été", masked);
        // Masking adds 36 characters even to an empty text, so a shorter input cannot be unmasked.
        Assert.Equal(("été 😀", 36), (UtilsString.Decrypt(masked), UtilsString.Encrypt("").Length));
        Assert.Throws<ArgumentOutOfRangeException>(() => UtilsString.Decrypt("short"));
    }

    [Fact]
    public void FindsCurrenciesByCountryAndCode()
    {
        Assert.True(CurrencyTools.TryGetCurrencyModelWithEnglishCountryName("France", out var euro));
        Assert.Equal(new("EUR", "€"), euro);
        Assert.True(CurrencyTools.TryGetCurrencyModelWithISOCurrencySymbol("GBP", out _));
        // Codes are compared with regard to letter case.
        Assert.False(CurrencyTools.TryGetCurrencyModelWithISOCurrencySymbol("gbp", out _));
    }
}
