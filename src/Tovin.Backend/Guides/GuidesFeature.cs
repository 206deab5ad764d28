using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>A tour that the program plays over its screens.</summary>
/// <param name="Triggers">The names of the screens and popups that start it.</param>
/// <param name="HelpTopic">The topic whose first article is offered at the end.</param>
sealed record Guide(string Id, string[] Triggers, string Title, GuideStep[] Steps, string End, string HelpTopic = "");

/// <param name="Anchor">The name under which the program knows what the step points at.</param>
/// <param name="Optional">Its target is there only for some users, so it is not waited for.</param>
sealed record GuideStep(string Anchor, string Advance, string Text, bool Optional = false)
{
    public string Key => Anchor;
}

/// <summary>The guides, the same for everybody. None is a draft, so asking for drafts changes nothing.</summary>
sealed class GuidesFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => routes.MapGet("/api/app-guides", GetAll).AllowAnonymous();

    internal sealed record GuideAnswer(string Id, string[] Triggers, string Title, GuideStep[] Steps, string End, List<HelpTopic> Tutos);

    internal sealed record GuidesAnswer(List<GuideAnswer> Items);

    private static GuidesAnswer GetAll() => new([.. GuideCatalogue.All.Select(Describe)]);

    private static GuideAnswer Describe(Guide guide) =>
        new(guide.Id, guide.Triggers, guide.Title, guide.Steps, guide.End, [.. HelpArticles.Of(guide.HelpTopic).Take(1)]);
}
