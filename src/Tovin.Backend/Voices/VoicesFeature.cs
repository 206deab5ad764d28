using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Voices with which the program speaks for its user.</summary>
sealed class VoicesFeature : Feature
{
    public override void AddServices(IServiceCollection services) => services.AddSingleton<VoiceFolders>().AddSingleton<Speech>();

    public override void Map(IEndpointRouteBuilder routes) => VoiceRoutes.Map(routes);
}
