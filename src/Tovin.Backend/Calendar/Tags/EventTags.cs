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

/// <summary>Puts tags on events and takes them off. The energies of the events follow.</summary>
sealed class EventTags(Database db, TimeProvider time)
{
    public async Task RemoveEverywhereAsync(int accountId, int tagId, int energy)
    {
        var id = tagId.ToString(CultureInfo.InvariantCulture);
        var tag = $",{id},";
        var rows = await db.CalendarEvents.Include(row => row.Series!.Layers)
            .Where(row => row.AccountId == accountId && ("," + row.Tags + ",").Contains(tag)).ToListAsync();
        var series = await db.CalendarSeries.Include(series => series.Layers)
            .Where(series => series.AccountId == accountId && series.Layers.Any(layer => ("," + layer.Tags + ",").Contains(tag))).ToListAsync();
        await ChangeAsync(new([], new() { [id] = energy }), rows, series);
    }

    /// <param name="rows">With their series and its layers.</param>
    /// <param name="wholeSeries">Series that change as a whole, with all their occurrences.</param>
    public async Task ChangeAsync(TagChange change, List<CalendarEvent> rows, List<CalendarSeries> wholeSeries)
    {
        // Occurrences without own values follow their series by themselves.
        var ids = wholeSeries.ConvertAll(series => (int?)series.Id);
        var special = await db.CalendarEvents
            .Where(row => ids.Contains(row.SeriesId) && (row.Tags != null || row.PlannedEnergy != null || row.ActualEnergy != null)).ToListAsync();
        var former = rows.Union(special).Select(row => (Row: row, Layer: row.Series?.LayerAt(row.RuleStart)))
            .Select(pair => (pair.Row, Tags: pair.Row.Tags ?? pair.Layer?.Tags, Energy: pair.Row.PlannedEnergy ?? pair.Layer?.PlannedEnergy ?? 0)).ToList();

        foreach (var series in wholeSeries)
            ChangeLayers(change, series);

        var now = time.GetUtcNow().UtcDateTime;
        foreach (var (row, formerTags, formerEnergy) in former)
        {
            var layer = row.Series?.LayerAt(row.RuleStart);
            var (tags, energy) = change.Apply(formerTags);
            row.IsAnnotated = true;
            row.Tags = tags.Unless(layer?.Tags);
            row.PlannedEnergy = ((int?)(formerEnergy + energy)).Unless(layer?.PlannedEnergy);
            if (energy != 0)
                row.ActualEnergy = row.ShownStart <= now ? row.ActualEnergy + energy : formerEnergy + energy;
        }
    }

    private static void ChangeLayers(TagChange change, CalendarSeries series)
    {
        if (!series.Layers.Exists(layer => layer.IsWholeSeries))
            series.Layers.Add(new() { AccountId = series.AccountId });
        foreach (var layer in series.Layers)
        {
            (layer.Tags, var energy) = change.Apply(layer.Tags);
            layer.PlannedEnergy = (layer.PlannedEnergy ?? 0) + energy;
        }
    }
}
