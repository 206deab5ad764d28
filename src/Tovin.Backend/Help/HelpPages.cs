using System.Text.RegularExpressions;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using static Tovin.Backend.HtmlPage;

namespace Tovin.Backend;

/// <summary>The help as a small site: all articles, those of a section, one article, and the videos. With <c>?forme=vous</c> it says "vous".</summary>
static partial class HelpPages
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/aide", ShowAll);
        routes.MapGet("/aide/{section}", ShowSection);
        routes.MapGet("/aide/{section}/{article}", ShowArticle);
        routes.MapGet("/aide/videos/{name}", GetVideo);
    }

    private static HtmlPage ShowAll(string? forme) =>
        new("Aide", string.Concat(HelpArticles.Sections.Select(section => $"<h2>{Text(section.Title)}</h2>{List(section, forme)}")));

    private static HtmlPage ShowSection(string section, string? forme) =>
        Find(section) is { } found ? new(found.Title, List(found, forme) + LinkToAll(forme)) : Missing(forme);

    private static HtmlPage ShowArticle(string section, string article, string? forme)
    {
        if (Find(section)?.Articles.FirstOrDefault(known => known.Slug == article) is not { } found)
            return Missing(forme);
        var video = found.VideoPath == "" ? "" : $"""<video src="{found.VideoPath}" controls style="max-width: 100%; max-height: 70vh"></video>""";
        var steps = string.Concat(found.Steps.Select(step => $"<li><p>{Format(step, forme)}</p></li>"));
        return new(found.Title, $"{video}<ol>{steps}</ol><p><strong>Astuce&nbsp;:</strong> {Format(found.Tip, forme)}</p>{LinkToAll(forme)}");
    }

    private static FileStreamHttpResult GetVideo(string name) => TypedResults.Stream(
        typeof(HelpPages).Assembly.GetManifestResourceStream("help/" + name) ?? throw Failure.NotFound(), "video/mp4", enableRangeProcessing: true);

    private static HelpSection? Find(string slug) => HelpArticles.Sections.FirstOrDefault(section => section.Slug == slug);

    private static HtmlPage Missing(string? forme) => new("Page introuvable", "<p>Cette page de l’aide n’existe pas.</p>" + LinkToAll(forme), 404);

    private static string List(HelpSection section, string? forme) =>
        $"<ul>{string.Concat(section.Articles.Select(article => $"<li>{Link(section.PathOf(article), article.Title, forme)}</li>"))}</ul>";

    private static string LinkToAll(string? forme) => $"<p>{Link("/aide/", "Toute l’aide", forme)}</p>";

    private static string Link(string path, string title, string? forme) =>
        $"<a href=\"{path}{(forme == "vous" ? "?forme=vous" : "")}\">{Text(title)}</a>";

    private static string Format(string markdown, string? forme) =>
        Bold().Replace(Text(forme == "vous" ? FrenchText.Vous(markdown) : FrenchText.Tu(markdown)), "<strong>$1</strong>");

    [GeneratedRegex(@"\*\*(.+?)\*\*")]
    private static partial Regex Bold();
}
