using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>A tour that the program plays over its screens.</summary>
/// <param name="Triggers">The names of the screens and popups that start it.</param>
/// <param name="HelpTopic">The topic whose first article is offered at the end.</param>
sealed record Guide(string Id, string[] Triggers, string Title, GuideStep[] Steps, string End, string HelpTopic = "");

/// <param name="Anchor">The name under which the program knows what the step points at.</param>
/// <param name="Optional">Its target is there only for some users, so it is not waited for.</param>
sealed record GuideStep(string Anchor, string Advance, string Text, bool Optional = false);

/// <summary>The guides, the same for everybody: the program chooses the form of address. None is a draft, so asking for drafts changes nothing.</summary>
sealed class GuidesFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => routes.MapGet("/api/app-guides", GetAll).AllowAnonymous();

    internal sealed record StepAnswer(string Key, string Anchor, string Advance, string Text, string TextVous, bool Optional);

    internal sealed record GuideAnswer(
        string Id, string[] Triggers, string Title, string TitleVous, List<StepAnswer> Steps, string End, string EndVous, List<HelpTopic> Tutos);

    internal sealed record GuidesAnswer(List<GuideAnswer> Items);

    private static GuidesAnswer GetAll() => new([.. GuideCatalogue.All.Select(Describe)]);

    private static GuideAnswer Describe(Guide guide) => new(
        guide.Id,
        guide.Triggers,
        FrenchText.Tu(guide.Title),
        FrenchText.Vous(guide.Title),
        [.. guide.Steps.Select(Describe)],
        FrenchText.Tu(guide.End),
        FrenchText.Vous(guide.End),
        [.. HelpArticles.Of(guide.HelpTopic).Take(1)]);

    private static StepAnswer Describe(GuideStep step) =>
        new(step.Anchor, step.Anchor, step.Advance, FrenchText.Tu(step.Text), FrenchText.Vous(step.Text), step.Optional);
}
