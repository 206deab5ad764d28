namespace Tovin.Calendar;

/// <summary>The mark of events that have something to do.</summary>
public sealed partial class CalendarManager
{
    /// <summary>Follows the user's lists without waiting for the next fetch. That says nothing of the event's other values, which may be on their way.</summary>
    public void SetHasTodoLists(string eventId, bool hasTodoLists)
    {
        if (GetItemFromId(eventId) is not { } item || item.hasTodoLists == hasTodoLists)
            return;
        Reindex(item, () => item.hasTodoLists = hasTodoLists);
        Raise(CalendarEvent.ITEM_UPDATED, item);
    }
}
