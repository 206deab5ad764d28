using Tovin.Accounts;
using Tovin.TodoLists;

namespace Tovin.Calendar;

/// <summary>A change of an event, as both kinds of calendars take it. Keys that are missing keep their value.</summary>
/// <param name="values">For an event of the user's own.</param>
/// <param name="annotation">For an event of a feed.</param>
public sealed record EventPatch(Dictionary<string, object?> values, Dictionary<string, object?> annotation);

/// <summary>The calendar's traffic with the server.</summary>
public sealed partial class CalendarManager
{
    /// <summary>The server names the events of no longer time at once.</summary>
    private const int MostYears = 9;

    private static readonly TimeSpan RetryDelay = TimeSpan.FromSeconds(30);
    private static readonly TimeSpan RefreshPause = TimeSpan.FromSeconds(0.25);

    // Tells the newer of two states of an event: each question, answer and change takes the next number.
    private readonly Dictionary<string, long> _knownAt = [];
    private long _moment;

    private readonly Turns _turns = new();
    private readonly HashSet<(DateTime From, DateTime To)> _missed = [];
    private readonly Latest _retry;
    private readonly Latest _refresh;

    /// <summary>Loads the events of the months around today.</summary>
    public Task LoadAsync() => FetchEventsAsync(Clock.Now.AddMonths(-1), Clock.Now.AddMonths(2));

    /// <summary>
    /// Loads the months around today and, anew, all other days that are known here. A change of a series or of a calendar reaches any
    /// of them, and who searches must not find what is no longer there. False when the server has not answered for all.
    /// </summary>
    public async Task<bool> RefreshAsync(CancellationToken cancellation = default)
    {
        var answers = await Task.WhenAll(GetKnownPeriods().ConvertAll(period => FetchEventsAsync(period.From, period.To, cancellation)));
        return !answers.Contains(false);
    }

    /// <summary>The same for who need not wait. Of several changes in a row only the last one asks.</summary>
    public void RefreshSoon() => _refresh.After(RefreshPause, () => _account.lifetime.Run(() => RefreshAsync()));

    /// <summary>
    /// Loads the events of the days from one to another, both included, and the calendars while they are missing.
    /// False without a good answer: then what is known stays, and the question is asked again until the server answers.
    /// </summary>
    public async Task<bool> FetchEventsAsync(DateTime from, DateTime to, CancellationToken cancellation = default)
    {
        var asked = ++_moment;
        var calendars = sources.Count > 0 ? Task.CompletedTask : FetchSourcesAsync();
        var events = await new WebServiceApiCalendarGetEvents(from, to).ReadAsync(cancellation);
        if (events == null || _account.hasEnded)
        {
            AskAgainLater(from.Date, to.Date);
            return false;
        }
        InitItems(events, from, to, asked);
        _missed.RemoveWhere(range => range.From >= from.Date && range.To <= to.Date);
        NoteKnownDays(from, to);
        Raise(CalendarEvent.ITEM_INIT_DONE);
        await calendars;
        return true;
    }

    /// <summary>
    /// Whether the events of a day or of its whole week are known, even if there are none: the server has named them, now or another time.
    /// Of longer periods the day itself counts.
    /// </summary>
    public bool IsKnown(DateTime date, Period period = Period.Day) => Enumerable.Range(0, period == Period.Week ? 7 : 1)
        .All(day => _knownDays.Contains(DateOnly.FromDateTime(GetFirstDate(date, period)).AddDays(day)));

    /// <summary>
    /// Saves a change of one occurrence, the way its calendar allows: an event of the user's own takes the event's values,
    /// one of a feed takes the annotation. Runs to its end even when its screen closes. False: nothing is changed here.
    /// </summary>
    /// <param name="makePatch">Asked when the changes before this one have ended, so that it builds on them.</param>
    /// <param name="scope">The name of a <see cref="CalendarRecurrence.Scope"/>; none for an event that does not repeat.</param>
    public async Task<bool> PatchEventAsync(CalendarItem item, Func<EventPatch> makePatch, string? scope = null)
    {
        if (sources.Count == 0 && !await FetchSourcesAsync())
            return false; // nobody could tell whose event it is
        var id = item.id ?? "";
        var isSeries = scope is nameof(CalendarRecurrence.Scope.all) or nameof(CalendarRecurrence.Scope.this_and_following);
        var saved = await _turns.ChangeAsync(TurnOf(item), async () =>
        {
            _knownAt[id] = long.MaxValue; // no answer may bring back the old values while this is on its way
            try
            {
                var patch = makePatch();
                if ((IsInternal(item) ? patch.values : patch.annotation).Count == 0)
                    return true;
                return IsInternal(item) ? await PatchInternalAsync(item, patch.values, scope)
                    : isSeries && item.recurrence != null ? await AnnotateSeriesAsync(item, patch.annotation, scope!)
                    : await AnnotateAsync(item, patch.annotation);
            }
            finally
            {
                _knownAt[id] = ++_moment;
            }
        });
        if (saved && isSeries && !_account.hasEnded)
            await Task.WhenAll(RefreshAsync(), _account.Get<UserTodoLists>().FetchAsync()); // the other occurrences have changed too, and their lists with them
        if (saved)
            NeedUpdateViews();
        return saved;
    }

    /// <summary>
    /// Merges a server's answer: known events take their new values, new ones are added, and those of these days that it lacks go.
    /// What has changed since the question was asked stays as it is.
    /// </summary>
    internal void InitItems(List<ServedEvent> events, DateTime from, DateTime to, long asked)
    {
        var missing = GetItemsInRangeById(from, to);
        foreach (var (fresh, dic) in events)
        {
            missing.Remove(fresh.id!);
            if (!Learn(fresh.id!, asked))
                continue;
            if (GetItemFromId(fresh.id) is { } known)
            {
                Reindex(known, () => known.UpdateData(dic));
                KeepMove(known);
            }
            else
            {
                AddToIndex(fresh);
            }
        }
        foreach (var gone in missing.Values.Where(item => Learn(item.id!, asked)))
            RemoveItemFromIndex(gone);
    }

    /// <summary>Whether an answer is newer than what is known of the event, and then notes it.</summary>
    private bool Learn(string id, long asked)
    {
        if (_knownAt.GetValueOrDefault(id) > asked)
            return false;
        _knownAt[id] = asked;
        return true;
    }

    private void SetKnownNow(CalendarItem item)
    {
        if (!string.IsNullOrEmpty(item.id) && _knownAt.GetValueOrDefault(item.id) != long.MaxValue)
            _knownAt[item.id] = ++_moment;
    }

    private void NoteKnownDays(DateTime from, DateTime to)
    {
        for (var day = DateOnly.FromDateTime(from); day <= DateOnly.FromDateTime(to); day = day.AddDays(1))
        {
            if (_knownDays.Add(day))
                _cache?.MarkMonthDirty(day);
        }
    }

    /// <summary>With the days between them, as long as those are few: in as few questions as can be.</summary>
    private List<(DateTime From, DateTime To)> GetKnownPeriods()
    {
        var months = Enumerable.Range(-1, 5).Select(month => DateOnly.FromDateTime(Clock.Now).AddMonths(month));
        var periods = new List<(DateOnly From, DateOnly To)>();
        foreach (var day in _knownDays.Concat(_dayByItem.Values).Concat(months).Order())
        {
            if (periods.Count > 0 && day <= periods[^1].To.AddMonths(1) && day < periods[^1].From.AddYears(MostYears))
                periods[^1] = (periods[^1].From, day);
            else
                periods.Add((day, day));
        }
        return periods.ConvertAll(period => (period.From.ToDateTime(default), period.To.ToDateTime(default)));
    }

    private void AskAgainLater(DateTime from, DateTime to)
    {
        _missed.Add((from, to));
        _retry.After(RetryDelay, () => _account.lifetime.Run(FetchMissedAsync));
    }

    private async Task FetchMissedAsync()
    {
        foreach (var (from, to) in _missed.ToArray())
        {
            if (_missed.Contains((from, to)) && !_account.hasEnded) // an earlier answer may have held these days
                await FetchEventsAsync(from, to);
        }
    }

    private async Task<bool> PatchInternalAsync(CalendarItem item, Dictionary<string, object?> payload, string? scope)
    {
        var body = new Dictionary<string, object?>(payload);
        if (!string.IsNullOrEmpty(scope))
            body[CalendarItem.KEY_SCOPE] = scope;
        var call = new WebServiceApiCalendarUpdateEvent(item.id!, body);
        var isTaken = TakeEvent(item, await call.ReadAsync());
        if (call is { errorCode: 404, apiError: not null })
        {
            RemoveItem(item, true); // it was deleted in another window
            RefreshSoon(); // and others may have gone with it
        }
        return isTaken;
    }

    /// <summary>Without a series the whole annotation belongs to this occurrence.</summary>
    private async Task<bool> AnnotateAsync(CalendarItem item, Dictionary<string, object?> annotationDic)
    {
        var call = new WebServiceApiCalendarSetAnnotation(new(annotationDic)
        {
            ["source_id"] = ConvertTools.ToLong(item.sourceId),
            ["external_id"] = item.externalId,
            ["recurrence_id"] = item.recurrenceId,
            ["start_utc"] = CalendarTime.ToText(item.startTimestamp),
        });
        if (!await call.RunAsync())
        {
            if (call.errorCode == 404)
                RefreshSoon(); // its feed has lost it, or names it otherwise now
            return false;
        }
        var annotation = item.annotation?.GetDataAsDic() ?? [];
        if (GetItemFromId(item.id) == item)
        {
            UpdateAnnotation(item, Overlay(annotation, annotationDic), true);
            KeepMove(item);
        }
        return true;
    }

    /// <summary>A moved or renamed event of a series is so on this day only, and so is its thumb: they go first, by themselves.</summary>
    private async Task<bool> AnnotateSeriesAsync(CalendarItem item, Dictionary<string, object?> annotationDic, string scope)
    {
        var annotation = new Dictionary<string, object?>(annotationDic);
        if (annotation.Remove(CalendarAnnotation.KEY_EXTRA, out var extra) && !await AnnotateAsync(item, new() { [CalendarAnnotation.KEY_EXTRA] = extra }))
            return false;
        if (annotation.Count == 0)
            return true;
        var call = new WebServiceApiCalendarApplyAnnotationScope(
            item.id!, new() { [CalendarItem.KEY_SCOPE] = scope, [CalendarItem.KEY_ANNOTATION] = annotation });
        return TakeEvent(item, await call.ReadAsync());
    }

    private bool TakeEvent(CalendarItem item, ServedEvent? served)
    {
        if (served != null && GetItemFromId(item.id) == item) // else it has been deleted meanwhile
        {
            UpdateItem(item, served.record, false);
            KeepMove(item);
        }
        return served != null;
    }

    /// <summary>What reaches a whole series waits for the changes of its other dates.</summary>
    private static string TurnOf(CalendarItem item) => item.seriesId ?? item.id ?? "";
}
