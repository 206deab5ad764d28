using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>The report of what the user did and felt, and the consent to each of its indicators.</summary>
sealed class WellnessFeature : Feature
{
    public override void AddServices(IServiceCollection services)
    {
        services.AddScoped<History>();
        services.AddScoped<Indicators>();
    }

    public override void Map(IEndpointRouteBuilder routes)
    {
        SummaryRoutes.Map(routes);
        ConsentRoutes.Map(routes);
    }

    public override Task AddSamplesAsync(Samples samples) => WellnessSamples.AddAsync(samples);
}
