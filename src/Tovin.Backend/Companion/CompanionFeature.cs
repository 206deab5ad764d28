using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Talks about a period of the user's life, and their syntheses. The companion follows rules; it is no language model.</summary>
sealed class CompanionFeature : Feature
{
    public override void AddServices(IServiceCollection services)
    {
        services.AddScoped<Companion>();
        services.AddScoped<Orders>();
        services.AddScoped<AgendaActions>();
    }

    public override void Map(IEndpointRouteBuilder routes)
    {
        CompanionPrefsRoutes.Map(routes);
        CompanionSessionRoutes.Map(routes);
        CompanionMessageRoutes.Map(routes);
        SynthesisRoutes.Map(routes);
    }

    public override Task AddSamplesAsync(Samples samples) => CompanionSamples.AddAsync(samples);
}
