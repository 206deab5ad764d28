namespace Tovin.Calendar;

/// <summary>The mark of events that have something to do.</summary>
public sealed partial class CalendarManager
{
    /// <summary>Follows the user's lists without waiting for the next fetch.</summary>
    public void SetHasTodoLists(string eventId, bool hasTodoLists)
    {
        if (GetItemFromId(eventId) is not { } item || item.hasTodoLists == hasTodoLists)
            return;
        SetKnownNow(item);
        Reindex(item, () => item.hasTodoLists = hasTodoLists);
        Raise(CalendarEvent.ITEM_UPDATED, item);
    }
}
