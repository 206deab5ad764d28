using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>People and the links between them.</summary>
sealed class RelationshipsFeature : Feature
{
    public override void AddServices(IServiceCollection services) => services.AddScoped<Links>();

    public override void Map(IEndpointRouteBuilder routes)
    {
        RelationshipRoutes.Map(routes);
        PeopleRoutes.Map(routes);
    }

    public override Task AddSamplesAsync(Samples samples) => RelationshipSamples.AddAsync(samples);
}
