using Avalonia;
using Avalonia.VisualTree;
using Tovin.Calendar;
using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>The card of one list, in the tool and in the agenda. It follows the user's lists by itself, wherever they are changed.</summary>
public sealed class TodoListView : TodoCard, ITextLocalizer
{
    private const string AnchorOwner = nameof(MenuWidgetToDoLists);

    private readonly AppManager _app = AppManager.instance!;
    private readonly UserTodoLists _lists = AppManager.instance!.userManager.todoLists;
    private TodoList _todoList = null!;
    private bool _insideAgenda;
    private ItemFilter _itemFilter;

    public TodoListView()
    {
        _addItemButton.Click += (_, _) => _app.popupManager.OpenPopup<PopupEditTodoItem>().InitNewTodoItem(id);
        _end.onEditClicked += OnEditClicked;
        _rows.onReordered += OnItemsReordered;
        _rows.onCommit += () => _app.Run(() => _app.SaveInBackgroundAsync(_lists.SaveItemOrderAsync(_todoList), TodoMessages.ofOrder));
        GuideAnchors.RegisterAs(this, AnchorOwner, "AddTask", _addItemButton);
    }

    /// <summary>For a host that does not follow the lists itself.</summary>
    public event Action<TodoListEvent, TodoListView>? onTodoListEvent;

    public enum ItemFilter
    {
        All,
        ActiveOnly,
        DoneOnly,
    }

    public enum TodoListEvent
    {
        /// <summary>The list was deleted, or a card without heading has lost its last row.</summary>
        DELETE_VIEW,

        /// <summary>A single task was ticked or unticked, or the list has become completed or is no longer.</summary>
        COMPLETION_CHANGED,
    }

    public string id => _todoList.id;

    private CalendarItem? linkedEvent => _insideAgenda ? null : _app.calendarManager.GetItemFromId(_todoList.eventId);

    /// <summary>Single tasks have no heading that could name their event.</summary>
    private CalendarItem? perTaskEvent => IsHiddenList(_todoList) ? linkedEvent : null;

    private List<TodoItem> shownItems =>
        _todoList.items.FindAll(item => _itemFilter == ItemFilter.All || item.isDone == (_itemFilter == ItemFilter.DoneOnly));

    /// <summary>Once, right after the card is made.</summary>
    /// <param name="insideAgenda">The card stands in its event's own popup, so it does not name the event.</param>
    public void Init(TodoList todoList, bool canEdit, bool expand, bool insideAgenda, ItemFilter itemFilter)
    {
        _todoList = _lists.GetTodoListFromId(todoList.id) ?? todoList;
        (_insideAgenda, _itemFilter) = (insideAgenda, itemFilter);
        InitFrame(canEdit, expand);
        _rows.SetEnabled(canEdit && !(IsHiddenList(_todoList) && _todoList.eventId != null));
        this.WhileAttached(lifetime =>
        {
            _lists.onChanged.Listen(lifetime, OnListsChanged);
            _app.calendarManager.onCalendarEventAction.Listen(lifetime, UpdateView);
            L.AddTextLocalizerListener(this, lifetime);
            UpdateView();
        });
    }

    /// <summary>A guide goes on in the list that the user has just made.</summary>
    public void RegisterNewListAnchors()
    {
        GuideAnchors.RegisterAs(this, AnchorOwner, "NewListAddTask", _addItemButton);
        GuideAnchors.RegisterList(this, "NewListTasks", _rows, AnchorOwner);
    }

    public void OnLanguageChanged() => UpdateView();

    protected override void ShowRows()
    {
        _rows.UpdateRows(shownItems, MakeRow);
        var linked = perTaskEvent;
        foreach (var row in _rows.madeRows.Cast<TodoItemView>())
            row.UpdateView(linked);
    }

    private void OnListsChanged()
    {
        var hadRows = _rows.count > 0;
        UpdateView();
        if (isHeaderHidden)
            IsVisible = _rows.count > 0;
        if (isHeaderHidden && hadRows && _rows.count == 0)
            onTodoListEvent?.Invoke(TodoListEvent.DELETE_VIEW, this);
    }

    private void UpdateView() => Show(_todoList, linkedEvent);

    private TodoItemView MakeRow(TodoItem item)
    {
        var row = new TodoItemView();
        row.Init(item, id, canEdit, perTaskEvent);
        row.onToggled += isDone => _app.Run(() => SaveTickAsync(row, isDone));
        return row;
    }

    private async Task SaveTickAsync(TodoItemView row, bool isTicked)
    {
        var (wasDone, wasCompleted) = (row.item.isDone, _todoList.IsCompleted());
        var host = (Visual?)this.FindAncestorOfType<Popup>() ?? this.FindAncestorOfType<Menu>(); // the card itself may go with this tick
        if (await _app.SavePressAsync(row.item, isTicked, done => _lists.SetDoneAsync(_todoList, row.item, done), TodoMessages.ofChange) is not { } isDone)
            return;
        if (isDone == wasDone)
            _lists.onChanged.Raise(); // a refused tick goes back wherever the task stands
        var isHidden = IsHiddenList(_todoList);
        if (isDone == wasDone || host?.IsAttachedToVisualTree() != true || (!isHidden && wasCompleted == _todoList.IsCompleted()))
            return;
        if (isHidden && !row.IsAttachedToVisualTree()) // it has moved to another card, and a screen reader has gone on to its neighbour
            AccessibilityManager.Announce(string.Format(L.Get(isDone ? "TodoLists_TaskDone" : "TodoLists_TaskOpenAgain"), row.item.label));
        else if (!isHidden && !wasCompleted)
            _app.popupManager.Tell(L.Get("Popup_TodoListCompleted_Title"), L.Get("Popup_TodoListCompleted_Body").Replace("%TITLE%", _todoList.title));
        onTodoListEvent?.Invoke(TodoListEvent.COMPLETION_CHANGED, this);
    }

    /// <summary>Of a card that shows only a part of the list, the open tasks come before the done ones.</summary>
    private void OnItemsReordered(int from, int to)
    {
        var shown = shownItems;
        shown.Move(from, to);
        var others = _todoList.items.Except(shown);
        var order = _itemFilter == ItemFilter.DoneOnly ? others.Concat(shown) : shown.Concat(others);
        _lists.ReorderItems(_todoList, [.. order.Select(item => item.id)]);
    }

    private void OnEditClicked()
    {
        var editor = _app.popupManager.OpenPopup<PopupEditTodoList>();
        editor.EditTodoList(_todoList);
        editor.onTodoListChanged += (kind, _) =>
        {
            if (kind == TodoChange.DELETED)
                onTodoListEvent?.Invoke(TodoListEvent.DELETE_VIEW, this);
        };
    }
}
