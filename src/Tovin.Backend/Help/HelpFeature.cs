using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>The articles of the help, for the program and as pages for a browser. They are open to everybody.</summary>
sealed class HelpFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/help/topics/{topic}", GetFirst).AllowAnonymous();
        routes.MapGet("/api/help/topics/{topic}/articles", GetAll).AllowAnonymous();
        HelpPages.Map(routes);
    }

    internal sealed record ArticlesAnswer(List<HelpTopic> Items);

    private static HelpTopic GetFirst(string topic) => HelpArticles.Of(topic).FirstOrDefault() ?? throw Failure.NotFound();

    private static ArticlesAnswer GetAll(string topic) => new(HelpArticles.Of(topic));
}
