/*
 * Registers the push channels and their routes, and clears out pushes whose time is over.
 */
using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>The devices that take pushes, and the channel on which they get them.</summary>
sealed class PushFeature : Feature
{
    public override void AddServices(IServiceCollection services)
    {
        services.AddSingleton<PushChannels>();
        // Hands the host the same singleton that others wake; a second instance would run its
        // rounds without their connections.
        services.AddHostedService(provider => provider.GetRequiredService<PushChannels>());
    }

    public override void Map(IEndpointRouteBuilder routes) => PushRoutes.Map(routes);

    /// <summary>
    /// The exact opposite of the EndsAt test in a round, so nothing still due is erased.
    /// </summary>
    public override Task CleanAsync(IServiceProvider services, DateTime now, CancellationToken cancellationToken) =>
        services.GetRequiredService<Database>().WaitingPushes.Where(push => push.EndsAt <= now).DeleteInTurnsAsync(cancellationToken);
}
