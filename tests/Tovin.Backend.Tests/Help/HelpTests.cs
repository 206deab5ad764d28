using System.Net;

namespace Tovin.Backend.Tests;

public class HelpTests(PlainBackend plain)
{
    private TestCaller Anybody => plain.Backend.Anybody;

    [Fact]
    public async Task Every_article_has_its_page_and_its_video()
    {
        var index = (await Anybody.GetAsync("/aide/")).Text;
        foreach (var topic in HelpArticles.Sections.SelectMany(section => section.Articles).SelectMany(article => article.Topics).Distinct())
        {
            var articles = await Anybody.ItemsAsync($"/api/help/topics/{topic}/articles");
            Assert.Equal(articles[0].GetRawText(), (await Anybody.GetAsync($"/api/help/topics/{topic}")).Text);
            foreach (var article in articles)
            {
                var page = article.Word("page_url")!;
                Assert.Contains(page, index);
                Assert.Contains(page, (await Anybody.GetAsync("/aide/" + article.Word("section_slug"))).Text);
                Assert.Matches(@"^[^*]*<ol>[^*]*<strong>[^*]*$", (await Anybody.GetAsync(page)).Text);
                var formal = (await Anybody.GetAsync(page + "?forme=vous")).Text;
                Assert.DoesNotMatch(@"\b([Tt]u|[Tt]on|[Tt]a|[Tt]es|toi)\b|href=""[^""?]*""", formal); // its links say "vous" too
                if (article.Word("video_url") is { Length: > 0 } video)
                    Assert.Equal(HttpStatusCode.PartialContent, (await Anybody.SendAsync(new(HttpMethod.Get, video) { Headers = { Range = new(4, 7) } })).Status);
            }
        }
    }

    [Theory]
    [InlineData("/api/help/topics/Unknown/articles", 200)]
    [InlineData("/api/help/topics/Unknown", 404)]
    [InlineData("/aide/unknown", 404)]
    [InlineData("/aide/agenda/decouvrir-tovin", 404)]
    [InlineData("/aide/videos/..%2Fvoices.json", 404)]
    public async Task Of_what_is_not_known_only_the_list_is_no_failure(string path, int status) =>
        Assert.Equal(status, await Anybody.GetAsync(path).StatusAsync());
}
