using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>The widgets of the home screen and what is done with them.</summary>
sealed class HomeFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => HomeRoutes.Map(routes);

    public override Task AddSamplesAsync(Samples samples) => HomeSamples.AddAsync(samples);
}
