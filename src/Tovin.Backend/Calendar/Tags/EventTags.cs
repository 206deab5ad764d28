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
        var former = rows.Union(special).Select(row => (Row: row, Marks: row.Marks.Or(row.Series?.MarksAt(row.RuleStart) ?? default))).ToList();

        foreach (var series in wholeSeries)
            ChangeLayers(change, series);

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
