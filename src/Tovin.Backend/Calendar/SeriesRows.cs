using System.Text.Json;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Makes the occurrences of the user's own series, each when its day is first asked for.</summary>
sealed class SeriesRows(Database db)
{
    public async Task AddMissingAsync(int accountId, DateOnly from, DateOnly to)
    {
        var missing = db.CalendarSeries.Where(series =>
            series.AccountId == accountId && series.ExternalId == null
            && series.FirstDay <= to && (series.LastDay == null || series.LastDay >= from)
            && (series.RowsFrom == null || series.RowsFrom > from || series.RowsTo < to));
        if (!await missing.AnyAsync())
            return;
        await using var transaction = db.Database.CurrentTransaction is null ? await db.Database.BeginTransactionAsync() : null;
        foreach (var series in await missing.ToListAsync())
        {
            await AddAsync(series, from, to);
            var isNextTo = series.RowsFrom <= to.AddDays(1) && series.RowsTo >= from.AddDays(-1);
            series.RowsFrom = isNextTo && series.RowsFrom < from ? series.RowsFrom : from;
            series.RowsTo = isNextTo && series.RowsTo > to ? series.RowsTo : to;
        }
        await db.SaveChangesAsync();
        if (transaction is not null)
            await transaction.CommitAsync();
    }

    /// <summary>In one command for the whole series: years of days can be asked for at once.</summary>
    private Task AddAsync(CalendarSeries series, DateOnly from, DateOnly to)
    {
        var times = series.DaysFrom(from).TakeWhile(day => day <= to).Select(series.TimesOn)
            .Select(times => new[] { Seconds(times.Start), Seconds(times.End) });
        return db.Database.ExecuteSqlAsync($"""
            INSERT INTO CalendarEvents (AccountId, SourceId, SeriesId, RuleStart, Start, ShownStart, "End", AllDay, IsGap, IsAnnotated)
            SELECT {series.AccountId}, {series.SourceId}, {series.Id}, value ->> 0, value ->> 0, value ->> 0, value ->> 1, {series.AllDay}, 0, 0
            FROM json_each({JsonSerializer.Serialize(times)})
            WHERE NOT EXISTS (SELECT 1 FROM CalendarEvents WHERE SeriesId = {series.Id} AND RuleStart = value ->> 0)
            """);
    }

    private static long Seconds(DateTime time) => new DateTimeOffset(time).ToUnixTimeSeconds();
}
