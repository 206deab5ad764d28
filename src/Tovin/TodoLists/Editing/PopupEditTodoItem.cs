using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>Makes, changes or deletes a task of a list, or a single task, which can also be moved from one event to another.</summary>
public sealed class PopupEditTodoItem() : TodoEditor("TodoItem")
{
    /// <summary>Where a moved task still stands while its deletion there has not succeeded.</summary>
    private readonly List<(TodoItem item, string listId)> _leftBehind = [];

    private TodoItem? _todoItem;

    /// <summary>None for a new single task, whose hidden list may not exist yet.</summary>
    private string? _todoListId;

    private string? _originalEventId;

    /// <summary>Once, when the change is saved and just before the editor closes. A moved task is a new one.</summary>
    public event Action<TodoChange, TodoItem>? onTodoItemChanged;

    public void InitNewTodoItem(string todoListId) => _todoListId = todoListId;

    public void InitNewStandaloneTask(string? eventId, bool showEventField) => SetEvent(eventId, showEventField);

    public void EditTodoItem(TodoItem item, string todoListId)
    {
        (_todoItem, _todoListId) = (item, todoListId);
        Fill(item);
        if (lists.GetTodoListFromId(todoListId) is { } holder && IsHiddenList(holder))
            SetEvent(_originalEventId = holder.eventId, true);
    }

    protected override Task<bool> EnsureLoadedAsync() => lists.EnsureLoadedAsync();

    protected override string? FindNameError(string name) =>
        _todoItem == null && lists.GetTodoListFromId(_todoListId)?.GetTodoItemFromName(name) != null ? "PopupEditTodoItem_Error_Already" : null;

    protected override async Task<Action?> SaveAsync()
    {
        var isMoved = _todoItem != null && eventId != _originalEventId;
        var kind = _todoItem == null || isMoved || _leftBehind.Count > 0 ? TodoChange.ADDED : TodoChange.UPDATED;
        var saved = await (isMoved ? RelinkStandaloneTaskAsync() : SendAsync());
        return saved != null && await DeleteLeftBehindAsync() ? Finish(onTodoItemChanged, kind, saved) : null;
    }

    protected override async Task<Action?> DeleteAsync() => await DeleteLeftBehindAsync() && await lists.DeleteItemAsync(_todoItem!, _todoListId!)
        ? Finish(onTodoItemChanged, TodoChange.DELETED, _todoItem!)
        : null;

    private Task<TodoItem?> SendAsync() => _todoListId == null
        ? lists.CreateStandaloneTaskAsync(values, eventId)
        : lists.SaveItemAsync(
            () => _todoItem == null
                ? new WebServiceApiTodoCreateListItem(_todoListId, values)
                : new WebServiceApiTodoUpdateListItem(_todoListId, _todoItem.id, values),
            _todoListId);

    /// <summary>The task is made at its new place first, so that it is never lost. From then on that one is edited: a second try makes no third.</summary>
    private async Task<TodoItem?> RelinkStandaloneTaskAsync()
    {
        if (await lists.CreateStandaloneTaskAsync(values, eventId) is not { } moved)
            return null;
        _leftBehind.Add((_todoItem!, _todoListId!));
        (_todoItem, _todoListId, _originalEventId) = (moved, lists.GetGlobalTodoListForEvent(eventId)?.id, eventId);
        return moved;
    }

    private async Task<bool> DeleteLeftBehindAsync()
    {
        while (_leftBehind is [var (item, listId), ..] && await lists.DeleteItemAsync(item, listId))
            _leftBehind.RemoveAt(0);
        return _leftBehind.Count == 0;
    }
}
