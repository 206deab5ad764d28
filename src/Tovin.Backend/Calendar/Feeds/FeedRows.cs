/*
 * Loads, adds, changes and deletes what the database holds of one feed. FeedSync calls ReadAsync
 * first, so that FeedUpdate can compare the rows with the fetched file, then StoreSeriesAsync,
 * whose ids WriteAsync needs for each piece of changes, and at last MoveRangesAsync.
 * StoreSeriesAsync takes database turns of its own, while the other two writers run within a turn
 * of their caller. Events are written by direct SQL; series, layers and reminders are changed as
 * tracked entities, without a call to save them here.
 */
using System.Text.Json;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The rows of feeds in the database. A feed may have tens of thousands, so they are written past the model, and piece by piece.</summary>
sealed class FeedRows(Database db)
{
    private const int SeriesPerTurn = 500;

    public Task<List<KnownEvent>> ReadAsync(int sourceId) => db.CalendarEvents.Where(row => row.SourceId == sourceId)
        .Select(row => new KnownEvent(
            row.Id,
            row.ExternalId!,
            row.RuleStart,
            new EventTimes(row.Start, row.End, row.AllDay),
            new EventWords(row.Title, row.Location, row.Description),
            row.SeriesId != null,
            row.IsAnnotated))
        .ToListAsync();

    /// <returns>The ids of the series by their names.</returns>
    public async Task<Dictionary<string, int>> StoreSeriesAsync(int accountId, int sourceId, FeedFile file)
    {
        // Clears series that no layer, event or reminder refers to. This happens before the
        // changes are written, so a series that loses its last event now goes at the next storing
        // at the earliest. It must precede the query below, or known would hold deleted rows.
        await db.CalendarSeries.Where(series => series.SourceId == sourceId && !series.Layers.Any())
            .Where(series => !db.CalendarEvents.Any(row => row.SeriesId == series.Id) && !db.Reminders.Any(reminder => reminder.SeriesId == series.Id))
            .ExecuteDeleteAsync();
        var known = await db.CalendarSeries.Where(series => series.SourceId == sourceId).ToDictionaryAsync(series => series.ExternalId!);
        foreach (var piece in file.Series.Chunk(SeriesPerTurn))
        {
            await db.InTurnAsync(() =>
            {
                foreach (var (name, (rule, _)) in piece)
                {
                    if (!known.TryGetValue(name, out var series))
                        db.CalendarSeries.Add(known[name] = series = new() { AccountId = accountId, SourceId = sourceId, ExternalId = name });
                    // Compared as texts, so that an equal rule from a new reading leaves the
                    // entity untouched.
                    if (series.Rule.ToText() != rule.ToText())
                        series.Rule = rule;
                }
                return Task.CompletedTask;
            });
        }
        // Ids are looked up only after the turns, as a new series gets its own when it is saved.
        return file.Series.Keys.ToDictionary(name => name, name => known[name].Id);
    }

    /// <summary>What the user added stays as it is.</summary>
    public async Task WriteAsync(CalendarSource source, FeedChange[] changes, Dictionary<string, int> seriesIds)
    {
        var rows = changes.Where(change => change.Event is not null).Select(change => Describe(change.Id, change.Event!));
        // The whole piece travels as one JSON parameter. A null id makes a new row, a known one
        // runs into the conflict and updates. The update leaves IsGap and IsAnnotated alone, and
        // ShownStart too where an override has a start: if the feed moves an event from 9 to 10
        // o'clock, Start follows but ShownStart does not. SQLite needs WHERE true to tell ON
        // CONFLICT from the ON of a join.
        await db.Database.ExecuteSqlAsync($"""
            INSERT INTO CalendarEvents (
                Id, AccountId, SourceId, ExternalId, SeriesId, RuleStart,
                Start, ShownStart, "End", AllDay, Title, Location, Description, IsGap, IsAnnotated)
            SELECT value ->> 0, {source.AccountId}, {source.Id}, value ->> 1, value ->> 2, value ->> 3,
                value ->> 4, value ->> 4, value ->> 5, value ->> 6, value ->> 7, value ->> 8, value ->> 9, 0, 0
            FROM json_each({JsonSerializer.Serialize(rows)}) WHERE true
            ON CONFLICT (Id) DO UPDATE SET ExternalId = excluded.ExternalId, SeriesId = excluded.SeriesId, RuleStart = excluded.RuleStart,
                Start = excluded.Start, "End" = excluded."End",
                ShownStart = CASE WHEN Override ->> 'start' IS NULL THEN excluded.Start ELSE ShownStart END,
                AllDay = excluded.AllDay, Title = excluded.Title, Location = excluded.Location, Description = excluded.Description
            """);
        var gone = changes.Where(change => change.Event is null).Select(change => change.Id!.Value).ToList();
        await db.CalendarEvents.Where(row => EF.Parameter(gone).Contains(row.Id)).ExecuteDeleteAsync();

        // Positions 0 to 9 are those that the SQL picks with ->>, so both must change together.
        object?[] Describe(int? id, FeedEvent item) =>
        [
            id, item.Uid, seriesIds.TryGetValue(item.Uid, out var seriesId) ? seriesId : null, Days.Seconds(item.RuleStart),
            Days.Seconds(item.Times.Start), Days.Seconds(item.Times.End), item.Times.AllDay ? 1 : 0, item.Words.Title, item.Words.Location, item.Words.Description,
        ];
    }

    /// <summary>Annotations and reminders from one occurrence on begin with the same one when their series has moved.</summary>
    public async Task MoveRangesAsync(int sourceId, Dictionary<(string Uid, DateTime Former), DateTime> moves)
    {
        if (moves.Count == 0)
            return;
        var layered = db.CalendarSeries.Include(series => series.Layers).Where(series => series.SourceId == sourceId && series.Layers.Any());
        foreach (var series in await layered.ToListAsync())
        {
            // Each bound is looked up once, by its exact former start, so moves do not chain: with
            // 9 to 10 and 10 to 11 o'clock, a bound at 9 becomes 10. One without a move stays, and
            // an open To stays null.
            foreach (var layer in series.Layers)
                (layer.From, layer.To) = (Move(series, layer.From)!.Value, Move(series, layer.To));
        }
        var reminders = db.Reminders.Include(reminder => reminder.Series).Where(reminder => reminder.Series!.SourceId == sourceId);
        foreach (var reminder in await reminders.ToListAsync())
            reminder.From = Move(reminder.Series!, reminder.From);

        DateTime? Move(CalendarSeries series, DateTime? start) =>
            start is { } former && moves.TryGetValue((series.ExternalId!, former), out var now) ? now : start;
    }
}
