using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>Texts that replace the packaged ones.</summary>
sealed class TextsFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => TextsRoutes.Map(routes);
}
