using static Tovin.TodoLists.PopupChooseTodoTemplate;
using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>What the tool's three buttons do, and the order of the lists without event.</summary>
public partial class MenuWidgetToDoLists
{
    /// <summary>The last list made here: a guide goes on in its card.</summary>
    private string? _newListId;

    private void OnCreateListClicked()
    {
        _notice.Hide();
        if (_currentTab == Tab.Templates)
        {
            var templateEditor = _app.popupManager.OpenPopup<PopupEditTodoTemplate>();
            templateEditor.onTodoTemplateChanged += (_, template) => templateEditor.onClosed += () => Reveal(template)?.GoToAddItem();
            return;
        }
        var editor = _app.popupManager.OpenPopup<PopupEditTodoList>();
        editor.InitNewTodoList(null, _currentTab == Tab.EventLinked);
        editor.onTodoListChanged += (_, list) => editor.onClosed += () => ShowNewList(list); // after the keyboard has come back
    }

    private void OnAddStandaloneTaskClicked()
    {
        _notice.Hide();
        if (_currentTab == Tab.Templates)
        {
            var templateEditor = _app.popupManager.OpenPopup<PopupEditTodoTemplateItem>();
            templateEditor.InitNewTodoTemplateItem(null);
            templateEditor.onTodoTemplateItemChanged += (_, _) => templateEditor.onClosed += () => Reveal(_templates.GetStandaloneTasksTemplate());
            return;
        }
        var editor = _app.popupManager.OpenPopup<PopupEditTodoItem>();
        editor.InitNewStandaloneTask(null, _currentTab == Tab.EventLinked);
        editor.onTodoItemChanged += (_, item) => editor.onClosed += () => ShowMade(_lists.todoLists.FirstOrDefault(list => list.items.Contains(item)));
    }

    private void OnTemplateChosen(Choice choice)
    {
        _notice.Hide();
        if (_currentTab == Tab.EventLinked)
            TodoEventField.PickEvent(eventId => Run(() => InstantiateChoiceAsync(choice, eventId)));
        else
            Run(() => InstantiateChoiceAsync(choice, null));
    }

    private async Task InstantiateChoiceAsync(Choice choice, string? eventId)
    {
        var former = _lists.todoLists.ToList();
        if (await TodoTemplateUse.InstantiateChoiceAsync(choice, eventId) && !lifetime.hasEnded)
            Reveal(choice.isStandaloneTask ? _lists.GetGlobalTodoListForEvent(eventId) : _lists.todoLists.Except(former).LastOrDefault())?.Expand();
    }

    private void ShowNewList(TodoList list)
    {
        _newListId = list.id;
        if (ShowMade(list) is not TodoListView card)
            return;
        card.RegisterNewListAnchors();
        card.GoToAddItem();
    }

    /// <summary>What was just made must not seem lost: its card comes into view, or a line says on which tab it stands.</summary>
    private TodoCard? ShowMade(TodoList? list)
    {
        if (_currentTab == Tab.EventLinked && list is { eventId: null })
        {
            _notice.Show("MenuWidgetTodoLists_SavedInStandalone", "success");
            AccessibilityManager.Announce(L.Get("MenuWidgetTodoLists_SavedInStandalone"), nameof(Form)); // in place of the editor's "saved"
        }
        return Reveal(list);
    }

    /// <summary>Scrolls to the card of a list or template; none when this tab has none.</summary>
    private TodoCard? Reveal(TodoGroup? group) => _categories.Values.Select(view => view.Reveal(group)).FirstOrDefault(card => card != null);

    /// <summary>The single tasks and the completed lists come after the open lists.</summary>
    private void OnStandaloneListsReordered(int from, int to)
    {
        var open = sections.GetLists(Tab.Standalone, Category.General);
        open.Move(from, to);
        _lists.ReorderListsInScope([.. open.Union(_lists.todoLists.Where(list => list.eventId == null)).Select(list => list.id)]);
    }

    private void CommitStandaloneListsReorder()
    {
        var order = _lists.todoLists.Where(list => list.eventId == null).Select(list => list.id);
        _app.Run(() => _app.SaveInBackgroundAsync(_lists.SaveListOrderAsync(order), TodoMessages.ofOrder));
    }
}
