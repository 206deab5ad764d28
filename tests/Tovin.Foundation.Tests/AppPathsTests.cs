namespace Tovin.Foundation.Tests;

public class AppPathsTests
{
    [Theory]
    [InlineData("log.txt", true)]
    [InlineData("Images/../Voices/a..b.onnx", true)]
    [InlineData("../x", false)]
    [InlineData("a/../../x", false)]
    [InlineData("/etc/passwd", false)]
    [InlineData("", false)]
    [InlineData("..", false)]
    [InlineData("a/", false)]
    public void GivesOnlyFilesInsideTheFolder(string name, bool inside)
    {
        if (inside)
            Assert.StartsWith(AppPaths.data + Path.DirectorySeparatorChar, AppPaths.GetFile(AppPaths.data, name));
        else
            Assert.Throws<ArgumentException>(() => AppPaths.GetFile(AppPaths.data, name));
    }

    [Fact]
    public void IsNotFooledByANeighbourWithALongerName() =>
        Assert.Throws<ArgumentException>(() => AppPaths.GetFile(AppPaths.data, $"../{Path.GetFileName(AppPaths.data)}2/x"));
}
