using Tovin.Accounts;

namespace Tovin.Calendar;

/// <summary>
/// The signed-in user's calendar: every event known here, by day and by id, as the server gave it last.
/// An event stands under the day on which it starts, whatever its length.
/// </summary>
public sealed partial class CalendarManager : IAccountData
{
    private readonly Dictionary<DateOnly, List<CalendarItem>> _itemsByDay = [];
    private readonly Dictionary<string, CalendarItem> _itemsById = [];
    private readonly Dictionary<CalendarItem, DateOnly> _dayByItem = [];

    /// <summary>Those that also fill later days.</summary>
    private readonly HashSet<CalendarItem> _longItems = [];

    private readonly HashSet<DateOnly> _knownDays = [];
    private readonly Account _account;
    private readonly MonthCache? _cache;

    /// <summary>The user's last known events are there at once.</summary>
    public CalendarManager(Account account)
    {
        _account = account;
        (_retry, _refresh) = (new Latest(account.lifetime), new Latest(account.lifetime));
        Clock.onDayChanged.Listen(account.lifetime, FollowClock);
        if (account.userId <= 0)
            return;
        var cache = new MonthCache(account, GetItemsOfMonth, _knownDays);
        cache.LoadFromDisk().ForEach(AddToIndex);
        _cache = cache; // only now: what has just been read needs no writing
    }

    /// <summary>Every change of the events, with the event if it is a single one.</summary>
    public Signal<(CalendarEvent kind, CalendarItem? item)> onCalendarEventAction { get; } = new();

    public enum CalendarEvent { ITEM_INIT_DONE, ITEM_ADDED, ITEM_REMOVED, ITEM_UPDATED, ANNOTATION_UPDATED, NEED_UPDATED_VIEWS }

    /// <summary>What the agenda shows at a time.</summary>
    public enum Period { Day, Week, Month, Year }

    /// <summary>The user's calendars; empty until the server has named them.</summary>
    public List<CalendarSource> sources { get; private set; } = [];

    /// <summary>All events that have an id, as they are now: the list does not follow later changes.</summary>
    public List<CalendarItem> allItems => [.. _itemsById.Values];

    public void AddItem(CalendarItem item, bool notify)
    {
        SetKnownNow(item);
        AddToIndex(item);
        if (notify)
            Raise(CalendarEvent.ITEM_ADDED, item);
    }

    public void RemoveItem(CalendarItem item, bool notify)
    {
        SetKnownNow(item);
        RemoveItemFromIndex(item);
        if (notify)
            Raise(CalendarEvent.ITEM_REMOVED, item);
    }

    /// <summary>Gives the event the values of a record. It stays the same object, so that whoever holds it sees them.</summary>
    public void UpdateItem(CalendarItem item, Dictionary<string, object?> dic, bool notify)
    {
        SetKnownNow(item);
        Reindex(item, () => item.UpdateData(dic));
        if (notify)
            Raise(CalendarEvent.ITEM_UPDATED, item);
    }

    /// <summary>Gives the event the values of an annotation record, which may move it to another day.</summary>
    public void UpdateAnnotation(CalendarItem item, Dictionary<string, object?>? dic, bool notify)
    {
        SetKnownNow(item);
        Reindex(item, () => item.UpdateAnnotation(dic));
        if (notify)
            Raise(CalendarEvent.ANNOTATION_UPDATED, item);
    }

    /// <summary>Has the views draw and fetch anew what they show.</summary>
    public void NeedUpdateViews() => Raise(CalendarEvent.NEED_UPDATED_VIEWS);

    public CalendarItem? GetItemFromId(string? id) => string.IsNullOrEmpty(id) ? null : _itemsById.GetValueOrDefault(id);

    /// <summary>The events that start on a day, in no order. Look at the list at once and do not keep it; none when there never was one.</summary>
    public IReadOnlyList<CalendarItem>? GetItemsForDay(DateTime date) => _itemsByDay.GetValueOrDefault(DateOnly.FromDateTime(date));

    /// <summary>The events that a day shows: those that start on it, after those that have started before and still fill it.</summary>
    public List<CalendarItem> GetShownItems(DateTime date) =>
        [.. _longItems.Where(item => item.startDateWithOverride.Date < date.Date && item.lastDayWithOverride >= date.Date), .. GetItemsForDay(date) ?? []];

    /// <summary>The lists of the seven days from Monday on, or of the one day; none for longer periods.</summary>
    public IReadOnlyList<CalendarItem>?[]? GetItems(DateTime date, Period period) => period switch
    {
        Period.Day => [GetItemsForDay(date)],
        Period.Week => [.. Enumerable.Range(0, 7).Select(day => GetItemsForDay(GetFirstDayOfWeek(date).AddDays(day)))],
        _ => null,
    };

    /// <summary>The events that start on the days from one to another, both included, day by day.</summary>
    public List<CalendarItem> GetItems(DateTime startDate, DateTime endDate)
    {
        var items = new List<CalendarItem>();
        for (var day = startDate.Date; day <= endDate; day = day.AddDays(1))
            items.AddRange(GetItemsForDay(day) ?? []);
        return items;
    }

    /// <summary>The same, after the events that have started before and still fill the first day.</summary>
    public List<CalendarItem> GetShownItems(DateTime startDate, DateTime endDate) =>
        [.. GetShownItems(startDate), .. GetItems(startDate.Date.AddDays(1), endDate)];

    /// <summary>Those of them that have an id, by it.</summary>
    public Dictionary<string, CalendarItem> GetItemsInRangeById(DateTime from, DateTime to) =>
        GetShownItems(from, to).Where(item => !string.IsNullOrEmpty(item.id)).ToDictionary(item => item.id!);

    /// <summary>The Monday of the date's week; the time of day stays.</summary>
    public static DateTime GetFirstDayOfWeek(DateTime date) => date.AddDays(-(((int)date.DayOfWeek + 6) % 7));

    /// <summary>The moment at which a day or week begins; other periods leave the date as it is.</summary>
    public static DateTime GetFirstDate(DateTime date, Period period) => period switch
    {
        Period.Day => date.Date,
        Period.Week => GetFirstDayOfWeek(date).Date,
        _ => date,
    };

    public CalendarSource? GetSourceFromId(string? id) => sources.Find(source => source.id == id);

    public CalendarSource? GetSourceFromProvider(string provider) => sources.Find(source => source.provider == provider);

    /// <summary>Whether the event is the user's own, which can be changed and deleted; those of feeds only take an annotation.</summary>
    public bool IsInternal(CalendarItem item) => GetSourceFromId(item.sourceId)?.isInternal == true;

    private IEnumerable<CalendarItem> GetItemsOfMonth(DateOnly firstDay) =>
        GetItems(firstDay.ToDateTime(default), firstDay.AddMonths(1).AddDays(-1).ToDateTime(default));

    /// <summary>The store holds one object for an id: the last one takes the place of an earlier one.</summary>
    private void AddToIndex(CalendarItem item)
    {
        RemoveItemFromIndex(item);
        if (GetItemFromId(item.id) is { } earlier)
            RemoveItemFromIndex(earlier);
        var day = GetDay(item);
        if (!_itemsByDay.TryGetValue(day, out var items))
            _itemsByDay[day] = items = [];
        items.Add(item);
        _dayByItem[item] = day;
        if (IsLong(item))
            _longItems.Add(item);
        if (!string.IsNullOrEmpty(item.id))
            _itemsById[item.id] = item;
        _cache?.MarkMonthDirty(day);
    }

    /// <summary>Finds the event where it was put, even if its start has changed since.</summary>
    private void RemoveItemFromIndex(CalendarItem item)
    {
        if (!_dayByItem.Remove(item, out var day))
            return;
        _itemsByDay[day].Remove(item);
        _longItems.Remove(item);
        if (!string.IsNullOrEmpty(item.id))
            _itemsById.Remove(item.id);
        _cache?.MarkMonthDirty(day);
    }

    /// <summary>Far from home some events stand on the day before or after.</summary>
    private void FollowClock()
    {
        foreach (var item in _dayByItem.Keys.Where(item => GetDay(item) != _dayByItem[item] || IsLong(item) != _longItems.Contains(item)).ToList())
            AddToIndex(item);
        Raise(CalendarEvent.ITEM_INIT_DONE);
    }

    private void Reindex(CalendarItem item, Action change)
    {
        RemoveItemFromIndex(item);
        try
        {
            change();
        }
        finally
        {
            AddToIndex(item);
        }
    }

    private static DateOnly GetDay(CalendarItem item) => DateOnly.FromDateTime(item.startDateWithOverride);

    private static bool IsLong(CalendarItem item) => item.lastDayWithOverride > item.startDateWithOverride.Date;

    private void Raise(CalendarEvent kind, CalendarItem? item = null) => onCalendarEventAction.Raise((kind, item));
}
