using System.Globalization;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Tags to put on events and to take off, each with its energy.</summary>
sealed record TagChange(Dictionary<string, int> Add, Dictionary<string, int> Remove)
{
    /// <summary>The changed tags, and what that changes in the energy.</summary>
    public (string Tags, int Energy) Apply(string? tags)
    {
        List<string> ids = string.IsNullOrEmpty(tags) ? [] : [.. tags.Split(',')];
        var removed = Remove.Where(tag => ids.Remove(tag.Key)).Sum(tag => tag.Value);
        var added = Add.Where(tag => !ids.Contains(tag.Key)).ToList();
        ids.AddRange(added.Select(tag => tag.Key));
        return (string.Join(',', ids), added.Sum(tag => tag.Value) - removed);
    }
}

/// <summary>
/// Puts tags on events and takes them off. The energies of the events follow. There may be thousands, so they are changed in short
/// turns; whoever asks again after a stop gets the rest done, and nothing twice.
/// </summary>
sealed class EventTags(Database db, TimeProvider time)
{
    public async Task RemoveEverywhereAsync(int accountId, int tagId, int energy)
    {
        var id = tagId.ToString(CultureInfo.InvariantCulture);
        var tag = $",{id},";
        var rows = db.CalendarEvents.Where(row => row.AccountId == accountId && ("," + row.Tags + ",").Contains(tag));
        var series = db.CalendarSeries.Where(series => series.AccountId == accountId && series.Layers.Any(layer => ("," + layer.Tags + ",").Contains(tag)));
        await ChangeAsync(new([], new() { [id] = energy }), rows, await series.Select(series => series.Id).ToListAsync());
    }

    /// <param name="wholeSeries">Series that change as a whole, with all their occurrences.</param>
    public async Task ChangeAsync(TagChange change, IQueryable<CalendarEvent> events, List<int> wholeSeries)
    {
        var places = await events.Select(row => new { row.Id, row.SeriesId }).ToListAsync();
        foreach (var id in wholeSeries)
        {
            var chosen = places.Where(place => place.SeriesId == id).Select(place => place.Id).ToList();
            await db.InTurnAsync(() => ChangeSeriesAsync(change, id, chosen));
        }
        foreach (var piece in places.Where(place => place.SeriesId is not { } id || !wholeSeries.Contains(id)).Chunk(DatabaseTurns.RowsPerTurn))
        {
            var ids = piece.Select(place => place.Id).ToList();
            await db.InTurnAsync(async () => ChangeRows(
                change, await db.CalendarEvents.Include(row => row.Series!.Layers).Where(row => EF.Parameter(ids).Contains(row.Id)).ToListAsync()));
        }
    }

    /// <summary>Occurrences without own values follow their series by themselves.</summary>
    private async Task ChangeSeriesAsync(TagChange change, int id, List<int> chosen)
    {
        var series = await db.CalendarSeries.Include(series => series.Layers).FirstOrDefaultAsync(series => series.Id == id); // its rows find it by themselves
        var rows = await db.CalendarEvents
            .Where(row => row.SeriesId == id)
            .Where(row => EF.Parameter(chosen).Contains(row.Id) || row.Tags != null || row.PlannedEnergy != null || row.ActualEnergy != null).ToListAsync();
        ChangeRows(change, rows, series);
    }

    private void ChangeRows(TagChange change, List<CalendarEvent> rows, CalendarSeries? wholeSeries = null)
    {
        var former = rows.ConvertAll(row => (Row: row, Marks: row.Marks.Or(row.Series?.MarksAt(row.RuleStart) ?? default)));
        if (wholeSeries is not null)
            ChangeLayers(change, wholeSeries);

        var now = time.GetUtcNow().UtcDateTime;
        foreach (var (row, marks) in former)
        {
            var (tags, energy) = change.Apply(marks.Tags);
            var planned = (marks.PlannedEnergy ?? 0) + energy;
            row.IsAnnotated = true;
            row.Marks = (row.Marks with { Tags = tags, PlannedEnergy = planned }).Unless(row.Series?.MarksAt(row.RuleStart) ?? default);
            if (energy != 0)
                row.ActualEnergy = row.ShownStart <= now ? row.ActualEnergy + energy : planned;
        }
    }

    private static void ChangeLayers(TagChange change, CalendarSeries series)
    {
        if (!series.Layers.Exists(layer => layer.IsWholeSeries))
            series.Layers.Add(new() { AccountId = series.AccountId });
        foreach (var (layer, former) in series.Layers.ConvertAll(layer => (layer, series.MarksAt(layer.From))))
        {
            // Ranges go on following the series in what they do not say themselves.
            var (tags, energy) = change.Apply(former.Tags);
            layer.Tags = layer.IsWholeSeries || layer.Tags is not null ? tags : null;
            layer.PlannedEnergy = layer.IsWholeSeries || layer.PlannedEnergy is not null ? (former.PlannedEnergy ?? 0) + energy : null;
        }
    }
}
