/*
 * Ties the tags into the backend by registering EventTags, which the route handlers take as a
 * parameter, and passing routes and samples on.
 */
using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Tags of events, in categories.</summary>
sealed class TagsFeature : Feature
{
    public override void AddServices(IServiceCollection services) => services.AddScoped<EventTags>();

    public override void Map(IEndpointRouteBuilder routes) => TagRoutes.Map(routes);

    public override Task AddSamplesAsync(Samples samples) => TagSamples.AddAsync(samples);
}
