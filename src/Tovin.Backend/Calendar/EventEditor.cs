using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>An own event as the program sends it. In a change, what is missing stays.</summary>
/// <param name="Tzid">Where a series that begins with the event counts its days and hours.</param>
sealed record EventRequest(
    string? Title = null,
    string? Description = null,
    string? Location = null,
    DateTime? Start = null,
    DateTime? End = null,
    bool? AllDay = null,
    AnnotationRequest? Annotation = null,
    Recurrence? Recurrence = null,
    bool ClearRecurrence = false,
    string? Scope = null,
    string? Tzid = null)
{
    public EventWords Words => new EventWords(Title, Location, Description).Check();

    public TimeZoneInfo Zone => Tzid is null ? Days.Zone : Days.FindZone(Tzid) ?? throw Failure.Invalid("Ce fuseau horaire n’est pas pris en charge.");
}

/// <summary>
/// Creates, changes and deletes the user's own events. A change of a whole series or of its later part comes down to one way:
/// the later part becomes a series of its own first. Call it within a transaction.
/// </summary>
sealed class EventEditor(Database db, Annotations annotations, SeriesRows seriesRows)
{
    public async Task<CalendarEvent> CreateAsync(int accountId, EventRequest request)
    {
        var row = new CalendarEvent { AccountId = accountId, Source = await db.GetOwnSourceAsync(accountId), Words = new("", "", "") };
        db.CalendarEvents.Add(row);
        await ChangeRowAsync(row, null, request);
        if (request.Recurrence is { } rule)
            StartSeries(row, rule.Clean(), request.Zone);
        await db.SaveChangesAsync();
        return row;
    }

    /// <summary>The event keeps its id, whatever the reach.</summary>
    public async Task ChangeAsync(CalendarEvent row, EventRequest request)
    {
        var (series, reach) = (await LoadSeriesAsync(row), Reach.Check(request.Scope));
        if (series is null)
        {
            await ChangeRowAsync(row, null, request);
            if (request.Recurrence is { } rule)
                StartSeries(row, rule.Clean(), request.Zone);
        }
        else if (reach == Reach.Single)
        {
            await ChangeRowAsync(row, series, request);
        }
        else
        {
            var rule = request.Recurrence?.Clean();
            if (reach == Reach.Following)
            {
                var count = series.Rule.Count;
                series = await SplitAsync(series, row);
                if (rule is not null && rule.Count == count)
                    rule = rule with { Count = series.Rule.Count }; // what is left of it
            }
            if (request.ClearRecurrence)
                await LeaveSeriesAsync(row, series, request);
            else
                await ChangeSeriesAsync(series, row, request, rule);
        }
        await db.SaveChangesAsync();
    }

    public async Task DeleteAsync(CalendarEvent row, string? scope)
    {
        var (series, reach) = (await LoadSeriesAsync(row), Reach.Check(scope));
        if (series is null)
            db.Remove(row);
        else if (reach == Reach.Single)
            row.IsGap = true;
        else
            db.Remove(reach == Reach.Following ? await SplitAsync(series, row) : series);
        await db.SaveChangesAsync();
    }

    private async Task<CalendarSeries?> LoadSeriesAsync(CalendarEvent row) =>
        row.SeriesId is { } id ? await db.CalendarSeries.Include(series => series.Layers).FirstAsync(series => series.Id == id) : null;

    /// <summary>Of an occurrence only what differs from its series is kept, so that it follows the series in all the rest.</summary>
    private async Task ChangeRowAsync(CalendarEvent row, CalendarSeries? series, EventRequest request)
    {
        row.Words = request.Words.Or(row.Words).Unless(series?.Words ?? default);
        ChangeTimes(row, request);
        if (request.Annotation is { } annotation)
            await annotations.ChangeAsync(row, series, annotation);
    }

    private static void ChangeTimes(CalendarEvent row, EventRequest request) =>
        row.Times = EventTimes.Of(request.Start ?? row.Start, request.End ?? row.End, request.AllDay ?? row.AllDay);

    /// <summary>Makes a single event the first occurrence of a series, which takes over what its occurrences have in common.</summary>
    private static void StartSeries(CalendarEvent row, Recurrence rule, TimeZoneInfo zone)
    {
        var clock = row.Times.ClockIn(zone);
        var day = DateOnly.FromDateTime(clock);
        var series = new CalendarSeries
        {
            AccountId = row.AccountId,
            SourceId = row.SourceId,
            Source = row.Source,
            Words = row.Words,
            Zone = zone,
            Time = TimeOnly.FromDateTime(clock),
            Length = row.Times.LengthIn(zone),
            AllDay = row.AllDay,
            Layers = [new() { AccountId = row.AccountId, Marks = row.Marks }],
        };
        series.Repeat(rule, day, earliest: day);
        var first = series.TimesOn(series.FirstDay);
        (row.Series, row.RuleStart, row.Words, row.Marks) = (series, first.Start, default, default);
        if (series.FirstDay != day)
            row.Times = first;
    }

    /// <summary>Ends a series before an occurrence and begins a new one with it. At the first occurrence there is nothing to split.</summary>
    private async Task<CalendarSeries> SplitAsync(CalendarSeries series, CalendarEvent row)
    {
        var day = Days.Of(row.RuleStart!.Value, series.Clocks);
        if (day == series.FirstDay)
            return series;
        var passed = series.Rule.DaysBetween(series.FirstDay, series.FirstDay, day.AddDays(-1)).Count();
        var later = new CalendarSeries
        {
            AccountId = series.AccountId,
            SourceId = series.SourceId,
            Words = series.Words,
            Zone = series.Zone,
            Time = series.Time,
            Length = series.Length,
            AllDay = series.AllDay,
            Layers = [new() { AccountId = series.AccountId, Marks = series.MarksAt(row.RuleStart) }],
        };
        later.Repeat(series.Rule with { Count = series.Rule.Count - passed }, day, earliest: day);
        series.Rule = series.Rule.Count is null
            ? series.Rule with { Until = Days.Start(day, series.Clocks).AddSeconds(-1) } : series.Rule with { Count = passed };
        series.LastDay = day.AddDays(-1);
        db.CalendarSeries.Add(later);
        await SplitRemindersAsync(series, later, row.RuleStart.Value);
        await db.SaveChangesAsync();

        await db.CalendarEvents.Where(other => other.SeriesId == series.Id && other.RuleStart >= row.RuleStart)
            .ExecuteUpdateAsync(set => set.SetProperty(other => other.SeriesId, later.Id));
        row.SeriesId = later.Id;
        return later;
    }

    private async Task SplitRemindersAsync(CalendarSeries series, CalendarSeries later, DateTime start)
    {
        foreach (var reminder in await db.Reminders.Where(reminder => reminder.SeriesId == series.Id).ToListAsync())
        {
            if (reminder.From >= start)
                reminder.Series = later;
            else
            {
                db.Reminders.Add(new()
                {
                    AccountId = later.AccountId,
                    Series = later,
                    OffsetMinutes = reminder.OffsetMinutes,
                    SetAt = reminder.SetAt,
                    Scope = reminder.Scope,
                });
            }
        }
    }

    /// <summary>The occurrence stays as a single event, the others go.</summary>
    private async Task LeaveSeriesAsync(CalendarEvent row, CalendarSeries series, EventRequest request)
    {
        (row.Words, row.Marks) = (row.Words.Or(series.Words), row.Marks.Or(series.MarksAt(row.RuleStart)));
        foreach (var reminder in await db.Reminders.Where(reminder => reminder.SeriesId == series.Id && (reminder.From == null || reminder.From <= row.RuleStart)).ToListAsync())
            (reminder.Series, reminder.SeriesId, reminder.From, reminder.Event, reminder.Scope) = (null, null, null, row, Reach.Single);
        (row.SeriesId, row.Series, row.RuleStart) = (null, null, null);
        await ChangeRowAsync(row, null, request);
        await db.SaveChangesAsync();
        db.Remove(series);
    }

    /// <summary>The series takes what was sent, and only that: what its occurrences have of their own stays.</summary>
    private async Task ChangeSeriesAsync(CalendarSeries series, CalendarEvent edited, EventRequest request, Recurrence? rule)
    {
        series.Words = request.Words.Or(series.Words);
        edited.Words = edited.Words.Without(request.Words);
        if (request.Annotation is { } annotation)
            await annotations.ChangeSeriesAsync(series, edited, Reach.All, annotation);

        var former = edited.Times;
        ChangeTimes(edited, request);
        rule = rule?.ToText() == series.Rule.ToText() ? null : rule;
        if (edited.Times != former || rule is not null)
            await MoveSeriesAsync(series, edited, former, rule);
    }

    /// <summary>Each event goes with its occurrence; one whose occurrence no longer exists is deleted.</summary>
    private async Task MoveSeriesAsync(CalendarSeries series, CalendarEvent edited, EventTimes former, Recurrence? rule)
    {
        var clocks = series.Clocks;
        var places = await seriesRows.ReadPlacesAsync(series);
        var isOnItsOwn = former != series.TimesOn(Days.Of(edited.RuleStart!.Value, clocks)) && edited.Start == former.Start;

        var move = SeriesMove.Carry(series, edited, former, rule);
        var editedDay = series.DaysFrom(move.To).Cast<DateOnly?>().FirstOrDefault() ?? series.DaysFrom(series.FirstDay).Last();
        var times = series.TimesOn(editedDay);
        edited.RuleStart = times.Start;
        if (!isOnItsOwn)
            edited.Times = times;

        var others = places.Where(place => place.Id != edited.Id).Select(place => place with { Day = move.Of(place.Day) });
        await seriesRows.PlaceAsync(series, others, editedDay);
        foreach (var reminder in await db.Reminders.Where(reminder => reminder.SeriesId == series.Id && reminder.From != null).ToListAsync())
            reminder.From = series.TimesOn(move.Of(Days.Of(reminder.From!.Value, clocks))).Start;
    }
}

static class SeriesValues
{
    /// <summary>Null for what is as the series has it.</summary>
    public static string? Unless(this string? value, string? ofSeries) => value == ofSeries ? null : value;
}
