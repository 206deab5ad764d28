using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>Makes, changes or deletes a task of a template, or the template of a single task. Titles may repeat.</summary>
public sealed class PopupEditTodoTemplateItem() : TodoEditor("TodoTemplateItem")
{
    private TodoItem? _item;
    private string? _templateId;

    /// <summary>Once, when the change is saved and just before the editor closes.</summary>
    public event Action<TodoChange, TodoItem>? onTodoTemplateItemChanged;

    protected override string failureId => "Social_Error_Generic";

    /// <param name="templateId">None for the template of a single task, whose hidden holder may not exist yet.</param>
    public void InitNewTodoTemplateItem(string? templateId) => _templateId = templateId;

    public void EditTodoTemplateItem(TodoItem item, string templateId)
    {
        _templateId = templateId;
        Fill(_item = item);
    }

    protected override Task<bool> EnsureLoadedAsync() => templates.EnsureLoadedAsync();

    protected override async Task<Action?> SaveAsync()
    {
        if ((_templateId ?? (await TodoHiddenTemplate.EnsureAsync(templates))?.id) is not { } templateId)
            return null;
        var saved = await templates.SaveItemAsync(
            () => _item == null ? new WebServiceApiTodoCreateTemplateItem(templateId, values) : new WebServiceApiTodoUpdateTemplateItem(templateId, _item.id, values),
            templateId);
        return saved == null ? null : Finish(onTodoTemplateItemChanged, _item == null ? TodoChange.ADDED : TodoChange.UPDATED, saved);
    }

    protected override async Task<Action?> DeleteAsync() =>
        await templates.DeleteItemAsync(_item!, _templateId!) ? Finish(onTodoTemplateItemChanged, TodoChange.DELETED, _item!) : null;
}
