using System.Text.Json;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>
/// An event as the agenda shows it, with the little that the indicators need. <c>Times</c> are those of the place where the user is,
/// <c>Tags</c> are ids, joined with a comma.
/// </summary>
sealed record ShownEvent(int Id, DateOnly Day, EventTimes Times, int Energy, string Tags, string? Thumb);

/// <summary>A use of the program. Some tell the emotions that were chosen, joined with a semicolon, or the widget that was opened.</summary>
sealed record Use(DateOnly Day, string? Emotions, string? Widget);

/// <summary>
/// Reads what the user did in a period, whose days are those of the zone in which the user is. A year is thousands of rows,
/// so only the columns that count are asked for.
/// </summary>
sealed class History(Database db, SeriesRows seriesRows)
{
    private const string EmotionChosen = "EMOTION";
    private const string WidgetOpened = "WIDGET_OPENED";

    /// <summary>By their shown start.</summary>
    public async Task<List<ShownEvent>> ReadEventsAsync(int accountId, Period period, TimeZoneInfo zone)
    {
        await seriesRows.AddMissingAsync(accountId, period.First, period.Last);
        var rows = await EventsAround(accountId, period).OrderBy(row => row.ShownStart)
            .Select(row => new
            {
                row.Id,
                row.SeriesId,
                row.RuleStart,
                Times = new EventTimes(row.ShownStart, row.End, row.AllDay),
                row.Override,
                Energy = row.ActualEnergy ?? row.PlannedEnergy,
                row.Tags,
                row.Thumb,
            })
            .ToListAsync();
        var seriesIds = rows.Select(row => row.SeriesId).OfType<int>().Distinct().ToList();
        var series = await db.CalendarSeries.AsNoTracking().Where(one => EF.Parameter(seriesIds).Contains(one.Id))
            .Select(one => new CalendarSeries { Id = one.Id, Layers = one.Layers }).ToDictionaryAsync(one => one.Id);
        var events = rows.ConvertAll(row =>
        {
            var shared = row.SeriesId is { } id ? series.GetValueOrDefault(id)?.MarksAt(row.RuleStart) ?? default : default;
            var times = row.Times with { End = row.Override?.End ?? row.Times.End, AllDay = row.Override?.AllDay ?? row.Times.AllDay };
            var day = DateOnly.FromDateTime(times.ClockIn(zone));
            return new ShownEvent(row.Id, day, times.SeenFrom(zone), row.Energy ?? shared.PlannedEnergy ?? 0, row.Tags ?? shared.Tags ?? "", row.Thumb);
        });
        return events.FindAll(one => period.Contains(one.Day));
    }

    /// <summary>The label of each tag, or the name of its category, by its id as events hold it.</summary>
    public Task<Dictionary<string, string>> ReadTagNamesAsync(int accountId, bool byCategory) => db.Tags.Where(tag => tag.AccountId == accountId)
        .Select(tag => new { Id = tag.Id.ToString(), Name = byCategory ? tag.Category!.Name : tag.Label })
        .ToDictionaryAsync(tag => tag.Id, tag => tag.Name);

    /// <summary>When each task of the period's events was ticked, by the id of its event; null for an open one.</summary>
    public async Task<ILookup<int, DateTime?>> ReadTicksAsync(int accountId, Period period)
    {
        var tasks =
            from row in EventsAround(accountId, period)
            join list in db.TodoLists.Where(list => list.AccountId == accountId) on row.Id equals list.EventId
            from item in list.Items
            select new { row.Id, item.DoneAt };
        return (await tasks.ToListAsync()).ToLookup(task => task.Id, task => task.DoneAt);
    }

    /// <summary>In their order, up to now.</summary>
    public async Task<List<Use>> ReadUsesAsync(int accountId, Period period, TimeZoneInfo zone, DateTime now)
    {
        var (start, end) = (period.StartIn(zone), period.EndIn(zone));
        var rows = await db.UsageEvents.Where(row => row.AccountId == accountId && row.OccurredAt >= start && row.OccurredAt < end && row.OccurredAt <= now)
            .OrderBy(row => row.OccurredAt).ThenBy(row => row.Id)
            .Select(row => new { row.OccurredAt, row.Type, row.Data }).ToListAsync();
        var data = rows.Select(row => row.Data).Distinct().ToDictionary(text => text, UseData.Parse); // the same few, again and again
        return rows.ConvertAll(row => new Use(
            Days.Of(row.OccurredAt, zone), row.Type == EmotionChosen ? data[row.Data].Value : null, row.Type == WidgetOpened ? data[row.Data].Feature : null));
    }

    /// <summary>The last choice of emotions before a period.</summary>
    public async Task<string?> ReadEmotionsBeforeAsync(int accountId, Period period, TimeZoneInfo zone)
    {
        var start = period.StartIn(zone);
        var data = await db.UsageEvents.Where(row => row.AccountId == accountId && row.Type == EmotionChosen && row.OccurredAt < start)
            .OrderByDescending(row => row.OccurredAt).ThenByDescending(row => row.Id).Select(row => row.Data).FirstOrDefaultAsync();
        return data is null ? null : UseData.Parse(data).Value;
    }

    /// <summary>With the days next to it: whole days begin at another hour than those of the user's zone.</summary>
    private IQueryable<CalendarEvent> EventsAround(int accountId, Period period)
    {
        var (start, end) = (Days.Start(period.First.AddDays(-1)), Days.Start(period.Last.AddDays(2)));
        return db.CalendarEvents.Where(row => row.AccountId == accountId && row.ShownStart >= start && row.ShownStart < end)
            .Where(row => !row.IsGap && row.Source!.DisabledReason != DisabledReason.User);
    }

    private sealed record UseData(string? Value = null, string? Feature = null)
    {
        /// <summary>The data was stored as it came, so it may hold anything.</summary>
        public static UseData Parse(string text)
        {
            try
            {
                return JsonSerializer.Deserialize<UseData>(text, Json.Options)!;
            }
            catch (JsonException)
            {
                return new();
            }
        }
    }
}
