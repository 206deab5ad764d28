using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>Universities with their campuses and documents.</summary>
sealed class EstablishmentsFeature : Feature
{
    public override void Map(IEndpointRouteBuilder routes) => EstablishmentRoutes.Map(routes);

    public override Task AddSamplesAsync(Samples samples) => EstablishmentSamples.AddAsync(samples);
}
