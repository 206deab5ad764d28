using static Tovin.TodoLists.PopupChooseTodoTemplate;

namespace Tovin.TodoLists;

/// <summary>Makes a list or a single task from a chosen template.</summary>
public static class TodoTemplateUse
{
    /// <summary>For an event or for none. The user's lists hold the result afterwards; a failure has been told.</summary>
    public static Task<bool> InstantiateChoiceAsync(Choice choice, string? eventId)
    {
        var app = AppManager.instance!;
        var lists = app.userManager.todoLists;
        var template = app.userManager.todoTemplates.GetTodoTemplateFromId(choice.templateId);
        return app.SaveAsync(InstantiateAsync, TodoMessages.ofChange);

        async Task<bool> InstantiateAsync() => choice.taskTemplate is { } task
            ? await lists.CreateStandaloneTaskAsync(TodoValues.Of(task), eventId) != null
            : await ApplyListTemplateAsync(lists, choice.templateId!, template?.title, eventId);
    }

    /// <summary>The server does not answer with the new list: all are read again.</summary>
    private static async Task<bool> ApplyListTemplateAsync(UserTodoLists lists, string templateId, string? baseTitle, string? eventId)
    {
        if (!await lists.EnsureLoadedAsync())
            return false;
        var title = string.IsNullOrEmpty(baseTitle) ? null : lists.FindAvailableTitleInScope(baseTitle, eventId, null);
        var isApplied = await new WebServiceApiTodoApplyTemplate(templateId, title, eventId).RunAsync();
        if (isApplied)
            await AppManager.instance!.SaveInBackgroundAsync(lists.CatchUpAsync(), TodoMessages.ofMissingView); // no reason to make it again
        return isApplied;
    }
}
