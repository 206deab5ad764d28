/*
 * Checks that the guides and help articles fetched from the server keep to one form of address,
 * vous when the language is "fr" and tu when it is "ru". One test gathers the texts once, then
 * switches the language and matches the same list against two generated patterns.
 */
using System.Text.RegularExpressions;
using Avalonia.Headless.XUnit;
using Tovin.Guides;

namespace Tovin.Tests.Guides;

public sealed partial class FrenchTextTests : ProgramTest
{
    [AvaloniaFact]
    public async Task Guides_and_articles_say_tu_or_vous_as_the_user_has_just_chosen()
    {
        await OpenAsAsync();
        await app.guideService.RefreshAsync();
        var guides = app.guideService.guides!;
        var articles = new List<HelpTopic>(guides.SelectMany(guide => guide.tutos));
        foreach (var screen in Enum.GetNames<MenuId>())
            articles.AddRange(await app.helpTopics.FetchListAsync(screen, default));
        FrenchText[] texts =
        [
            .. guides.SelectMany(guide => guide.steps.Select(step => step.text).Append(guide.title).Append(guide.end)),
            .. articles.SelectMany(article => new[] { article.stepsMd, article.tipMd }),
        ];

        foreach (var (language, own, other) in new[] { ("fr", Vous(), Tu()), ("ru", Tu(), Vous()) })
        {
            L.SetLanguage(language);
            Assert.All(texts, text => Assert.DoesNotMatch(other, text));
            // More than 100 texts must hold the expected form, or a list of empty or neutral texts
            // would pass on the absence check alone.
            Assert.True(texts.Count(text => own.IsMatch(text)) > 100);
        }
    }

    /// <summary>With the imperatives that can be nothing else, or begin a sentence. "Son ton" is a tone.</summary>
    [GeneratedRegex(
        @"\b([Tt](u|e|oi|a|es|ien|ienne)|(?<!son )[Tt]on|[Aa]ppuie|[ÉéEe]cris|[Cc]hoisis|[Ff]ais|[Rr]éponds|[Rr]eviens|[Pp]arles|Va|Ouvre|Garde|Donne|Colle|Lance"
        + @"|Coche|Règle|Ajuste|Indique|Prépare|Allume|Commence|Ajoute|Essaie|Modifie|Laisse)\b|\b[Tt]’")]
    private static partial Regex Tu();

    /// <summary>
    /// Words in -ez count too: "appuyez" matches, while "chez", "assez" and both halves of
    /// "rendez-vous" do not.
    /// </summary>
    [GeneratedRegex(@"(?<!rendez-)\b([Vv]ous|[Vv]otre|[Vv]os|vôtre)\b|\b(?!rendez-vous|chez|assez)\w+ez\b")]
    private static partial Regex Vous();
}
