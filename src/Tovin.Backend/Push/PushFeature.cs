using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>The devices that take pushes.</summary>
sealed class PushFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => PushRoutes.Map(routes);
}
