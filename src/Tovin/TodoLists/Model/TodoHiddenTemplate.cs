using static Tovin.TodoLists.UserTodoTemplates;

namespace Tovin.TodoLists;

/// <summary>Finds the hidden template that holds the templates of single tasks, and makes it when it is missing.</summary>
public static class TodoHiddenTemplate
{
    /// <summary>None when the server could not be asked.</summary>
    public static async Task<TodoTemplate?> EnsureAsync(UserTodoTemplates templates) => await templates.EnsureLoadedAsync()
        ? templates.GetStandaloneTasksTemplate() ?? await templates.SaveAsync(() => new WebServiceApiTodoCreateTemplate(new(STANDALONE_TEMPLATE_TITLE, null, null)), null)
        : null;
}
