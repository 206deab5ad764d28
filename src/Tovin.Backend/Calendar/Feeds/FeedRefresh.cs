using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>
/// Fetches each feed when its hour is over, also the hours in which the back-end did not run. A few at a time, and no host
/// keeps the others waiting: what a silent one leaves undone comes first the next time.
/// </summary>
sealed class FeedRefresh(IServiceScopeFactory scopes, TimeProvider time, ILogger<FeedRefresh> logger) : BackgroundService
{
    private const int HostsAtOnce = 8;
    private const int FeedsOfHostAtOnce = 4;

    private static readonly TimeSpan TimeForHost = FeedSync.Rhythm / 2;

    protected override async Task ExecuteAsync(CancellationToken stoppingToken)
    {
        using var timer = new PeriodicTimer(FeedSync.Rhythm, time);
        do
        {
            await TryAsync(async services =>
            {
                var due = await FindDueAsync(services.GetRequiredService<Database>(), stoppingToken);
                await Parallel.ForEachAsync(due.GroupBy(feed => HostOf(feed.Url), feed => feed.Id), With(HostsAtOnce, stoppingToken), RefreshHostAsync);
            });
        }
        while (await timer.WaitForNextTickAsync(stoppingToken));
    }

    private async ValueTask RefreshHostAsync(IEnumerable<int> ids, CancellationToken stopping)
    {
        var end = time.GetUtcNow() + TimeForHost;
        await Parallel.ForEachAsync(ids.TakeWhile(_ => time.GetUtcNow() < end), With(FeedsOfHostAtOnce, stopping), async (id, stop) =>
            await TryAsync(services => services.GetRequiredService<FeedSync>().RefreshAsync(id, FeedWork.FetchByClock, stop)));
    }

    /// <summary>Longest overdue first. A time that lies too far ahead was set while the clock was.</summary>
    private async Task<List<(int Id, string Url)>> FindDueAsync(Database db, CancellationToken stopping)
    {
        var now = time.GetUtcNow().UtcDateTime;
        var (soon, never) = (now + (FeedSync.Rhythm / 2), now + (FeedSync.Rhythm * 1.5)); // rather early than a whole round late
        var due = await db.CalendarSources
            .Where(source => source.Enabled && (source.NextSyncAt <= soon || source.NextSyncAt > never))
            .Where(source => db.Accounts.Any(account => account.Id == source.AccountId))
            .OrderBy(source => source.NextSyncAt).Select(source => new { source.Id, source.Url }).ToListAsync(stopping);
        return due.ConvertAll(source => (source.Id, source.Url));
    }

    private static string HostOf(string url) => Uri.TryCreate(url, UriKind.Absolute, out var address) ? address.Host : "";

    private static ParallelOptions With(int atOnce, CancellationToken stopping) => new() { MaxDegreeOfParallelism = atOnce, CancellationToken = stopping };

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
