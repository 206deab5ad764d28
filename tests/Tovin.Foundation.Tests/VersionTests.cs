namespace Tovin.Foundation.Tests;

public class VersionTests
{
    [Theory]
    [InlineData("1.10", "1.9", -1)]
    [InlineData("1.9", "1.10.1", 1)]
    [InlineData("1.0.0", "1", 0)]
    [InlineData("1.x", "1.0", 0)]
    public void ComparesVersionsByNumber(string a, string b, int expected) => Assert.Equal(expected, Version.CompareVersions(a, b));

    [Fact]
    public void KnowsItsBuild()
    {
        Assert.Matches(@"^\d+(\.\d+)+$", Version.GetVersionNumber());
        Assert.Matches(@"^\d{4}/\d\d/\d\d \d\d:\d\d$", Version.GetDate());
    }

    [Fact]
    public void WritesAVersionTextOfTheSameForm()
    {
        var before = Environment.CurrentDirectory;
        Environment.CurrentDirectory = TestFolder.Path;
        try
        {
            Version.WriteVersion("2.10");
            Assert.Matches(@"^2\.10 \d{4}/\d\d/\d\d \d\d:\d\d$", File.ReadAllText("Assets/Resources/Version.txt"));
        }
        finally
        {
            Environment.CurrentDirectory = before;
        }
    }
}
