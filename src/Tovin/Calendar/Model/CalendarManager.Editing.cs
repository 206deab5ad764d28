namespace Tovin.Calendar;

/// <summary>Events come and go. These calls run to their end even when their screen closes; when they fail, nothing has changed here.</summary>
public sealed partial class CalendarManager
{
    /// <summary>Creates an event of the user's own and answers with its first occurrence; the others come with the next fetch.</summary>
    public async Task<CalendarItem?> CreateEventAsync(EventValues values)
    {
        if (await new WebServiceApiCalendarCreateEvent(values.ToNewEvent()).ReadAsync() is not { item: var item })
            return null;
        AddItem(item, true);
        return item;
    }

    /// <summary>Saves what was changed in the editor, for an event of the user's own or of a feed.</summary>
    /// <param name="former">What the editor held before.</param>
    /// <param name="scope">The name of a <see cref="CalendarRecurrence.Scope"/>; none for an event that does not repeat.</param>
    public Task<bool> SaveEventAsync(CalendarItem item, EventValues values, EventValues former, string? scope) =>
        PatchEventAsync(item, () => new(values.ToChangeOf(item, former, GetExtra(item)), values.ToAnnotationOf(item, former, GetExtra(item))), scope);

    /// <summary>Deletes an event of the user's own, with the occurrences that the scope reaches.</summary>
    /// <param name="scope">The name of a <see cref="CalendarRecurrence.Scope"/>; none for an event that does not repeat.</param>
    public async Task<bool> DeleteEventAsync(CalendarItem item, string? scope)
    {
        if (!await _turns.ChangeAsync(TurnOf(item), () => new WebServiceApiCalendarDeleteEvent(item.id!, scope).RunAsync()))
            return false;
        foreach (var other in allItems.Where(other => other != item && IsReached(other, item, scope)))
            RemoveItem(other, false);
        RemoveItem(item, true);
        if (scope != null)
            RefreshSoon(); // on another computer the series may have become two, of which only one is known here
        return true;
    }

    /// <summary>Gives a feed's event its own values back: those of this occurrence, else those of the series from here on.</summary>
    public async Task<bool> ResetAnnotationAsync(CalendarItem item)
    {
        var scope = item.annotationSource is { hasOccurrenceOverride: true } ? CalendarRecurrence.Scope.single : CalendarRecurrence.Scope.this_and_following;
        if (await _turns.ChangeAsync(TurnOf(item), () => new WebServiceApiCalendarResetAnnotationScope(item.id!, scope.ToString()).ReadAsync()) is not { } served)
            return false;
        UpdateItem(item, served.record, true);
        NeedUpdateViews();
        return true;
    }

    /// <summary>The id of an occurrence in its series is the time that the rule gives it, written so that it sorts.</summary>
    private static bool IsReached(CalendarItem other, CalendarItem item, string? scope) => scope switch
    {
        _ when item.seriesId == null || other.seriesId != item.seriesId => false,
        nameof(CalendarRecurrence.Scope.all) => true,
        nameof(CalendarRecurrence.Scope.this_and_following) => string.CompareOrdinal(other.recurrenceId, item.recurrenceId) > 0,
        _ => false,
    };
}
