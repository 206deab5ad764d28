using Avalonia.Controls;
using Tovin.TodoLists;
using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.Calendar;

/// <summary>
/// The to-do lists of an event, on its card and in its editor: the single tasks first, then the lists.
/// It shows the user's own lists and no copy of them, so that it always agrees with the to-do tool.
/// </summary>
public partial class EventTodoListsView : UserControl
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly UserTodoLists _lists = AppManager.instance!.userManager.todoLists;

    /// <summary>Lists made for an event that has no id yet.</summary>
    private readonly HashSet<string> _pendingNewEventListIds = [];

    private CalendarItem? _item;
    private bool _canEdit;
    private bool _isFetched;

    public EventTodoListsView()
    {
        InitializeComponent();
        _cards.SetLabel(null);
        _cards.lists.onReordered += OnTodoListsReordered;
        _cards.lists.onCommit += CommitTodoListsReorder;
        _addTodoListButton.Click += (_, _) => OnAddTodoListClicked();
        _addStandaloneTaskButton.Click += (_, _) => OnAddStandaloneTaskClicked();
        _useTemplateButton.Click += (_, _) => _app.popupManager.OpenPopup<PopupChooseTodoTemplate>()
            .Init(choice => _app.Run(() => TodoTemplateUse.InstantiateChoiceAsync(choice, _item!.id)));
    }

    private List<TodoList> pendingLists => [.. _lists.todoLists.Where(list => _pendingNewEventListIds.Contains(list.id) && list.eventId == null)];

    private List<TodoList> eventLists => [.. _lists.GetTodoListsFromEvent(_item?.id), .. pendingLists];

    /// <summary>Once. What is known shows at once; the server is asked for what has changed elsewhere.</summary>
    /// <param name="item">None for an event that is not saved yet.</param>
    public void Init(CalendarItem? item, bool canEdit, Lifetime lifetime)
    {
        (_item, _canEdit) = (item, canEdit);
        _lists.onChanged.Listen(lifetime, UpdateTodoListViews);
        _app.userManager.todoTemplates.onChanged.Listen(lifetime, UpdateTodoListViews);
        UpdateTodoListViews();
        if (item?.id is { } id)
            lifetime.Run(() => FetchAsync(id, lifetime.closing));
    }

    /// <summary>Links the lists that were made before the event was saved. False when one of them is left for another try.</summary>
    public async Task<bool> MigrateNewEventTodoListsAsync(CalendarItem saved)
    {
        _item = saved;
        foreach (var list in pendingLists)
        {
            if (await _lists.LinkAsync(list, saved.id!))
                _pendingNewEventListIds.Remove(list.id);
        }
        UpdateTodoListViews();
        return pendingLists.Count == 0;
    }

    private async Task FetchAsync(string eventId, CancellationToken cancellation)
    {
        _isFetched = await _lists.FetchListsOfEventAsync(eventId, cancellation) != null;
        UpdateTodoListViews();
    }

    private void UpdateTodoListViews()
    {
        var lists = eventLists;
        _cards.Show(lists.FindAll(list => IsHiddenList(list) && list.items.Count > 0), lists.FindAll(list => !IsHiddenList(list)), MakeCard);
        _cards.lists.SetEnabled(_canEdit && _item != null);
        _loadState.ShowStateOf(_lists);
        _loadState.IsVisible &= !_isFetched && _item is { hasTodoLists: true };
        _actions.IsVisible = _canEdit;
        _addStandaloneTaskButton.IsVisible = _item != null;
        _useTemplateButton.IsVisible =
            _item != null && _app.configManager.features.HasTodoListTemplates && _app.userManager.todoTemplates.HasAnyChooseableTemplate();
        if (!_canEdit)
            IsVisible = _cards.IsVisible || _loadState.IsVisible;
    }

    private TodoListView MakeCard(TodoList list)
    {
        var card = new TodoListView();
        card.Init(list, _canEdit, expand: true, insideAgenda: true, TodoListView.ItemFilter.All);
        card.SetHeaderHidden(IsHiddenList(list));
        return card;
    }

    private void OnAddTodoListClicked()
    {
        var editor = _app.popupManager.OpenPopup<PopupEditTodoList>();
        editor.InitNewTodoList(_item?.id, false);
        editor.onTodoListChanged += (_, list) =>
        {
            if (_item == null)
                _pendingNewEventListIds.Add(list.id);
            UpdateTodoListViews();
            editor.onClosed += () => _cards.Reveal(list)?.GoToAddItem(); // after the keyboard has come back
        };
    }

    /// <summary>Single tasks stand at the top, which may be far from the button.</summary>
    private void OnAddStandaloneTaskClicked()
    {
        var editor = _app.popupManager.OpenPopup<PopupEditTodoItem>();
        editor.InitNewStandaloneTask(_item!.id, false);
        editor.onTodoItemChanged += (_, _) => editor.onClosed += () =>
        {
            UpdateLayout();
            _cards.firstRows.BringIntoView();
        };
    }

    private void OnTodoListsReordered(int from, int to)
    {
        var order = eventLists.FindAll(list => !IsHiddenList(list));
        order.Move(from, to);
        _lists.ReorderListsInScope(order.ConvertAll(list => list.id));
    }

    private void CommitTodoListsReorder()
    {
        var order = eventLists.Where(list => !IsHiddenList(list)).Select(list => list.id).ToList();
        _app.Run(() => _app.SaveInBackgroundAsync(_lists.SaveListOrderAsync(order), TodoMessages.ofOrder));
    }
}
