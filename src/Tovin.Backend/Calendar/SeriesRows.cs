using System.Text.Json;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The row of an occurrence and its day in the series. One that is on its own was moved away from there.</summary>
sealed record SeriesPlace(int Id, DateOnly Day, EventTimes Times, bool IsOnItsOwn);

/// <summary>The rows of the user's own series. Each is made when its day is first asked for.</summary>
sealed class SeriesRows(Database db)
{
    /// <summary>What one request may make or get.</summary>
    public const int MaxRows = 50_000;

    /// <summary>After so many, others who want to write have their turn.</summary>
    private const int RowsPerTurn = 4_000;

    /// <summary>Made beyond the days asked for, so that a new day seldom has to wait for its turn.</summary>
    private const int SpareDays = 60;

    public static Failure TooMany() => Failure.Invalid("Cette période a trop d’événements.");

    public async Task AddMissingAsync(int accountId, DateOnly from, DateOnly to)
    {
        (from, to) = (from.AddDays(-1), to.AddDays(1)); // a series may count its days by the clocks of another zone
        var missing = db.CalendarSeries.Where(series =>
            series.AccountId == accountId && series.ExternalId == null
            && series.FirstDay <= to && (series.LastDay == null || series.LastDay >= from)
            && (series.RowsFrom == null || series.RowsFrom > from || series.RowsTo < to));
        var found = await missing.AsNoTracking().ToListAsync();
        if (found.Count == 0)
            return;
        if (found.Sum(series => DaysOf(series, from, to).Count()) > MaxRows)
            throw TooMany();
        var (first, last) = (from.AddDays(-SpareDays), to.AddDays(SpareDays));
        var seriesPerTurn = Math.Max(1, RowsPerTurn / (last.DayNumber - first.DayNumber + 1));
        for (var done = 0; done < found.Count; done += seriesPerTurn)
            await db.InTurnAsync(() => AddAsync(missing.OrderBy(series => series.Id).Take(seriesPerTurn), first, last));
    }

    public async Task<List<SeriesPlace>> ReadPlacesAsync(CalendarSeries series)
    {
        var rows = await db.CalendarEvents.Where(row => row.SeriesId == series.Id)
            .Select(row => new { row.Id, row.RuleStart, Times = new EventTimes(row.Start, row.End, row.AllDay) }).ToListAsync();
        return rows.ConvertAll(row =>
        {
            var day = Days.Of(row.RuleStart!.Value, series.Clocks);
            return new SeriesPlace(row.Id, day, row.Times, row.Times != series.TimesOn(day));
        });
    }

    /// <summary>Moves rows to their new days. Where the series has none, or it is taken, the row goes.</summary>
    public async Task PlaceAsync(CalendarSeries series, IEnumerable<SeriesPlace> places, DateOnly taken)
    {
        var fits = places.ToLookup(place => place.Day != taken && series.DaysFrom(place.Day).FirstOrDefault() == place.Day);
        var moved = fits[true].Select(place =>
        {
            var regular = series.TimesOn(place.Day);
            var (start, end, allDay) = place.IsOnItsOwn ? place.Times : regular;
            return new[] { place.Id, Days.Seconds(regular.Start), Days.Seconds(start), Days.Seconds(end), allDay ? 1 : 0 };
        });
        await db.Database.ExecuteSqlAsync($"""
            UPDATE CalendarEvents SET RuleStart = place.value ->> 1, Start = place.value ->> 2, ShownStart = place.value ->> 2,
                "End" = place.value ->> 3, AllDay = place.value ->> 4
            FROM json_each({JsonSerializer.Serialize(moved)}) place WHERE CalendarEvents.Id = place.value ->> 0
            """);
        var gone = fits[false].Select(place => place.Id).ToList();
        await db.CalendarEvents.Where(row => EF.Parameter(gone).Contains(row.Id)).ExecuteDeleteAsync();
    }

    private async Task AddAsync(IQueryable<CalendarSeries> missing, DateOnly from, DateOnly to)
    {
        foreach (var series in await missing.ToListAsync())
        {
            await AddAsync(series, from, to);
            var isNextTo = series.RowsFrom <= to.AddDays(1) && series.RowsTo >= from.AddDays(-1);
            series.RowsFrom = isNextTo && series.RowsFrom < from ? series.RowsFrom : from;
            series.RowsTo = isNextTo && series.RowsTo > to ? series.RowsTo : to;
        }
    }

    /// <summary>In one command for the whole series: years of days can be asked for at once.</summary>
    private Task AddAsync(CalendarSeries series, DateOnly from, DateOnly to)
    {
        var times = DaysOf(series, from, to).Select(series.TimesOn).Select(times => new[] { Days.Seconds(times.Start), Days.Seconds(times.End) });
        return db.Database.ExecuteSqlAsync($"""
            INSERT INTO CalendarEvents (AccountId, SourceId, SeriesId, RuleStart, Start, ShownStart, "End", AllDay, IsGap, IsAnnotated)
            SELECT {series.AccountId}, {series.SourceId}, {series.Id}, value ->> 0, value ->> 0, value ->> 0, value ->> 1, {series.AllDay}, 0, 0
            FROM json_each({JsonSerializer.Serialize(times)})
            WHERE NOT EXISTS (SELECT 1 FROM CalendarEvents WHERE SeriesId = {series.Id} AND RuleStart = value ->> 0)
            """);
    }

    /// <summary>What began before the first day may still go on then.</summary>
    private static IEnumerable<DateOnly> DaysOf(CalendarSeries series, DateOnly from, DateOnly to) =>
        series.DaysFrom(from.AddDays(-series.Length.Days)).TakeWhile(day => day <= to);
}
