using System.Text.RegularExpressions;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using static Tovin.Backend.HtmlPage;

namespace Tovin.Backend;

/// <summary>The help as a small site: all articles, those of a section, one article, and the videos.</summary>
static partial class HelpPages
{
    private const string LinkToAll = """<p><a href="/aide/">Toute l’aide</a></p>""";

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/aide", ShowAll);
        routes.MapGet("/aide/{section}", ShowSection);
        routes.MapGet("/aide/{section}/{article}", ShowArticle);
        routes.MapGet("/aide/videos/{name}", GetVideo);
    }

    private static HtmlPage ShowAll() =>
        new("Aide", string.Concat(HelpArticles.Sections.Select(section => $"<h2>{Text(section.Title)}</h2>{List(section)}")));

    private static HtmlPage ShowSection(string section) => Find(section) is { } found ? new(found.Title, List(found) + LinkToAll) : Missing();

    private static HtmlPage ShowArticle(string section, string article)
    {
        if (Find(section)?.Articles.FirstOrDefault(known => known.Slug == article) is not { } found)
            return Missing();
        var video = found.VideoPath == "" ? "" : $"""<video src="{found.VideoPath}" controls style="max-width: 100%; max-height: 70vh"></video>""";
        var steps = string.Concat(found.Steps.Select(step => $"<li><p>{Format(step)}</p></li>"));
        return new(found.Title, $"{video}<ol>{steps}</ol><p><strong>Astuce&nbsp;:</strong> {Format(found.Tip)}</p>{LinkToAll}");
    }

    private static FileStreamHttpResult GetVideo(string name) => TypedResults.Stream(
        typeof(HelpPages).Assembly.GetManifestResourceStream("help/" + name) ?? throw Failure.NotFound(), "video/mp4", enableRangeProcessing: true);

    private static HelpSection? Find(string slug) => HelpArticles.Sections.FirstOrDefault(section => section.Slug == slug);

    private static HtmlPage Missing() => new("Page introuvable", "<p>Cette page de l’aide n’existe pas.</p>" + LinkToAll, 404);

    private static string List(HelpSection section) =>
        $"<ul>{string.Concat(section.Articles.Select(article => $"<li><a href=\"{section.PathOf(article)}\">{Text(article.Title)}</a></li>"))}</ul>";

    private static string Format(string markdown) => Bold().Replace(Text(markdown), "<strong>$1</strong>");

    [GeneratedRegex(@"\*\*(.+?)\*\*")]
    private static partial Regex Bold();
}
