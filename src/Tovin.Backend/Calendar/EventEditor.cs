using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>An own event as the program sends it. In a change, what is missing stays.</summary>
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
    string? Tzid = null);

/// <summary>
/// Creates, changes and deletes the user's own events. A change of a whole series or of its later part comes down to one way:
/// the later part becomes a series of its own first. Call it within a transaction.
/// </summary>
sealed class EventEditor(Database db, Annotations annotations)
{
    public async Task<CalendarEvent> CreateAsync(int accountId, EventRequest request)
    {
        var row = new CalendarEvent { AccountId = accountId, Source = await db.GetOwnSourceAsync(accountId), Title = "", Location = "", Description = "" };
        db.CalendarEvents.Add(row);
        await ChangeRowAsync(row, null, request);
        if (request.Recurrence is { } rule)
            StartSeries(row, rule.Clean());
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
                StartSeries(row, rule.Clean());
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
        row.Title = (request.Title.AtMost(Limits.Name) ?? row.Title).Unless(series?.Title);
        row.Location = (request.Location.AtMost(Limits.Name) ?? row.Location).Unless(series?.Location);
        row.Description = (request.Description.AtMost(Limits.Notes) ?? row.Description).Unless(series?.Description);
        ChangeTimes(row, request);
        if (request.Annotation is { } annotation)
            await annotations.ChangeAsync(row, series?.LayerAt(row.RuleStart), annotation);
    }

    private static void ChangeTimes(CalendarEvent row, EventRequest request) =>
        row.Times = EventTimes.Of(request.Start ?? row.Start, request.End ?? row.End, request.AllDay ?? row.AllDay);

    /// <summary>Makes a single event the first occurrence of a series, which takes over what its occurrences have in common.</summary>
    private void StartSeries(CalendarEvent row, Recurrence rule)
    {
        var series = new CalendarSeries
        {
            AccountId = row.AccountId,
            SourceId = row.SourceId,
            Source = row.Source,
            Title = row.Title!,
            Location = row.Location!,
            Description = row.Description!,
            Layers = [new() { AccountId = row.AccountId, Color = row.Color, PlannedEnergy = row.PlannedEnergy, Tags = row.Tags }],
        };
        SetTimes(series, row.Times.Clock, row.Times.Length, row.AllDay, rule);
        row.Series = series;
        row.Times = series.TimesOn(series.FirstDay);
        row.RuleStart = row.Start;
        (row.Title, row.Location, row.Description, row.Color, row.PlannedEnergy, row.Tags) = (null, null, null, null, null, null);
    }

    /// <summary>A first start that does not fit the rule moves to the first one that does.</summary>
    private static void SetTimes(CalendarSeries series, DateTime clock, TimeSpan length, bool allDay, Recurrence rule)
    {
        var day = DateOnly.FromDateTime(clock);
        (series.Time, series.Length, series.AllDay) = (TimeOnly.FromDateTime(clock), length, allDay);
        (series.Rule, series.FirstDay, series.LastDay, series.RowsFrom, series.RowsTo) = (rule, day, rule.LastDay(day), null, null);
        series.FirstDay = series.DaysFrom(day).Cast<DateOnly?>().FirstOrDefault() ?? throw Failure.Invalid("La répétition finit avant son début.");
    }

    /// <summary>Ends a series before an occurrence and begins a new one with it. At the first occurrence there is nothing to split.</summary>
    private async Task<CalendarSeries> SplitAsync(CalendarSeries series, CalendarEvent row)
    {
        var day = Days.Of(row.RuleStart!.Value);
        if (day == series.FirstDay)
            return series;
        var passed = series.Rule.DaysBetween(series.FirstDay, series.FirstDay, day.AddDays(-1)).Count();
        var layer = series.LayerAt(row.RuleStart);
        var later = new CalendarSeries
        {
            AccountId = series.AccountId,
            SourceId = series.SourceId,
            Title = series.Title,
            Location = series.Location,
            Description = series.Description,
            Layers = [new() { AccountId = series.AccountId, Color = layer?.Color, PlannedEnergy = layer?.PlannedEnergy, Tags = layer?.Tags }],
        };
        SetTimes(later, day.ToDateTime(series.Time), series.Length, series.AllDay, series.Rule with { Count = series.Rule.Count - passed });
        series.Rule = series.Rule.Count is null ? series.Rule with { Until = Days.Start(day).AddSeconds(-1) } : series.Rule with { Count = passed };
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
                db.Reminders.Add(new() { AccountId = later.AccountId, Series = later, OffsetMinutes = reminder.OffsetMinutes, Scope = reminder.Scope });
        }
    }

    /// <summary>The occurrence stays as a single event, the others go.</summary>
    private async Task LeaveSeriesAsync(CalendarEvent row, CalendarSeries series, EventRequest request)
    {
        var layer = series.LayerAt(row.RuleStart);
        (row.Title, row.Location, row.Description) = (row.Title ?? series.Title, row.Location ?? series.Location, row.Description ?? series.Description);
        (row.Color, row.PlannedEnergy, row.Tags) = (row.Color ?? layer?.Color, row.PlannedEnergy ?? layer?.PlannedEnergy, row.Tags ?? layer?.Tags);
        foreach (var reminder in await db.Reminders.Where(reminder => reminder.SeriesId == series.Id && (reminder.From == null || reminder.From <= row.RuleStart)).ToListAsync())
            (reminder.Series, reminder.SeriesId, reminder.From, reminder.Event, reminder.Scope) = (null, null, null, row, Reach.Single);
        (row.SeriesId, row.Series, row.RuleStart) = (null, null, null);
        await ChangeRowAsync(row, null, request);
        await db.SaveChangesAsync();
        db.Remove(series);
    }

    /// <summary>The series moves as far as the edited occurrence did, and takes the other values as they are.</summary>
    private async Task ChangeSeriesAsync(CalendarSeries series, CalendarEvent edited, EventRequest request, Recurrence? rule)
    {
        series.Title = request.Title.AtMost(Limits.Name) ?? series.Title;
        series.Location = request.Location.AtMost(Limits.Name) ?? series.Location;
        series.Description = request.Description.AtMost(Limits.Notes) ?? series.Description;
        edited.Title = request.Title is null ? edited.Title : null;
        edited.Location = request.Location is null ? edited.Location : null;
        edited.Description = request.Description is null ? edited.Description : null;
        if (request.Annotation is { } annotation)
            await annotations.ChangeSeriesAsync(series, edited, Reach.All, annotation);

        var former = edited.Times;
        ChangeTimes(edited, request);
        if (edited.Times != former || (rule is not null && rule.ToText() != series.Rule.ToText()))
            await MoveSeriesAsync(series, edited, former, rule);
    }

    /// <summary>Each event goes with its occurrence; one whose occurrence no longer exists is deleted.</summary>
    private async Task MoveSeriesAsync(CalendarSeries series, CalendarEvent edited, EventTimes former, Recurrence? rule)
    {
        var rows = await db.CalendarEvents.Where(row => row.SeriesId == series.Id).ToListAsync();
        var places = rows.ConvertAll(row =>
        {
            var day = Days.Of(row.RuleStart!.Value);
            return (Row: row, Day: day, Follows: (row == edited ? former : row.Times) == series.TimesOn(day));
        });

        var shift = MoveTimes(series, former, edited.Times, rule);
        var wished = Days.Of(edited.RuleStart!.Value).AddDays(shift);
        var editedDay = series.DaysFrom(wished).Cast<DateOnly?>().FirstOrDefault() ?? series.DaysFrom(series.FirstDay).Last();
        foreach (var (row, formerDay, follows) in places)
        {
            var day = row == edited ? editedDay : formerDay.AddDays(shift);
            var times = series.TimesOn(day);
            row.RuleStart = times.Start;
            if (follows)
                row.Times = times;
            if (row != edited && (day == editedDay || series.DaysFrom(day).FirstOrDefault() != day))
                db.Remove(row);
        }
        foreach (var reminder in await db.Reminders.Where(reminder => reminder.SeriesId == series.Id && reminder.From != null).ToListAsync())
            reminder.From = series.TimesOn(Days.Of(reminder.From!.Value).AddDays(shift)).Start;
    }

    /// <returns>By how many days the occurrences move.</returns>
    private static int MoveTimes(CalendarSeries series, EventTimes former, EventTimes now, Recurrence? rule)
    {
        var first = series.FirstDay.ToDateTime(series.Time);
        var (start, length, allDay) = former.AllDay == now.AllDay
            ? (first + (now.Clock - former.Clock), series.Length + now.Length - former.Length, series.AllDay)
            : (first.Date + (now.Clock - former.Clock.Date), now.Length, now.AllDay); // the former time of day and length have lost their meaning
        var shift = (start.Date - first.Date).Days;
        SetTimes(series, start, length, allDay, rule is null || rule.ToText() == series.Rule.ToText() ? series.Rule.Shift(shift) : rule);
        return shift;
    }
}

static class SeriesValues
{
    /// <summary>Null for what is as the series has it.</summary>
    public static T? Unless<T>(this T? value, T? ofSeries) where T : class => Equals(value, ofSeries) ? null : value;

    public static int? Unless(this int? value, int? ofSeries) => value == ofSeries ? null : value;
}
