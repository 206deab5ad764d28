using System.Net;

namespace Tovin.Backend.Tests;

public class HomeTests
{
    [Fact]
    public async Task Widgets_have_a_first_set_and_an_empty_one_stays_empty()
    {
        await using var backend = await TestBackend.StartAsync();
        var caller = await backend.RegisterAsync("ida");
        Assert.Equal(6, (await caller.GetAsync("/api/me/favorites")).Body.GetProperty("widgets").GetArrayLength());

        await caller.PutAsync("/api/me/favorites", new { widgets = Array.Empty<string>() });

        Assert.Equal(0, (await caller.GetAsync("/api/me/favorites")).Body.GetProperty("widgets").GetArrayLength());
    }

    [Fact]
    public async Task Texts_come_whole_until_the_program_knows_them()
    {
        await using var backend = await TestBackend.StartAsync();
        var caller = await backend.RegisterAsync("ida");
        Assert.Equal(HttpStatusCode.NoContent, (await caller.GetAsync("/api/texts?since=2025-01-01")).Status);
        await File.WriteAllTextAsync(
            Path.Combine(backend.Folder, "texts.json"), """{"version": 3, "texts": {"Global_Ok": {"fr": "D’accord"}}}""", TestContext.Current.CancellationToken);

        var answer = (await caller.GetAsync("/api/texts?since=2025-01-01")).Body;

        Assert.Equal("D’accord", answer.GetProperty("texts").GetProperty("Global_Ok").GetProperty("fr").GetString());
        Assert.Equal(3, answer.GetProperty("version").GetInt32());
        Assert.Equal(HttpStatusCode.NoContent, (await caller.GetAsync("/api/texts?since=" + answer.GetProperty("updated_at").GetString())).Status);
    }
}
