/*
 * Turns stored calendar rows into the answers the program gets. Each public read makes a query,
 * and the private ReadAsync runs it, loads the sources, series, reminders and to-do links of the
 * result, and has a Context describe each row in memory. Reads by days first have the missing
 * occurrences of series added as rows, since the query finds nothing else. An occurrence holds
 * only what differs from its series, so words and marks are merged here. Rows are read untracked:
 * what was changed must be saved before it is read back.
 */
using System.Globalization;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Reads events with all that belongs to them.</summary>
sealed class EventReader(Database db, SeriesRows seriesRows)
{
    /// <summary>
    /// The Z is literal text and converts nothing, so the time must already be in UTC: 08:30:00
    /// ends as T083000Z. FeedAnswer writes its times with it too.
    /// </summary>
    public const string RecurrenceIdFormat = "yyyyMMdd'T'HHmmss'Z'";

    private const string DefaultColor = "#6F8FAF";

    /// <summary>The events that begin on these days, both included.</summary>
    public async Task<List<EventAnswer>> ReadAsync(int accountId, DateOnly from, DateOnly to) =>
        await ReadAsync(accountId, await FindAsync(accountId, from, to));

    /// <summary>Those of them of which a reminder tells.</summary>
    public async Task<List<EventAnswer>> ReadRemindedAsync(int accountId, DateOnly from, DateOnly to) =>
        await ReadAsync(accountId, (await FindAsync(accountId, from, to)).Where(row => db.Reminders.Any(reminder =>
            reminder.AccountId == accountId && (reminder.EventId == row.Id || (reminder.SeriesId != null && reminder.SeriesId == row.SeriesId)))));

    /// <summary>The same with those that have begun before and still go on: a holiday is seen on each of its days.</summary>
    public async Task<List<EventAnswer>> ReadShownAsync(int accountId, DateOnly from, DateOnly to) =>
        await ReadAsync(accountId, await FindAsync(accountId, from, to, withRunning: true));

    /// <summary>
    /// Reads the row anew by its id. The index throws when nothing is left, as for a gap or an
    /// event whose source the user switched off.
    /// </summary>
    public async Task<EventAnswer> ReadAsync(CalendarEvent row) =>
        (await ReadAsync(row.AccountId, db.CalendarEvents.Where(other => other.Id == row.Id).OrderBy(other => other.Id)))[0];

    /// <summary>
    /// The query is not yet limited to the account and still holds gaps; the private ReadAsync
    /// filters both, so run it only through there.
    /// </summary>
    private async Task<IQueryable<CalendarEvent>> FindAsync(int accountId, DateOnly from, DateOnly to, bool withRunning = false)
    {
        await seriesRows.AddMissingAsync(accountId, from, to);
        // The end is excluded: for the 3rd to the 5th it is the start of the 6th, so the last day
        // counts whole.
        var (start, end) = (Days.Start(from), Days.Start(to.AddDays(1)));
        var earliest = withRunning ? await FindFirstRunningAsync(accountId, start) : start;
        // Without running events, earliest equals start and the last condition changes nothing.
        // With them, an event that ends exactly at the start stays out.
        return db.CalendarEvents
            .Where(row => row.ShownStart >= earliest && row.ShownStart < end && (row.ShownStart >= start || row.ShownEnd > start))
            .OrderBy(row => row.ShownStart).ThenBy(row => row.Id);
    }

    /// <summary>No event that goes on at a moment began earlier than this. Those that last for days are few, and have an index of their own.</summary>
    private async Task<DateTime> FindFirstRunningAsync(int accountId, DateTime moment)
    {
        var starts = await db.CalendarEvents.Where(row => row.AccountId == accountId && row.IsLong && row.ShownEnd > moment)
            .Select(row => row.ShownStart).ToListAsync();
        // The added moment is the bound for rows not marked long, and keeps Min from failing on an
        // empty list.
        return starts.Append(moment.AddDays(-CalendarColumns.ShortDays)).Min();
    }

    private async Task<List<EventAnswer>> ReadAsync(int accountId, IQueryable<CalendarEvent> query)
    {
        // One row above the limit is enough to tell a full answer from one that is too big, which
        // is refused and not cut short.
        var rows = await query.AsNoTracking().Where(row => row.AccountId == accountId && !row.IsGap).Take(SeriesRows.MaxRows + 1).ToListAsync();
        if (rows.Count > SeriesRows.MaxRows)
            throw SeriesRows.TooMany();
        var seriesIds = rows.Select(row => row.SeriesId).OfType<int>().Distinct().ToList();
        var context = new Context(
            await db.CalendarSources.AsNoTracking().Where(source => source.AccountId == accountId && source.DisabledReason != DisabledReason.User)
                .ToDictionaryAsync(source => source.Id),
            await db.CalendarSeries.AsNoTracking().Include(series => series.Layers).Where(series => EF.Parameter(seriesIds).Contains(series.Id))
                .ToDictionaryAsync(series => series.Id),
            (await db.Reminders.AsNoTracking().Where(reminder => reminder.AccountId == accountId).ToListAsync())
                .ToLookup(reminder => (reminder.SeriesId, reminder.EventId)),
            await db.FindEventsWithTodoListsAsync(accountId));
        // The filter must come first, because Describe looks up source and series without checking
        // that they are there.
        return [.. rows.Where(context.IsShown).Select(context.Describe)];
    }

    /// <summary>
    /// A reminder's key has either the series or the event filled in. A lookup answers an unknown
    /// key with nothing, where the dictionaries throw.
    /// </summary>
    private sealed record Context(
        Dictionary<int, CalendarSource> Sources,
        Dictionary<int, CalendarSeries> Series,
        ILookup<(int? Series, int? Event), Reminder> Reminders,
        HashSet<int> WithTodoLists)
    {
        /// <summary>Not when its source is switched off, or its series was deleted while it was read.</summary>
        public bool IsShown(CalendarEvent row) => Sources.ContainsKey(row.SourceId) && (row.SeriesId is null || Series.ContainsKey(row.SeriesId.Value));

        public EventAnswer Describe(CalendarEvent row)
        {
            var source = Sources[row.SourceId];
            var series = row.SeriesId is { } id ? Series[id] : null;
            // An occurrence with only a title of its own takes location and description from its
            // series.
            var words = row.Words.Or(series?.Words ?? default);
            // RecurrenceId comes from RuleStart, not Start, so it stays the same when a single
            // occurrence is moved.
            return new(
                row.Id,
                row.SourceId,
                row.ExternalId,
                row.RuleStart?.ToString(RecurrenceIdFormat, CultureInfo.InvariantCulture),
                row.SeriesId?.ToString(CultureInfo.InvariantCulture),
                words.Title!,
                words.Location!,
                words.Description!,
                row.Start,
                row.End,
                row.AllDay,
                DescribeAnnotation(row, series, source),
                series?.Rule,
                row.ExternalId is null ? null : DescribeLayers(row, series),
                [.. RemindersOf(row).Select(ReminderAnswer.Of)],
                WithTodoLists.Contains(row.Id),
                row.ExternalId is null ? series?.Zone.Id : null);
        }

        /// <summary>Null only for a feed event that the user never touched: the program then keeps what it has.</summary>
        private static AnnotationAnswer? DescribeAnnotation(CalendarEvent row, CalendarSeries? series, CalendarSource source)
        {
            if (row.ExternalId is not null && !row.IsAnnotated && series?.Layers.Exists(other => other.From <= row.RuleStart) != true)
                return null;
            var marks = row.Marks.Or(series?.MarksAt(row.RuleStart) ?? default);
            // A feed event without a colour of its own or of its source keeps null; only own
            // events get the default. Empty tags are caught before Split, which would make one
            // empty tag of them.
            return new(
                marks.Color ?? source.Color ?? (row.ExternalId is null ? DefaultColor : null),
                row.ActualEnergy,
                marks.PlannedEnergy ?? 0,
                string.IsNullOrEmpty(marks.Tags) ? [] : marks.Tags.Split(','),
                row.Override is null && row.Thumb is null ? null : new EventExtra(row.Override, row.Thumb));
        }

        private static AnnotationSourceAnswer DescribeLayers(CalendarEvent row, CalendarSeries? series)
        {
            // Where several later layers reach the occurrence, the one that begins last is told:
            // of the 5th and the 10th, the 10th.
            var range = series?.Layers.Where(layer => !layer.IsWholeSeries && layer.Reaches(row.RuleStart)).MaxBy(layer => layer.From);
            return new(series?.Layers.Exists(layer => layer.IsWholeSeries) == true, range is not null, row.Override is not null, range?.From);
        }

        /// <summary>
        /// A series reminder that begins on the 10th is left out for the occurrence of the 9th.
        /// RuleStart decides, so moving an occurrence changes nothing here.
        /// </summary>
        private IEnumerable<Reminder> RemindersOf(CalendarEvent row) => Reminders.Count == 0 ? [] : Reminders[(null, row.Id)]
            .Concat(row.SeriesId is null ? [] : Reminders[(row.SeriesId, null)].Where(reminder => reminder.From is null || reminder.From <= row.RuleStart))
            .OrderBy(reminder => reminder.Id);
    }
}
