namespace Tovin.TodoLists;

internal static class TodoNotice
{
    /// <summary>Stands in for lists or templates that have not come: on their way, or failed with a way to try again.</summary>
    public static void ShowStateOf<T>(this ListNotice notice, TodoStore<T> store) where T : TodoGroup
    {
        var app = AppManager.instance!;
        if (store.isLoaded)
            notice.Hide();
        else if (store.hasFailed)
            notice.ShowFailure(() => app.Run(() => app.userManager.FetchTodoListsAsync()));
        else
            notice.Show("Global_Loading");
    }
}
