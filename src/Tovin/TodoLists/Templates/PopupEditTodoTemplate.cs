using static Tovin.TodoLists.UserTodoTemplates;

namespace Tovin.TodoLists;

/// <summary>Makes, changes or deletes the template of a list. Its tasks have an editor of their own.</summary>
public sealed class PopupEditTodoTemplate() : TodoEditor("TodoTemplate")
{
    private TodoTemplate? _template;

    /// <summary>Once, when the change is saved and just before the editor closes.</summary>
    public event Action<TodoChange, TodoTemplate>? onTodoTemplateChanged;

    /// <summary>Without this the editor makes a new one.</summary>
    public void EditTodoTemplate(TodoTemplate template) => Fill(_template = template);

    protected override Task<bool> EnsureLoadedAsync() => templates.EnsureLoadedAsync();

    /// <summary>A template with the title of the hidden one would vanish.</summary>
    protected override string? FindNameError(string name) =>
        name == STANDALONE_TEMPLATE_TITLE || (_template == null && templates.GetTodoTemplateFromName(name) != null)
            ? "PopupEditTodoTemplate_Error_Already"
            : null;

    protected override async Task<Action?> SaveAsync()
    {
        var saved = await templates.SaveAsync(
            () => _template == null ? new WebServiceApiTodoCreateTemplate(values) : new WebServiceApiTodoUpdateTemplate(_template.id, values), _template?.id);
        return saved == null ? null : Finish(onTodoTemplateChanged, _template == null ? TodoChange.ADDED : TodoChange.UPDATED, saved);
    }

    protected override async Task<Action?> DeleteAsync() =>
        await templates.DeleteTemplateAsync(_template!) ? Finish(onTodoTemplateChanged, TodoChange.DELETED, _template!) : null;
}
