using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>What the server tells its users of its own accord.</summary>
sealed class NotificationsFeature : Feature
{
    public override void AddServices(IServiceCollection services)
    {
        services.AddScoped<Notifier>();
        services.AddHostedService<ReminderClock>();
    }

    public override void Map(IEndpointRouteBuilder routes) => NotificationRoutes.Map(routes);

    public override Task AddSamplesAsync(Samples samples) => NotificationSamples.AddAsync(samples);

    public override Task CleanAsync(IServiceProvider services, DateTime now, CancellationToken cancellationToken)
    {
        services.GetRequiredService<OutboxFolder>().EraseOld();
        return services.GetRequiredService<Database>().SentReminders.Where(sent => sent.Start < now.AddDays(-1)).ExecuteDeleteAsync(cancellationToken);
    }
}
