namespace Tovin.Calendar;

/// <summary>Events that the user moves: they stand at their new time at once, and go back when the server does not agree.</summary>
public sealed partial class CalendarManager
{
    /// <summary>The last move of each event that is on its way.</summary>
    private readonly Dictionary<CalendarItem, Task<bool>> _moves = [];

    /// <summary>Runs to its end even when its screen closes. False: the event is where it was.</summary>
    /// <param name="scope">Counts for the user's own events; of a feed's series only this occurrence moves.</param>
    public async Task<bool> MoveEventAsync(CalendarItem item, DateTime start, DateTime end, string? scope)
    {
        var move = _moves[item] = MoveAfterAsync(_moves.GetValueOrDefault(item), item, start, end, scope);
        try
        {
            return await move;
        }
        finally
        {
            if (_moves.GetValueOrDefault(item) == move)
                _moves.Remove(item);
        }
    }

    /// <summary>One after the other: a move that fails must go back to a time that the server has.</summary>
    private async Task<bool> MoveAfterAsync(Task<bool>? earlier, CalendarItem item, DateTime start, DateTime end, string? scope)
    {
        await (earlier ?? Task.CompletedTask);
        if (GetItemFromId(item.id) != item || (sources.Count == 0 && !await FetchSourcesAsync()))
            return false;
        var times = new Dictionary<string, object?> { [CalendarItem.KEY_START] = CalendarTime.ToText(start), [CalendarItem.KEY_END] = CalendarTime.ToText(end) };
        var isMoved = IsInternal(item) ? await MoveOwnAsync(item, times, scope) : await MoveOverrideAsync(item, times);
        if (!isMoved)
            NeedUpdateViews(); // it may be the answer alone that was lost
        return isMoved;
    }

    /// <summary>The times alone are sent: what only this occurrence has must not spread over its series.</summary>
    private async Task<bool> MoveOwnAsync(CalendarItem item, Dictionary<string, object?> times, string? scope)
    {
        var snapshot = item.GetDataAsDic();
        UpdateItem(item, Overlay(snapshot, times), true);
        var isSaved = await PatchEventAsync(item, new(times) { [CalendarItem.KEY_TZID] = CalendarTime.ZONE_ID }, [], scope);
        if (!isSaved && GetItemFromId(item.id) == item)
            UpdateItem(item, snapshot, true);
        return isSaved;
    }

    /// <summary>A feed's event keeps its own start, by which the server knows it.</summary>
    private async Task<bool> MoveOverrideAsync(CalendarItem item, Dictionary<string, object?> times)
    {
        var snapshot = item.annotation?.GetDataAsDic() ?? [];
        var extra = item.annotation?.extra?.GetDataAsDic() ?? [];
        extra[CalendarExtra.KEY_OVERRIDE] = Overlay(item.effectiveOverride?.GetDataAsDic() ?? [], times);
        var change = new Dictionary<string, object?> { [CalendarAnnotation.KEY_EXTRA] = extra };
        UpdateAnnotation(item, Overlay(snapshot, change), true);
        var isSaved = await PatchEventAsync(item, [], change);
        if (!isSaved && GetItemFromId(item.id) == item)
            UpdateAnnotation(item, snapshot, true);
        return isSaved;
    }

    private static Dictionary<string, object?> Overlay(Dictionary<string, object?> record, Dictionary<string, object?> changes) =>
        changes.UnionBy(record, member => member.Key).ToDictionary();
}
