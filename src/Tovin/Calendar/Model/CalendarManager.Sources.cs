namespace Tovin.Calendar;

/// <summary>The list of the user's calendars, and what a change of one means for its events.</summary>
public sealed partial class CalendarManager
{
    private long _sourcesKnownAt;

    /// <summary>Loads the calendars, from which events take their colours; false, and nothing has changed, without a good answer.</summary>
    public async Task<bool> FetchSourcesAsync()
    {
        var asked = ++_moment;
        if (await new WebServiceApiCalendarGetSources().ReadAsync() is not { } served)
            return false;
        if (asked > _sourcesKnownAt || sources.Count == 0)
            (sources, _sourcesKnownAt) = (served, asked);
        Raise(CalendarEvent.ITEM_INIT_DONE);
        return true;
    }

    public void AddSource(CalendarSource source)
    {
        _sourcesKnownAt = ++_moment;
        sources.RemoveAll(known => known.id == source.id);
        sources.Add(source);
        RefreshSoon();
    }

    /// <summary>Its events go with it, also those of months that are not looked at now.</summary>
    public void RemoveSource(CalendarSource source)
    {
        _sourcesKnownAt = ++_moment;
        sources.RemoveAll(known => known.id == source.id);
        RemoveItemsOf(source, DateTime.MinValue);
    }

    /// <summary>Makes here the change that the server has made. A calendar that is off shows no events, an archived one its past ones.</summary>
    public void UpdateSource(CalendarSource source, Action<CalendarSource> change)
    {
        _sourcesKnownAt = ++_moment;
        source = GetSourceFromId(source.id) ?? source; // the list may have been loaded anew meanwhile
        change(source);
        RemoveItemsOf(source, source.health switch
        {
            CalendarSource.Health.DISABLED => DateTime.MinValue,
            CalendarSource.Health.ARCHIVED => Clock.UtcNow,
            _ => DateTime.MaxValue,
        });
        RefreshSoon();
    }

    private void RemoveItemsOf(CalendarSource source, DateTime afterUtc)
    {
        foreach (var item in allItems.Where(item => item.sourceId == source.id && item.startDateUtc > afterUtc))
            RemoveItem(item, false);
        Raise(CalendarEvent.ITEM_INIT_DONE);
    }
}
