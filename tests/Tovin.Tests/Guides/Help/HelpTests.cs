/*
 * Tests the help articles from the text to the screen: how their markdown is drawn, whether they
 * name real labels of the program, when the help button shows, how long answers are kept and which
 * pages open. Most tests sign in through OpenAsAsync and use the real server's answers. Where a
 * failure is wanted, server cuts, refuses, holds or replaces the calls named by Help, and Mend or
 * Release lets them through again.
 */
using System.Text.Json.Nodes;
using Avalonia.Controls;
using Avalonia.Controls.Documents;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.LogicalTree;
using Avalonia.Media;
using Avalonia.Platform;
using Tovin.Guides;
using Tovin.Social;

namespace Tovin.Tests;

/// <summary>Help buttons, bubbles and the list of articles, against the real server.</summary>
public sealed class HelpTests : ProgramTest
{
    private const string Help = "GET /api/help";

    /// <summary>
    /// In the expected text "|" parts the text blocks and brackets mark semi-bold runs. "Un", two
    /// blank lines and "Deux" give "Un|||Deux", while blank lines at the start are dropped. "12)"
    /// becomes a block of its own, "[12.]"; "-collé" has no space after its dash and stays plain,
    /// as do an unclosed "**", tags and links.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("\r\n\r\nUn\r\n\r\n\r\nDeux  ", "Un|||Deux")]
    [InlineData("  12) Un **mot** et **deux**", "[12.]|Un [mot] et [deux]")]
    [InlineData("-collé\n* point\n**seul", "-collé|•|point|**seul")]
    [InlineData("**<i>** <color=Alert>[lien](file:///x)", "[<i>] <color=Alert>[lien](file:///x)")]
    public void Markdown_makes_bold_words_and_lists_and_nothing_else(string markdown, string expected)
    {
        var labels = HelpMarkdown.ToRichText(markdown).GetLogicalDescendants().OfType<TextBlock>();
        Assert.Equal(expected, string.Join('|', labels.Select(label => string.Concat(label.Inlines!.Cast<Run>().Select(Mark)))));

        static string? Mark(Run run) => run.FontWeight == FontWeight.SemiBold ? $"[{run.Text}]" : run.Text;
    }

    [AvaloniaTheory]
    [InlineData("ru")]
    [InlineData("fr")]
    public async Task A_screen_with_a_guide_has_an_article_and_the_bold_words_of_articles_are_labels_of_the_program(string language)
    {
        await OpenAsAsync();
        L.SetLanguage(language);
        await app.guideService.RefreshAsync();
        // The labels come from the program's own text files in the chosen language, cut at the
        // first colon or bracket: "Durée : 5 min" would give "Durée".
        var labels = AssetLoader.GetAssets(new Uri("avares://Tovin/Assets/Texts"), null).Where(file => file.AbsolutePath.EndsWith(".json"))
            .SelectMany(file => JsonNode.Parse(AssetLoader.Open(file))!.AsObject())
            .Select(text => $"{text.Value![language]}".Split([':', '('])[0].Trim()) // without the value that follows
            .Concat(["+", "112", "114"]).ToHashSet();
        foreach (var screen in Enum.GetNames<MenuId>())
        {
            var articles = await app.helpTopics.FetchListAsync(screen, default);
            // The guide of a screen is offered from its help popup, so a screen with a guide but
            // no article would hide it.
            Assert.True(articles.Count > 0 || app.guideService.Find(screen) == null, $"No help button leads to the guide of {screen}");
            // Split at "**", the pieces with odd numbers are the bold ones: "Touche **Ok** ici"
            // gives "Ok" at index 1.
            var bold = articles.SelectMany(article => (article.stepsMd + article.tipMd).Split("**").Where((_, index) => index % 2 == 1));
            Assert.Empty(bold.Except(labels));
        }
    }

    [AvaloniaFact]
    public async Task The_button_shows_where_there_is_an_article_and_tries_again_after_a_failure()
    {
        await OpenAsAsync();
        // This screen has no article, so the button stays away although the server answers well.
        await app.menuManager.StartOverAsync(MenuId.MenuWidgetCalmMeDown);
        await stage.SettleAsync();
        Assert.False(Sees("MenuHelpButton_Name"));

        // Items that are not a list count as a failure, not as an empty answer.
        server.Answer(Help, """{"items": 3}""");
        await app.menuManager.StartOverAsync(MenuId.MenuWidgetTimeTimer);
        await stage.SettleAsync();
        Assert.False(Sees("MenuHelpButton_Name"));
        server.Mend();
        // A failure is remembered for a minute; after 65 seconds the button asks again by itself,
        // without the screen being reopened.
        await PassAsync(TimeSpan.FromSeconds(65));
        await UntilAsync(() => Sees("MenuHelpButton_Name"));

        await PressAsync("MenuHelpButton_Name");
        await PressAsync("Voir le temps qui reste");
        L.SetLanguage("fr");
        await PressAsync("PopupHelpTopics_Site");
        // The article was opened before the switch to "fr", the site after it, and only the second
        // address carries the form of address.
        Assert.Equal(["/aide/organisation/lancer-le-minuteur", "/aide/organisation?forme=vous"], opened.Select(address => address.PathAndQuery));
        await PressAsync("PopupHelpTopics_Guide");
        await SeeAsync("Guide_Skip");
        Assert.Null(app.popupManager.topPopup);
    }

    /// <summary>
    /// An answer is kept for 1800 seconds and a failure for 60, each tried one second before and
    /// after. The list is fetched at 0, still kept at 1799 and asked for again at 1801. That call
    /// fails, so nothing is asked at 1860, but again at 1862.
    /// </summary>
    [AvaloniaFact]
    public async Task Answers_and_failures_are_remembered_each_for_its_time()
    {
        await OpenAsAsync();
        var help = app.helpTopics;
        Assert.Equal((2, 1), await ListAfterAsync(0));
        Assert.Equal((2, 0), await ListAfterAsync(1799));
        Assert.Null(await help.FetchAsync("Unknown", default));
        server.Refuse(Help, 500);
        // A failed refresh still gives the two old articles.
        Assert.Equal((2, 1), await ListAfterAsync(2));
        Assert.Null(await help.FetchAsync("MenuHome", default));
        Assert.Equal((2, 0), await ListAfterAsync(59));
        Assert.True(help.TryGetCached("MenuHome", out _));
        Assert.Equal((2, 1), await ListAfterAsync(2));
        // The failed "MenuHome" topic has run out after 61 seconds. "Unknown" was a real answer of
        // "nothing", given before the refusals, and is kept for the longer time.
        Assert.Equal((false, true), (help.TryGetCached("MenuHome", out _), help.TryGetCached("Unknown", out _)));

        // Calls are forgotten after the time has passed, so only those of this fetch are counted.
        async Task<(int Articles, int Calls)> ListAfterAsync(int seconds)
        {
            await PassAsync(TimeSpan.FromSeconds(seconds));
            server.ForgetCalls();
            return ((await help.FetchListAsync("MenuHome", default)).Count, server.Calls(Help).Count);
        }
    }

    [AvaloniaFact]
    public async Task Articles_can_be_asked_for_again_and_only_web_pages_open()
    {
        await OpenAsAsync();
        server.Cut(Help);
        app.popupManager.OpenPopup<PopupHelpTopics>().Init("MenuHome");
        await SeeAsync("PopupHelpTopics_Empty");
        server.Answer(Help, """
            {"items": [7, {"title": "Fichier", "page_url": "file:///etc/passwd"}, {"title": "Sans page", "page_url": null},
                {"title": "Autre hôte", "page_url": "@example.org/"}, {"title": "Dehors", "page_url": "https://example.org/a"}]}
            """);
        await PressAsync("Global_Retry");
        foreach (var row in new[] { "Fichier", "Autre hôte", "Dehors" })
            await PressAsync(row);
        Assert.False(Sees("Sans page"));
        var own = WebServiceBase.URL_BASE;
        // The first two addresses are not full web addresses and end on the program's own host;
        // only the https one leaves it. An item without a page gets no row.
        Assert.Equal([own, own, "https://example.org"], opened.Select(address => address.GetLeftPart(UriPartial.Authority)));
    }

    [AvaloniaFact]
    public async Task A_bubble_explains_at_once_and_offers_the_video_of_an_article_that_has_one()
    {
        await OpenAsAsync();
        app.popupManager.OpenPopup<PopupInviteReferent>();
        await PressAsync("HelpBubble_InviteReferent_Title");
        await SeeAsync("HelpBubble_InviteReferent_Body");
        await stage.SettleAsync();
        // This bubble's article has no video, so no button may be offered.
        Assert.False(Sees("HelpBubble_WatchVideo"));
        PressKey(PhysicalKey.Escape);
        PressKey(PhysicalKey.Escape);

        await app.menuManager.StartOverAsync(MenuId.MenuWidgetMyEnergy);
        // The answer is held back to show that the bubble opens without it; the video's button
        // joins the open bubble after the release.
        server.Hold(Help + "/topics/EnergyLimits");
        await PressAsync("HelpBubble_EnergyLimits_Title");
        var message = await SeeAsync<PopupInfo>();
        server.Release();
        await PressAsync("Voir le tuto vidéo · 30");
        await SeeAsync<PopupHelpVideo>();
        Assert.False(message.isOpen);
    }
}
