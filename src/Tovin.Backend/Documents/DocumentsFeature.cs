/*
 * Registers the services, routes and samples of the documents; DocumentEditor is scoped, so that
 * it shares the request's Database, and its transaction, with the filter around its route.
 */
using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Files, links and texts that users keep at hand.</summary>
sealed class DocumentsFeature : Feature
{
    public override void AddServices(IServiceCollection services) => services.AddScoped<DocumentEditor>().AddSingleton<LinkPreviews>();

    public override void Map(IEndpointRouteBuilder routes) => DocumentRoutes.Map(routes);

    public override Task AddSamplesAsync(Samples samples) => DocumentSamples.AddAsync(samples);
}
