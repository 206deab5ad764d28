/*
 * Covers the general helpers: formatting, comparison, curve inversion, text loading, encrypted
 * files and folder listing. Some tests change state that others could see, such as the encryption
 * key or a Notes folder beside the program, and put it back in a finally block.
 */
using System.Globalization;
using Tovin.Foundation;
using Tovin.Toolbox.Curves;
using Tovin.Toolbox.Global;
using Tovin.Toolbox.Randomness;

namespace Tovin.Toolbox.Tests.Global;

public class GlobalToolsTests
{
    /// <summary>
    /// 125 seconds is 2:05 with seconds and 0:02 as hours and minutes. Hours run past 24, so 90061
    /// gives 25:01:01.
    /// </summary>
    [Theory]
    [InlineData(59, true, false, "0")]
    [InlineData(125, true, true, "2:05")]
    [InlineData(125, false, false, "0:02")]
    [InlineData(3600, true, false, "1:00")]
    [InlineData(90061, false, true, "25:01:01")]
    public void WritesDurations(uint seconds, bool trim, bool withSeconds, string expected) =>
        Assert.Equal(expected, GlobalTools.TimeToString(seconds, trim, withSeconds));

    /// <summary>
    /// The first and last names count, and endings such as "jr." or "III" are skipped. Four words
    /// instead give the first two letters of the first.
    /// </summary>
    [Theory]
    [InlineData("jean-paul dupont jr.", "JD")]
    [InlineData(" élise  Anne\u00a0Ørsted III", "ÉØ")]
    [InlineData("Cher", "C")]
    [InlineData("one two three four", "ON")]
    [InlineData("42 !", "")]
    public void FindsInitials(string name, string expected) => Assert.Equal(expected, GlobalTools.GetInitials(name));

    /// <summary>
    /// Halves go to the even neighbour: 150.5 gives 150 and 151.5 gives 152.
    /// </summary>
    [Theory]
    [InlineData(150.5f, 2, "150")]
    [InlineData(151.5f, 2, "152")]
    [InlineData(100, 2, "100,0")]
    [InlineData(12.34f, 0, "12")]
    [InlineData(10, 2, "10,00")]
    public void LargerNumbersGetFewerDecimals(float value, int digits, string expected)
    {
        CultureInfo.CurrentCulture = new CultureInfo("fr-FR");
        Assert.Equal(expected, GlobalTools.ConvertValueToString(value, digits));
    }

    [Fact]
    public void ComparesAndRounds()
    {
        // Rounds up to a power of two, and (1 << 24) + 1 is the first integer that single
        // precision cannot hold.
        Assert.Equal([0, 1, 8, 1024, 1 << 25], new[] { 0, 1, 8, 1000, (1 << 24) + 1 }.Select(GlobalTools.GetNearestPow2));
        Assert.True(GlobalTools.AreSimilars(1000f, 1000.0005f));
        Assert.False(GlobalTools.AreSimilars(0f, null));
        // Order and the number of repeats do not matter, but the lengths must agree.
        Assert.True(GlobalTools.AreSimilars(["x", "x", "y"], ["y", "y", "x"]));
        Assert.False(GlobalTools.AreSimilars(["x"], ["x", "x"]));
        GlobalTools.ConvertTime(93784, out var days, out var hours, out var minutes, out var seconds);
        Assert.Equal((1u, 2u, 3u, 4u), (days, hours, minutes, seconds));
    }

    [Fact]
    public void InvertsCurves()
    {
        // Slopes 0 and 2 make this curve exactly t², so the value 136, at 0.36 of its range,
        // inverts to 0.6.
        var square = new KeyFrameEasing(new(0, 0, 0), new(1, 1, 2));

        Assert.Equal(0.6f, GlobalTools.ComputeRatioFromCurvedValues(square, 100, 200, 136, 20), 0.001f);
        Assert.Equal(1, GlobalTools.ComputeRatioFromCurvedValues(square, 100, 200, 250, 20));
        Assert.Equal(0.36f, GlobalTools.ComputeRatioFromCurvedValues(null, 100, 200, 136, 20));
        Assert.Equal(0, GlobalTools.ComputeRatioFromCurvedValues(null, 5, 5, 5, 20));
        Assert.Equal(3, GlobalTools.Convert0To1CurveValueIntoNewInterval(square, 10, 0.6f));
        // This curve ends at time 2 instead of 1, and the answer is -1.
        Assert.Equal(-1, GlobalTools.Convert0To1CurveValueIntoNewInterval(new(new(0, 0, 0), new(2, 1, 0)), 10, 0.6f));
    }

    [Fact]
    public void AnInstalledTextWinsOverThePackagedOne()
    {
        Assert.Equal("premier", GlobalTools.LoadTextFile("Notes/first.any", "txt"));
        Assert.Null(GlobalTools.LoadTextFile("Notes/fir", "txt"));
        // Each text is followed by a line break. Once the installed folder exists it replaces the
        // packaged one entirely, so "second" is missing from the later result.
        Assert.Equal("premier\nsecond\n", GlobalTools.LoadAllTextFile("Notes/*", "*.txt"));
        Assert.Equal("second"u8, GlobalTools.LoadBinaryFile("Notes/second one", ".txt")!);

        var installed = Directory.CreateDirectory(Path.Combine(AppContext.BaseDirectory, "Notes"));
        try
        {
            File.WriteAllText(Path.Combine(installed.FullName, "first.txt"), "\uFEFFinstalled");
            Assert.Equal("installed", GlobalTools.LoadTextFile("Notes/first", "txt"));
            Assert.Equal("installed\n", GlobalTools.LoadAllTextFile("Notes", "*.txt"));
        }
        finally
        {
            installed.Delete(recursive: true);
        }
    }

    [Fact]
    public void EncryptedTextsNeedAKey()
    {
        var (file, key) = (AppPaths.GetFile(AppPaths.cache, "masked"), RC4.RC4_KEY);
        try
        {
            RC4.RC4_KEY = "test-key";
            GlobalTools.SaveEncryptedTextFile(file, "\uFEFFété");
            Assert.Equal("été", GlobalTools.LoadEncryptedTextFile("Notes/masked"));

            RC4.RC4_KEY = null;
            Assert.Throws<InvalidOperationException>(() => GlobalTools.SaveEncryptedTextFile(file, "lost"));
            Assert.Null(GlobalTools.LoadEncryptedTextFile("Notes/masked"));
            // The failed save must leave the file as it was, and its bytes equal the packaged
            // ones, so encrypting the same text with the same key gives the same result.
            Assert.Equal(GlobalTools.LoadBinaryFile("Notes/masked", ".enc"), File.ReadAllBytes(file));
        }
        finally
        {
            RC4.RC4_KEY = key;
        }
    }

    [Fact]
    public void WalksFoldersLevelByLevelAndNotInCircles()
    {
        var root = Path.Combine(AppPaths.cache, "Resources");
        foreach (var name in new[] { "a/b/deep.txt", "z/near.txt", "top.txt", "top.txt.meta" })
            File.WriteAllText(AppPaths.GetFile(root, name), "");
        // The link points back to the root, so a walk that followed it blindly would not end.
        if (!OperatingSystem.IsWindows())
            Directory.CreateSymbolicLink(Path.Combine(root, "a/up"), root);

        // Shallow files come first, whatever their folder's name. Without a pattern .meta files
        // are left out, but asking for them by pattern returns them.
        Assert.Equal(["/top.txt", "/z/near.txt", "/a/b/deep.txt"], GlobalTools.GetFiles(root, null, bFromResources: true));
        Assert.Equal([Path.Combine(root, "top.txt.meta")], GlobalTools.GetFiles(root, "*.meta"));
        Assert.Empty(GlobalTools.GetFiles(Path.Combine(root, "missing")));
    }
}
