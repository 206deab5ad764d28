using Tovin.Accounts;
using Tovin.Calendar;

namespace Tovin.TodoLists;

/// <summary>The signed-in user's to-do lists, by position. Titles are compared exactly.</summary>
public sealed partial class UserTodoLists : TodoStore<UserTodoLists.TodoList>
{
    /// <summary>Marks the list that holds the single tasks of an event, or those without event. The user never sees it as a list.</summary>
    public const string GLOBAL_TODOLIST_TITLE = "__global_tasks__";

    private const int LastTitleNumber = 999;

    /// <summary>Stands for the lists themselves where an order has the id of its list.</summary>
    private const string AllLists = "";

    /// <summary>The orders that the user has given and the server does not have yet. An older answer must not bring back the former one.</summary>
    private readonly Dictionary<string, List<string>> _orders = [];

    /// <summary>The events that the agenda was told have something to do.</summary>
    private HashSet<string> _marked = [];

    public UserTodoLists(Account account) : base(account)
    {
        var calendar = account.Get<CalendarManager>();
        calendar.onCalendarEventAction.Listen(account.lifetime, change =>
        {
            if (change.kind != CalendarManager.CalendarEvent.ITEM_INIT_DONE || !isLoaded)
                return;
            foreach (var item in calendar.allItems.Where(item => item.hasTodoLists != _marked.Contains(item.id!)))
                calendar.SetHasTodoLists(item.id!, !item.hasTodoLists); // the events may be older than the last change of the lists
        });
    }

    public IReadOnlyList<TodoList> todoLists => records;

    /// <summary>The hidden lists that are being made, by event.</summary>
    internal Dictionary<string, Task> creating { get; } = [];

    public static bool IsHiddenList(TodoList? list) => list?.title == GLOBAL_TODOLIST_TITLE;

    public TodoList? GetTodoListFromId(string? id) => records.WithId(id);

    /// <summary>The hidden one included; none without an event.</summary>
    public List<TodoList> GetTodoListsFromEvent(string? eventId) => ScopeOf(eventId) == null ? [] : records.FindAll(list => list.eventId == eventId);

    public TodoList? GetGlobalTodoList() => GetGlobalTodoListForEvent(null);

    public TodoList? GetGlobalTodoListForEvent(string? eventId) => records.Find(list => list.eventId == ScopeOf(eventId) && IsHiddenList(list));

    /// <summary>Whether another list of the same event, or of no event, has this title.</summary>
    public bool HasListWithTitleInScope(string title, string? eventId, string? excludeListId) =>
        records.Exists(list => list.id != excludeListId && list.eventId == ScopeOf(eventId) && list.title == title);

    /// <summary>The title itself when it is free, else with the first free number: "Courses (2)".</summary>
    public string FindAvailableTitleInScope(string baseTitle, string? eventId, string? excludeListId) =>
        Enumerable.Range(1, LastTitleNumber).Select(number => number == 1 ? baseTitle : $"{baseTitle} ({number})")
            .FirstOrDefault(title => !HasListWithTitleInScope(title, eventId, excludeListId))
        ?? $"{baseTitle} ({Guid.NewGuid().ToString()[..4]})";

    /// <summary>Takes a list that the server has answered with.</summary>
    public TodoList UpdateTodoList(TodoList todoList) => Put(todoList);

    /// <summary>Puts the lists of one event, or of none, in a new order here; <see cref="SaveListOrderAsync"/> tells the server.</summary>
    public void ReorderListsInScope(IEnumerable<string> orderedIds)
    {
        _orders[AllLists] = [.. orderedIds];
        Changed();
    }

    /// <summary>Puts the tasks of a list in a new order here; <see cref="SaveItemOrderAsync"/> tells the server.</summary>
    public void ReorderItems(TodoList list, IEnumerable<string> orderedIds)
    {
        _orders[list.id] = [.. orderedIds];
        Changed();
    }

    protected override void Changed()
    {
        foreach (var (id, order) in _orders)
        {
            if (id == AllLists)
                records.Reorder(order);
            else
                records.WithId(id)?.items.Reorder(order);
        }
        records.SortBy(list => list.position);
        if (!account.hasEnded)
            MarkEvents();
        base.Changed();
    }

    private static string? ScopeOf(string? eventId) => eventId is "" ? null : eventId;

    /// <summary>An emptied holder of single tasks does not count: the user would find nothing behind the mark.</summary>
    private void MarkEvents()
    {
        var former = _marked;
        _marked = [.. records.Where(list => !IsHiddenList(list) || list.items.Count > 0).Select(list => list.eventId).OfType<string>()];
        foreach (var eventId in former.Union(_marked).ToList())
            account.Get<CalendarManager>().SetHasTodoLists(eventId, _marked.Contains(eventId));
    }
}
