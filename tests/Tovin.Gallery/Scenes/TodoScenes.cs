/*
 * Shows the to-do tool on each of its tabs, its editing popups and a single card. Tool walks from
 * the home screen to the wanted tab and then runs an optional last step, such as expanding a card.
 * The scenes name lists by title, and List and CardOf turn that title into the data or the card on
 * screen, so the user's lists must be loaded and contain those titles.
 */
using Avalonia.Controls;
using Avalonia.VisualTree;
using Tovin.TodoLists;
using static Tovin.TodoLists.MenuWidgetToDoLists;
using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.Gallery;

/// <summary>The to-do tool with Léa's lists, its editors, and the card as the agenda shows it.</summary>
static class TodoScenes
{
    public static readonly Scene[] All =
    [
        Tool("with the agenda", Tab.EventLinked, stage => CardOf(stage, "Réviser les statistiques").Expand()),
        Tool("lists", Tab.Standalone, stage => CardOf(stage, "Courses").Expand()),
        Tool("reordering", Tab.Standalone, stage => CardOf(stage, "Courses").FindAncestorOfType<ReorderableList>()!.EnterReorderMode()),
        Tool("templates", Tab.Templates),
        Scene.Popup<PopupEditTodoList>("TodoLists/PopupEditTodoList", editor => editor.EditTodoList(List("Réviser les statistiques"))),
        Scene.Popup<PopupEditTodoItem>("TodoLists/PopupEditTodoItem", editor => editor.InitNewStandaloneTask(null, true)),
        Scene.Popup<PopupEditTodoTemplate>("TodoLists/PopupEditTodoTemplate", editor => editor.EditTodoTemplate(templates.listTemplates[0])),
        Scene.Popup<PopupEditTodoTemplateItem>("TodoLists/PopupEditTodoTemplateItem", editor => editor.InitNewTodoTemplateItem(null)),
        Scene.Popup<PopupChooseTodoTemplate>("TodoLists/PopupChooseTodoTemplate"),
        Scene.Of("TodoLists/TodoListView to read", () =>
        {
            var card = new TodoListView();
            card.Init(List("Réviser les statistiques"), false, true, true, TodoListView.ItemFilter.All);
            return new StackPanel { Children = { card } };
        }),
    ];

    /// <summary>
    /// Looked up at each use, since the app and its user data must exist by then; the delegates in
    /// the array put that off until a scene runs.
    /// </summary>
    private static UserTodoTemplates templates => AppManager.instance!.userManager.todoTemplates;

    /// <summary>
    /// Takes the first list with exactly this title and throws when there is none, so renaming a
    /// sample list breaks the scenes that use it.
    /// </summary>
    private static TodoList List(string title) => AppManager.instance!.userManager.todoLists.todoLists.First(list => list.title == title);

    /// <summary>
    /// Goes from title to list to id, and then searches the current screen for the card with that
    /// id. It finds only cards already in the visual tree, on the tab that is showing.
    /// </summary>
    private static TodoListView CardOf(Stage stage, string title) =>
        stage.app.menuManager.currentMenu!.GetVisualDescendants().OfType<TodoListView>().First(card => card.id == List(title).id);

    private static Scene Tool(string name, Tab tab, Action<Stage>? set = null) => new("TodoLists/MenuWidgetToDoLists " + name, async stage =>
    {
        // Open is not awaited here, so the wait below lets the home screen arrive before the tool
        // is opened from it.
        stage.app.menuManager.Open(MenuId.MenuHome);
        await stage.SettleAsync();
        MenuHomeViewAssets.Open(MenuHomeViewAssets.EViewType.ToDoLists);
        await stage.SettleAsync();
        // The tab is found by the name of its enum value, so Tab.Templates looks for the element
        // "Templates". Checking it selects the tab.
        stage.app.menuManager.currentMenu!.FindDescendantOfType<ScrollBase>()!.GetElem($"{tab}")!.IsChecked = true;
        await stage.SettleAsync();
        // Runs only after the tab has settled, because CardOf needs the cards to be there.
        set?.Invoke(stage);
    });
}
