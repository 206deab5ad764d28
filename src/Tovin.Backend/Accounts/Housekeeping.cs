using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>
/// Erases what has had its time, at the start and each hour. The first round also makes the model of the database,
/// so that the first caller does not wait for it.
/// </summary>
sealed class Housekeeping(IServiceScopeFactory scopes, TimeProvider time, ILogger<Housekeeping> logger) : BackgroundService
{
    private static readonly TimeSpan DeletedLife = TimeSpan.FromDays(30);

    protected override async Task ExecuteAsync(CancellationToken stoppingToken)
    {
        using var timer = new PeriodicTimer(TimeSpan.FromHours(1), time);
        do
        {
            try
            {
                await using var scope = scopes.CreateAsyncScope();
                await CleanAsync(scope.ServiceProvider.GetRequiredService<Database>(), scope.ServiceProvider.GetRequiredService<MediaStore>(), stoppingToken);
            }
            catch (Exception e) when (e is not OperationCanceledException)
            {
                logger.LogError(e, "Housekeeping failed");
            }
        }
        while (await timer.WaitForNextTickAsync(stoppingToken));
    }

    private async Task CleanAsync(Database db, MediaStore media, CancellationToken cancellationToken)
    {
        var now = time.GetUtcNow().UtcDateTime;
        await db.AccessTokens.Where(token => token.EndsAt <= now).ExecuteDeleteAsync(cancellationToken);
        await db.MailLinks.Where(link => link.EndsAt <= now).ExecuteDeleteAsync(cancellationToken);
        await db.Sessions.Where(session => session.UsedAt < now - Sessions.UnusedLife).ExecuteDeleteAsync(cancellationToken);

        var deleted = db.Accounts.IgnoreQueryFilters().Where(account => account.DeletedAt < now - DeletedLife);
        foreach (var id in await deleted.Select(account => account.Id).ToListAsync(cancellationToken))
        {
            await media.DeleteOfAsync(id);
            await db.Accounts.IgnoreQueryFilters().Where(account => account.Id == id).ExecuteDeleteAsync(cancellationToken);
        }
    }
}
