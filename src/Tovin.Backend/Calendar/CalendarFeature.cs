/*
 * Registers the calendar's services once per scope, since they work on the scoped data of one
 * request, and leaves each group of routes to map itself. Sample data comes from CalendarSamples,
 * which drives these same services.
 */
using Microsoft.AspNetCore.Routing;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>Events, their series, annotations and reminders.</summary>
sealed class CalendarFeature : Feature
{
    public override void AddServices(IServiceCollection services)
    {
        services.AddScoped<SeriesRows>();
        services.AddScoped<EventReader>();
        services.AddScoped<EventEditor>();
        services.AddScoped<Annotations>();
    }

    public override void Map(IEndpointRouteBuilder routes)
    {
        EventRoutes.Map(routes);
        AnnotationRoutes.Map(routes);
        ReminderRoutes.Map(routes);
    }

    public override Task AddSamplesAsync(Samples samples) => CalendarSamples.AddAsync(samples);
}
