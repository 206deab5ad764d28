/*
 * Downloads a feed, reads it and stores the differences with its source. RefreshAsync looks up the
 * source and passes the result of FetchAsync to StoreAsync; a Failure on the way is counted by
 * CountAsync and thrown on. FeedTurns limits the work of each account, and database turns keep
 * each write short. As the user may change the source between these steps, FindAsync checks before
 * each write that it is still enabled and has the address that was asked for.
 */
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A feed that was fetched from an address, with the one behind the last redirect.</summary>
sealed record FetchedFeed(string Url, string EffectiveUrl, FeedFile File);

/// <summary>Fetches feeds and brings their sources up to date. Call it outside transactions: a slow or long feed must keep nobody waiting.</summary>
sealed class FeedSync(Database db, OutsideAddresses outside, SampleTimetable timetable, FeedRows rows, FeedTurns turns, Notifier notifier, TimeProvider time)
{
    public static readonly TimeSpan Rhythm = TimeSpan.FromHours(1);

    private const int MaxBytes = 10_000_000;
    /// <summary>
    /// Both limits must be reached: hourly failures make ten tries within a day, but the source
    /// stays on until seven days have passed since the first.
    /// </summary>
    private const int TriesBeforePause = 10;
    private static readonly TimeSpan TimeBeforePause = TimeSpan.FromDays(7);
    /// <summary>
    /// With the 8 seconds for reading this makes 28, just below the 30 after which a program gives
    /// up. Waiting for turns comes on top.
    /// </summary>
    private static readonly TimeSpan TimeToAnswer = TimeSpan.FromSeconds(20);

    /// <summary>A program gives up after 30 seconds.</summary>
    private static readonly TimeSpan TimeToRead = TimeSpan.FromSeconds(8);

    private DateTime Now => time.GetUtcNow().UtcDateTime;

    public async Task<FetchedFeed> FetchAsync(int accountId, string url, string? zoneId, FeedWork work = FeedWork.Fetch, CancellationToken stoppingToken = default)
    {
        try
        {
            var address = new Uri(url);
            // A sample timetable needs neither network nor turn.
            if (timetable.Find(address) is { } courses)
                return new(url, url, new() { Events = courses });
            // Held until the feed is read, not just until it has arrived, so that the number of
            // downloads waiting in memory stays limited too.
            using var way = await turns.TakeAsync(accountId, work, stoppingToken);
            var answer = await InTimeAsync(TimeToAnswer, limit => outside.ReadAsync(address, MaxBytes, onlyHttps: true, limit), stoppingToken);
            using var turn = await turns.TakeAsync(accountId, FeedWork.Store, stoppingToken);
            return new(url, answer.Address.ToString(), await ReadAsync(answer, Days.FindZone(zoneId) ?? Days.Zone, stoppingToken));
        }
        catch (FormatException) // an address without form included
        {
            throw Failure.Invalid("Cette adresse ne donne pas un calendrier lisible.");
        }
        catch (Exception e) when (e is HttpRequestException or IOException or InvalidOperationException or OperationCanceledException && !stoppingToken.IsCancellationRequested)
        {
            // A step that ran out of time ends here as well. When stoppingToken was cancelled, the
            // filter lets the exception pass, so a shutdown is not counted as a failure of the
            // source.
            throw Failure.Invalid("Ce calendrier ne répond pas. Vérifie son adresse.");
        }
    }

    private async Task<FeedFile> ReadAsync(OutsideText answer, TimeZoneInfo home, CancellationToken stoppingToken)
    {
        try
        {
            var text = (answer with { Bytes = FeedBlock.Unfold(answer.Bytes) }).Text;
            // Reading is synchronous, so the limit works only where FeedFile.Read and what it
            // calls check the token.
            return await InTimeAsync(TimeToRead, limit => Task.FromResult(FeedFile.Read(text, home, Now, limit)), stoppingToken);
        }
        catch (OperationCanceledException) when (!stoppingToken.IsCancellationRequested)
        {
            // As a FormatException it reaches the user as an unreadable calendar, not as one that
            // does not respond.
            throw new FormatException("This calendar takes too long to read.");
        }
    }

    /// <summary>Each step has its own time. What an account waits for its other feeds counts for none.</summary>
    private async Task<T> InTimeAsync<T>(TimeSpan within, Func<CancellationToken, Task<T>> step, CancellationToken stoppingToken)
    {
        using var limit = new CancellationTokenSource(within, time);
        using var end = CancellationTokenSource.CreateLinkedTokenSource(limit.Token, stoppingToken);
        // Awaited here, because returning the task itself would dispose both token sources while
        // the step still runs.
        return await step(end.Token);
    }

    /// <summary>Fetches a feed again. A failure is kept with its source; after a week of them the source is switched off.</summary>
    public async Task RefreshAsync(int sourceId, FeedWork work = FeedWork.Fetch, CancellationToken stoppingToken = default)
    {
        var former = await db.CalendarSources.AsNoTracking().FirstOrDefaultAsync(source => source.Id == sourceId);
        if (former is null)
            return;
        try
        {
            // FetchAsync has given back its turns before StoreAsync begins. Store has a single
            // place for each account, so calling StoreAsync while holding it would wait forever.
            await StoreAsync(former.AccountId, sourceId, await FetchAsync(former.AccountId, former.Url, former.ZoneId, work, stoppingToken));
        }
        catch (Failure failure)
        {
            await db.InTurnAsync(() => CountAsync(sourceId, former.Url, failure));
            throw;
        }
    }

    /// <summary>Does nothing when the source has been changed or switched off since the feed was asked for.</summary>
    public async Task StoreAsync(int accountId, int sourceId, FetchedFeed feed)
    {
        // Held from reading the rows to the last write, so that a second refresh compares with the
        // finished result of the first. Without a token, a shutdown does not cancel this wait.
        using var turn = await turns.TakeAsync(accountId, FeedWork.Store, CancellationToken.None);
        if (await FindAsync(sourceId, feed.Url) is null)
            return;
        var update = new FeedUpdate(await rows.ReadAsync(sourceId), feed.File, Now);
        var series = await rows.StoreSeriesAsync(accountId, sourceId, feed.File);
        // A feed without changes still gets one empty piece, as the last piece also records the
        // success.
        var pieces = new Queue<FeedChange[]>(update.Changes.Chunk(DatabaseTurns.RowsPerTurn).DefaultIfEmpty([]));
        while (pieces.TryDequeue(out var piece))
        {
            await db.InTurnAsync(async () =>
            {
                // Checked again in each turn, since others may write between two of them. Clearing
                // the queue ends the loop; pieces already written stay.
                if (await FindAsync(sourceId, feed.Url) is not { } source)
                {
                    pieces.Clear();
                    return;
                }
                await rows.WriteAsync(source, piece, series);
                if (pieces.Count > 0)
                    return;
                // Only once, with the last piece: where a daily series has moved by a day, a
                // second run would carry a bound from Monday to Tuesday and on to Wednesday.
                await rows.MoveRangesAsync(sourceId, update.Moves);
                (source.LastSyncedAt, source.NextSyncAt, source.LastEffectiveUrl) = (Now, Now + Rhythm, feed.EffectiveUrl);
                (source.LastError, source.FirstFailedAt, source.FailedTries) = (null, null, 0);
            });
        }
    }

    private Task<CalendarSource?> FindAsync(int sourceId, string url) =>
        db.CalendarSources.FirstOrDefaultAsync(source => source.Id == sourceId && source.Enabled && source.Url == url);

    private async Task CountAsync(int sourceId, string url, Failure failure)
    {
        if (await FindAsync(sourceId, url) is not { } source)
            return;
        source.LastError = failure.Message;
        // Keeps the time of the first failure in a row; a success sets it back to null.
        source.FirstFailedAt ??= Now;
        source.FailedTries++;
        source.NextSyncAt = Now + Rhythm;
        if (source.FailedTries < TriesBeforePause || Now - source.FirstFailedAt < TimeBeforePause)
            return;
        source.SwitchOff(DisabledReason.Failures);
        await notifier.TellAsync(Notice.FeedSwitchedOff(source), source.AccountId);
    }
}
