using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>What a program asks before anything else.</summary>
sealed class StartupFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => StartupRoutes.Map(routes);
}
