using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>What a program asks before anything else.</summary>
sealed class StartupFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => StartupRoutes.Map(routes);

    public override Task CleanAsync(IServiceProvider services, DateTime now, CancellationToken cancellationToken)
    {
        Schema.EraseOldCopies(services.GetRequiredService<DataFolder>(), now);
        return Task.CompletedTask;
    }
}
