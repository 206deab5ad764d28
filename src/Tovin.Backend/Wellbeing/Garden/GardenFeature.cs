using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>The garden, which grows with how the user has been lately.</summary>
sealed class GardenFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => GardenRoutes.Map(routes);
}
