/*
 * Registers the services of the feeds and maps their routes.
 */
using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Calendars that are fetched from elsewhere, and each user's own for other programs.</summary>
sealed class FeedsFeature : Feature
{
    public override void AddServices(IServiceCollection services)
    {
        services.AddSingleton<SampleTimetable>();
        // One instance for the whole program, because its semaphores limit an account only if all
        // scopes share them.
        services.AddSingleton<FeedTurns>();
        // Scoped like FeedSync below, since both work on the Database of their scope.
        services.AddScoped<FeedRows>();
        services.AddScoped<FeedSync>();
        services.AddHostedService<FeedRefresh>();
    }

    public override void Map(IEndpointRouteBuilder routes)
    {
        SourceRoutes.Map(routes);
        PersonalFeedRoutes.Map(routes);
        SampleTimetable.Map(routes);
    }
}
