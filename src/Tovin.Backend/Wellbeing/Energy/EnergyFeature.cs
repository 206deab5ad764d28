using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>The energy budget, and what a day's events leave of it.</summary>
sealed class EnergyFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => EnergyRoutes.Map(routes);
}
