using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Uploaded files.</summary>
sealed class MediaFeature : Feature
{
    public override void AddServices(IServiceCollection services) => services.AddScoped<MediaStore>();

    public override void Map(IEndpointRouteBuilder routes) => MediaRoutes.Map(routes);
}
