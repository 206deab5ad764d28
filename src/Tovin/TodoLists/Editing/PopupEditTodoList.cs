using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>Makes a list, or changes, links, deletes one or makes a template of it. Its tasks have an editor of their own.</summary>
public sealed class PopupEditTodoList : TodoEditor
{
    private TodoList? _todoList;

    public PopupEditTodoList() : base("TodoList") => _toTemplateButton.Click += (_, _) => OnToTemplateClicked();

    /// <summary>Once, when the change is saved and just before the editor closes.</summary>
    public event Action<TodoChange, TodoList>? onTodoListChanged;

    public void InitNewTodoList(string? eventId, bool showEventField) => SetEvent(eventId, showEventField);

    public void EditTodoList(TodoList list)
    {
        _todoList = list;
        Fill(list);
        // Fill records only the typed values as the starting state; this call records the event
        // too, so an untouched form raises no question on leaving.
        SetEvent(list.eventId, true);
        _toTemplateButton.IsVisible = true;
    }

    protected override Task<bool> EnsureLoadedAsync() => lists.EnsureLoadedAsync();

    /// <summary>A list with the title of the hidden ones would vanish.</summary>
    protected override string? FindNameError(string name) =>
        name == GLOBAL_TODOLIST_TITLE || lists.HasListWithTitleInScope(name, eventId, _todoList?.id) ? "PopupEditTodoList_Error_TitleInScope" : null;

    protected override async Task<Action?> SaveAsync()
    {
        // The unlinks flag depends on the event the list had before, not on the one now chosen.
        var saved = await lists.SaveAsync(
            () => _todoList == null
                ? new WebServiceApiTodoCreateList(values, eventId)
                : new WebServiceApiTodoUpdateList(_todoList.id, values, eventId, unlinks: _todoList.eventId != null),
            _todoList?.id);
        return saved == null ? null : Finish(onTodoListChanged, _todoList == null ? TodoChange.ADDED : TodoChange.UPDATED, saved);
    }

    protected override async Task<Action?> DeleteAsync() =>
        await lists.DeleteListAsync(_todoList!) ? Finish(onTodoListChanged, TodoChange.DELETED, _todoList!) : null;

    private void OnToTemplateClicked()
    {
        var question = popups.Ask("PopupConfirm_ConvertListToTemplate_Title", "PopupConfirm_ConvertListToTemplate_Body", "TodoLists_CreateTemplate");
        // The inner handler is attached only once the user confirms, so closing the question
        // otherwise sends nothing.
        question.onValidPopup += () => question.onClosed += () => Submit(ConvertToTemplateAsync);
    }

    /// <summary>
    /// Only the list's id is sent, none of the form's values.
    /// </summary>
    private async Task<Action?> ConvertToTemplateAsync() => await templates.SaveAsync(() => new WebServiceApiTodoConvertListToTemplate(_todoList!.id), null) == null
        ? null
        : () => popups.Tell(L.Get("Popup_ListConvertedToTemplate_Title"), L.Get("Popup_ListConvertedToTemplate_Body"));
}
