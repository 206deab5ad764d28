using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>Fetches each feed when its hour is over, also the hours in which the back-end did not run.</summary>
sealed class FeedRefresh(IServiceScopeFactory scopes, TimeProvider time, ILogger<FeedRefresh> logger) : BackgroundService
{
    private static readonly TimeSpan Rhythm = TimeSpan.FromHours(1);

    protected override async Task ExecuteAsync(CancellationToken stoppingToken)
    {
        using var timer = new PeriodicTimer(Rhythm, time);
        do
        {
            await TryAsync(async services =>
            {
                foreach (var id in await FindDueAsync(services.GetRequiredService<Database>(), stoppingToken))
                    await TryAsync(own => own.GetRequiredService<FeedSync>().RefreshAsync(id, stoppingToken));
            });
        }
        while (await timer.WaitForNextTickAsync(stoppingToken));
    }

    private Task<List<int>> FindDueAsync(Database db, CancellationToken stopping)
    {
        var soon = time.GetUtcNow().UtcDateTime + (Rhythm / 2); // rather early than a whole round late
        return db.CalendarSources
            .Where(source => source.Enabled && source.NextSyncAt <= soon && db.Accounts.Any(account => account.Id == source.AccountId))
            .Select(source => source.Id).ToListAsync(stopping);
    }

    private async Task TryAsync(Func<IServiceProvider, Task> act)
    {
        await using var scope = scopes.CreateAsyncScope();
        try
        {
            await act(scope.ServiceProvider);
        }
        catch (Failure)
        {
            // The source keeps it, for its owner to see.
        }
        catch (Exception e) when (e is not OperationCanceledException)
        {
            logger.LogError(e, "Feeds could not be refreshed");
        }
    }
}
