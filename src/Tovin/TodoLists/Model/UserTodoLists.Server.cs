namespace Tovin.TodoLists;

/// <summary>The lists' traffic with the server.</summary>
public sealed partial class UserTodoLists
{
    /// <summary>Reads the lists of one event again and answers with the stored ones; none without a good answer.</summary>
    public async Task<List<TodoList>?> FetchListsOfEventAsync(string eventId, CancellationToken cancellation = default)
    {
        if (await turns.ReadAsync(() => new WebServiceApiCalendarGetEventTodoLists(eventId).ReadAsync(cancellation)) is not { } fresh)
            return null;
        var kept = fresh.ConvertAll(records.Put);
        records.RemoveAll(list => list.eventId == eventId && !kept.Contains(list));
        Changed();
        return GetTodoListsFromEvent(eventId);
    }

    /// <summary>Gives a list to an event, as when that event has just been saved for the first time.</summary>
    public async Task<bool> LinkAsync(TodoList list, string eventId) =>
        await SaveAsync(() => new WebServiceApiTodoUpdateList(list.id, TodoValues.Of(list), eventId), list.id) != null;

    public Task<bool> DeleteListAsync(TodoList list) => DeleteAsync(new WebServiceApiTodoDeleteList(list.id), list.id, records, list.id);

    /// <summary>Adds a single task to those of an event, or of none.</summary>
    public async Task<TodoItem?> CreateStandaloneTaskAsync(TodoValues values, string? eventId) =>
        await TodoHiddenList.EnsureAsync(this, eventId) is { } holder
            ? await SaveItemAsync(() => new WebServiceApiTodoCreateListItem(holder.id, values), holder.id)
            : null;

    public async Task<bool> SetDoneAsync(TodoList list, TodoItem item, bool isDone) =>
        await SaveItemAsync(() => new WebServiceApiTodoUpdateListItem(list.id, item.id, TodoValues.Of(item), isDone, list.eventId), list.id) != null;

    public Task<bool> DeleteItemAsync(TodoItem item, string todoListId) =>
        DeleteAsync(new WebServiceApiTodoDeleteListItem(todoListId, item.id), todoListId, GetTodoListFromId(todoListId)?.items, item.id);

    /// <summary>After a failure the order stays as it is here, until the next fetch.</summary>
    public Task<bool> SaveListOrderAsync(IEnumerable<string> orderedIds) =>
        SaveOrderAsync(AllLists, () => new WebServiceApiTodoReorderLists(orderedIds), "[MenuWidgetToDoLists] List");

    /// <inheritdoc cref="SaveListOrderAsync"/>
    public Task<bool> SaveItemOrderAsync(TodoList list) =>
        SaveOrderAsync(list.id, () => new WebServiceApiTodoReorderItems(list.id, list.items.Select(item => item.id)), "[TodoListView] Item");

    protected override WebServiceBase<List<TodoList>> MakeFetch() => new WebServiceApiTodoGetLists();

    private Task<bool> SaveOrderAsync(string orderId, Func<WebServiceBase> makeCall, string what) => ChangeAsync(orderId, async () =>
    {
        var (call, sent) = (makeCall(), _orders.GetValueOrDefault(orderId));
        if (!await call.RunAsync())
            AppLog.Warning($"{what} reorder commit failed. err={call.error}");
        if (_orders.GetValueOrDefault(orderId) == sent)
            _orders.Remove(orderId);
        return !call.hasFailed;
    });
}
