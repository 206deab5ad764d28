namespace Tovin.Backend.Tests;

public class UsefulAppTests(PlainBackend plain, SampleBackend samples)
{
    [Fact]
    public async Task Everybody_gets_all_themes_even_empty_ones()
    {
        const string Path = "/api/useful-apps?platform=android";
        Assert.Equal("""{"widgets":{"care":[],"infos":[],"orga":[],"understand":[]}}""", (await plain.Backend.Anybody.GetAsync(Path)).Text);

        foreach (var theme in (await samples.Backend.Anybody.GetAsync(Path)).Body.GetProperty("widgets").EnumerateObject())
        {
            var icon = await samples.Backend.Anybody.GetAsync(theme.Value[0].GetProperty("icon_url").GetString()!);
            Assert.Equal("image/png", icon.Headers.ContentType?.MediaType);
        }
    }
}
