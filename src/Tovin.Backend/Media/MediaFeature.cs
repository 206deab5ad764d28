/*
 * Registers the file store and its download route, and on cleaning sweeps away stored files that
 * no row names.
 */
using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Uploaded files.</summary>
sealed class MediaFeature : Feature
{
    /// <summary>
    /// Scoped, so that each request has its own store, whose disposal deletes the files it touched
    /// that have no row.
    /// </summary>
    public override void AddServices(IServiceCollection services) => services.AddScoped<MediaStore>();

    public override void Map(IEndpointRouteBuilder routes) => MediaRoutes.Map(routes);

    public override async Task CleanAsync(IServiceProvider services, DateTime now, CancellationToken cancellationToken)
    {
        await services.GetRequiredService<MediaStore>().SweepAsync();
        await services.GetRequiredService<DataFolder>().Reserve.RestoreAsync(services.GetRequiredService<Database>());
    }
}
