namespace Tovin.Foundation.Tests;

public class SlugHelperTests
{
    [Theory]
    [InlineData("  Été  à la MER - n° 2 ! ", "ete-a-la-mer-n-2")]
    [InlineData("?!", "")]
    [InlineData(null, "")]
    public void MakesSlugs(string? name, string expected) => Assert.Equal(expected, SlugHelper.ToSlug(name));
}
