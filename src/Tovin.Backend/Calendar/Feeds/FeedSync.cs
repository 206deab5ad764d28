using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A feed that was fetched, with the address behind the last redirect.</summary>
sealed record FetchedFeed(string Address, FeedFile File);

/// <summary>Fetches feeds and brings the events of their sources up to date.</summary>
sealed class FeedSync(Database db, OutsideAddresses outside, SampleTimetable timetable, Notifier notifier, TimeProvider time)
{
    private const int MaxBytes = 10_000_000;
    private const int TriesBeforePause = 10;
    private static readonly TimeSpan TimeBeforePause = TimeSpan.FromDays(7);
    private static readonly TimeSpan Within = TimeSpan.FromSeconds(20);
    private static readonly TimeSpan Rhythm = TimeSpan.FromHours(1);

    private DateTime Now => time.GetUtcNow().UtcDateTime;

    /// <summary>Call it outside transactions: a slow feed must keep nobody waiting.</summary>
    public async Task<FetchedFeed> FetchAsync(string url, CancellationToken stoppingToken = default)
    {
        try
        {
            var address = new Uri(url);
            if (timetable.Find(address) is { } courses)
                return new(url, new() { Events = courses });
            using var limit = CancellationTokenSource.CreateLinkedTokenSource(stoppingToken);
            limit.CancelAfter(Within);
            var answer = await outside.ReadAsync(address, MaxBytes, onlyHttps: true, limit.Token);
            var text = (answer with { Bytes = FeedBlock.Unfold(answer.Bytes) }).Text;
            return new(answer.Address.ToString(), FeedFile.Read(text, Now, limit.Token));
        }
        catch (FormatException) // an address without form included
        {
            throw Failure.Invalid("Cette adresse ne donne pas un agenda lisible.");
        }
        catch (Exception e) when (e is HttpRequestException or IOException or InvalidOperationException or OperationCanceledException && !stoppingToken.IsCancellationRequested)
        {
            throw Failure.Invalid("Cet agenda ne répond pas. Vérifie son adresse.");
        }
    }

    /// <summary>Fetches a feed again. A failure is kept with its source; after a week of them the source is switched off.</summary>
    public async Task RefreshAsync(int sourceId, CancellationToken stoppingToken = default)
    {
        if (await db.CalendarSources.Where(source => source.Id == sourceId).Select(source => source.Url).FirstOrDefaultAsync() is not { } url)
            return;
        FetchedFeed? feed = null;
        Failure? failure = null;
        try
        {
            feed = await FetchAsync(url, stoppingToken);
        }
        catch (Failure e)
        {
            failure = e;
        }
        await using var transaction = await db.Database.BeginTransactionAsync();
        var source = await db.CalendarSources.FirstOrDefaultAsync(source => source.Id == sourceId && source.Enabled && source.Url == url);
        if (source is null)
            return; // changed meanwhile
        if (feed is not null)
            await StoreAsync(source, feed);
        else
            Count(source, failure!);
        if (!source.Enabled)
            await notifier.TellAsync(Notice.FeedSwitchedOff(source), source.AccountId);
        await db.SaveChangesAsync();
        await transaction.CommitAsync();
        if (failure is not null)
            throw failure;
    }

    /// <summary>An event keeps its row, and with it its id and annotations, as long as the feed gives it the same name.</summary>
    public async Task StoreAsync(CalendarSource source, FetchedFeed feed)
    {
        var rows = (await db.CalendarEvents.Where(row => row.SourceId == source.Id).ToListAsync()).ToDictionary(row => (row.ExternalId!, row.RuleStart));
        var series = await StoreSeriesAsync(source, feed.File);
        foreach (var item in feed.File.Events.DistinctBy(item => (item.Uid, item.RuleStart)))
        {
            if (!rows.Remove((item.Uid, item.RuleStart), out var row))
                db.CalendarEvents.Add(row = new() { AccountId = source.AccountId, Source = source, ExternalId = item.Uid, RuleStart = item.RuleStart });
            row.Series = series.GetValueOrDefault(item.Uid);
            row.Times = item.Times;
            (row.Title, row.Location, row.Description) = (item.Title, item.Location, item.Description);
        }
        db.RemoveRange(rows.Values.Where(row => row.Start > Now)); // what has been stays in the calendar
        db.RemoveRange(Surplus(rows.Values.Where(row => row.Start <= Now && !row.IsAnnotated)));
        (source.LastSyncedAt, source.NextSyncAt, source.LastEffectiveUrl) = (Now, Now + Rhythm, feed.Address);
        (source.LastError, source.FirstFailedAt, source.FailedTries) = (null, null, 0);
    }

    /// <summary>The oldest of the events that a feed no longer has, beyond what one file may hold: it could bring new names each hour.</summary>
    private static List<CalendarEvent> Surplus(IEnumerable<CalendarEvent> past)
    {
        var characters = 0;
        return [.. past.OrderByDescending(row => row.Start).SkipWhile((row, index) =>
            index < FeedFile.MaxEvents && (characters += row.Title!.Length + row.Location!.Length + row.Description!.Length) <= FeedFile.MaxCharacters)];
    }

    private async Task<Dictionary<string, CalendarSeries>> StoreSeriesAsync(CalendarSource source, FeedFile file)
    {
        await db.CalendarSeries.Where(series => series.SourceId == source.Id && !series.Layers.Any())
            .Where(series => !db.CalendarEvents.Any(row => row.SeriesId == series.Id) && !db.Reminders.Any(reminder => reminder.SeriesId == series.Id))
            .ExecuteDeleteAsync();
        var known = await db.CalendarSeries.Where(series => series.SourceId == source.Id).ToDictionaryAsync(series => series.ExternalId!);
        return file.Rules.ToDictionary(rule => rule.Key, rule =>
        {
            var series = known.GetValueOrDefault(rule.Key)
                ?? db.CalendarSeries.Add(new() { AccountId = source.AccountId, Source = source, ExternalId = rule.Key }).Entity;
            series.Rule = rule.Value;
            return series;
        });
    }

    private void Count(CalendarSource source, Failure failure)
    {
        source.LastError = failure.Message;
        source.FirstFailedAt ??= Now;
        source.FailedTries++;
        source.NextSyncAt = Now + Rhythm;
        if (source.FailedTries >= TriesBeforePause && Now - source.FirstFailedAt >= TimeBeforePause)
            (source.Enabled, source.DisabledReason, source.NextSyncAt) = (false, DisabledReason.Failures, null);
    }
}
