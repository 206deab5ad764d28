namespace Tovin.Calendar;

/// <summary>Events that the user moves: they stand at their new time at once, and go back when the server does not agree.</summary>
public sealed partial class CalendarManager
{
    /// <summary>The events whose move is on its way: the times that the user wants, and those that the server has.</summary>
    private readonly Dictionary<CalendarItem, (Dictionary<string, object?> Wanted, Dictionary<string, object?> Served)> _moves = [];

    /// <summary>Runs to its end even when its screen closes. False: the event is where it was, or where a later move has put it.</summary>
    /// <param name="scope">Counts for the user's own events; of a feed's series only this occurrence moves.</param>
    public async Task<bool> MoveEventAsync(CalendarItem item, DateTime start, DateTime end, string? scope)
    {
        if (sources.Count == 0 && !await FetchSourcesAsync())
            return false;
        var times = new Dictionary<string, object?>
        {
            [CalendarItem.KEY_START] = CalendarTime.ToText(start),
            [CalendarItem.KEY_END] = CalendarTime.ToText(CalendarTime.ToEndTimestamp(start, end - start)),
        };
        _moves[item] = (times, _moves.TryGetValue(item, out var earlier) ? earlier.Served : GetTimes(item));
        Place(item, times);
        var isMoved = await PatchEventAsync(item, () => ToPatch(item, times), IsInternal(item) ? scope : null);
        if (_moves.TryGetValue(item, out var last) && last.Wanted == times)
        {
            _moves.Remove(item);
            Place(item, last.Served);
        }
        return isMoved;
    }

    /// <summary>The times alone are sent: what only this occurrence has must not spread over its series.</summary>
    private static EventPatch ToPatch(CalendarItem item, Dictionary<string, object?> times) =>
        new(new(times) { [CalendarItem.KEY_ALL_DAY] = item.allDay }, new() { [CalendarAnnotation.KEY_EXTRA] = GetExtraWith(item, times) });

    /// <summary>What the server has of the user's layer on this occurrence, without a move that is still on its way.</summary>
    private Dictionary<string, object?> GetExtra(CalendarItem item) =>
        GetExtraWith(item, _moves.TryGetValue(item, out var move) && !IsInternal(item) ? move.Served : []);

    private static Dictionary<string, object?> GetExtraWith(CalendarItem item, Dictionary<string, object?> times)
    {
        var extra = item.annotation?.extra?.GetDataAsDic() ?? [];
        extra[CalendarExtra.KEY_OVERRIDE] = item.effectiveOverride?.GetDataAsDic();
        CalendarExtra.SetOverride(extra, times);
        return extra;
    }

    /// <summary>An answer to an earlier change has come: the event stays where the user has put it since.</summary>
    private void KeepMove(CalendarItem item)
    {
        if (!_moves.TryGetValue(item, out var move))
            return;
        _moves[item] = move with { Served = GetTimes(item) };
        Place(item, move.Wanted);
    }

    /// <summary>A feed's event keeps its own start, by which the server knows it.</summary>
    private void Place(CalendarItem item, Dictionary<string, object?> times)
    {
        if (GetItemFromId(item.id) != item)
            return; // it has been deleted meanwhile
        if (IsInternal(item))
        {
            UpdateItem(item, Overlay(item.GetDataAsDic(), times), true);
            return;
        }
        UpdateAnnotation(item, Overlay(item.annotation?.GetDataAsDic() ?? [], new() { [CalendarAnnotation.KEY_EXTRA] = GetExtraWith(item, times) }), true);
    }

    /// <summary>Of a feed's event those that the user has given it; none where it follows the feed.</summary>
    private Dictionary<string, object?> GetTimes(CalendarItem item)
    {
        var record = IsInternal(item) ? item.GetDataAsDic() : item.effectiveOverride?.GetDataAsDic();
        return new[] { CalendarItem.KEY_START, CalendarItem.KEY_END }.ToDictionary(key => key, key => DicTools.GetValue(record, key));
    }

    private static Dictionary<string, object?> Overlay(Dictionary<string, object?> record, Dictionary<string, object?> changes) =>
        changes.UnionBy(record, member => member.Key).ToDictionary();
}
