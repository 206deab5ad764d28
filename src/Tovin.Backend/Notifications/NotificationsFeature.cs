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

    public override async Task CleanAsync(IServiceProvider services, DateTime now, CancellationToken cancellationToken)
    {
        services.GetRequiredService<OutboxFolder>().EraseOld();
        var db = services.GetRequiredService<Database>();
        await db.SentReminders.Where(sent => sent.Start < now.AddDays(-1)).ExecuteDeleteAsync(cancellationToken);
        // What named an account that is erased by now. Nothing is "not in" an empty table too. Writers do not wait for the search.
        var gone = await db.Database.SqlQuery<int>($"""
            SELECT Id AS Value FROM Notifications
            WHERE (Data ->> 'alert_id' IS NOT NULL AND Data ->> 'alert_id' NOT IN (SELECT CAST(Id AS TEXT) FROM Alerts))
                OR (Data ->> 'user_id' IS NOT NULL AND Data ->> 'user_id' NOT IN (SELECT CAST(Id AS TEXT) FROM Accounts))
            """).ToListAsync(cancellationToken);
        await db.Notifications.Where(notification => EF.Parameter(gone).Contains(notification.Id)).DeleteInTurnsAsync(cancellationToken);
    }
}
