using Tovin.Accounts;

namespace Tovin.TodoLists;

/// <summary>To-do lists, single tasks and their templates, by themselves or for an event.</summary>
public static class TodoListsFeature
{
    extension(UserManager user)
    {
        public UserTodoLists todoLists => user.account.Get<UserTodoLists>();

        public UserTodoTemplates todoTemplates => user.account.Get<UserTodoTemplates>();

        /// <summary>Reads the lists and the templates again.</summary>
        public Task FetchTodoListsAsync() => Task.WhenAll(user.todoLists.FetchAsync(), user.todoTemplates.FetchAsync());
    }

    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuWidgetToDoLists>();
        app.userManager.Add(account => new UserTodoLists(account));
        app.userManager.Add(account => new UserTodoTemplates(account));
        TodoReminder.AddTo(app);
    }
}
