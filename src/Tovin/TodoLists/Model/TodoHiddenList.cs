using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>Finds the hidden list that holds the single tasks of an event, or those without event, and makes it when it is missing.</summary>
public static class TodoHiddenList
{
    /// <summary>How long a creation on its way holds back others for the same event.</summary>
    public const double CREATE_WAIT_SECONDS = 15;

    /// <summary>None when the server could not be asked.</summary>
    public static async Task<TodoList?> EnsureAsync(UserTodoLists lists, string? eventId)
    {
        if (!await lists.EnsureLoadedAsync())
            return null;
        var scope = eventId ?? "";
        if (lists.creating.TryGetValue(scope, out var running))
            await Task.WhenAny(running, Task.Delay(TimeSpan.FromSeconds(CREATE_WAIT_SECONDS), Clock.provider));
        if (lists.GetGlobalTodoListForEvent(eventId) is { } known)
            return known;

        var creation = lists.SaveAsync(() => new WebServiceApiTodoCreateList(new TodoValues(GLOBAL_TODOLIST_TITLE, null, false), eventId), null);
        lists.creating[scope] = creation;
        var made = await creation;
        lists.creating.Remove(scope);
        return made;
    }
}
