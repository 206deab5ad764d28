using static Tovin.TodoLists.MenuWidgetToDoLists;
using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>Which lists stand under which heading of the tool, and in what order.</summary>
/// <param name="getEventDate">The local start of a list's event; none when the agenda does not hold it.</param>
public sealed class TodoSections(IReadOnlyList<TodoList> all, Func<TodoList, DateTime?> getEventDate, DateTime today)
{
    public static Category[] CategoriesOf(Tab tab) => tab == Tab.EventLinked
        ? [Category.Today, Category.Overdue, Category.Scheduled, Category.Completed]
        : [Category.General, Category.Completed];

    /// <summary>The hidden lists with tasks for this heading. One may stand twice: for its open tasks, and for its done ones.</summary>
    public List<TodoList> GetHolders(Tab tab, Category category) => Gather(tab, category, list => IsHiddenList(list)
        && (category == Category.Completed ? list.CountItems(true) > 0 : list.CountItems(false) > 0 && GetEventDateCategory(list) == category));

    public List<TodoList> GetLists(Tab tab, Category category) =>
        Gather(tab, category, list => !IsHiddenList(list) && GetTodoListInCategory(list) == category);

    /// <summary>What is past stands latest first, what is to come earliest first; lists without event keep the user's order.</summary>
    private List<TodoList> Gather(Tab tab, Category category, Func<TodoList, bool> belongs)
    {
        var found = all.Where(list => (list.eventId != null) == (tab == Tab.EventLinked) && belongs(list));
        return [.. category is Category.Overdue or Category.Completed ? found.OrderByDescending(getEventDate) : found.OrderBy(getEventDate)];
    }

    private Category GetTodoListInCategory(TodoList list) => list.IsCompleted() ? Category.Completed : GetEventDateCategory(list);

    /// <summary>Only the day on which the event begins counts.</summary>
    private Category GetEventDateCategory(TodoList list) => getEventDate(list)?.Date switch
    {
        _ when list.eventId == null => Category.General,
        { } day when day == today => Category.Today,
        { } day when day < today => Category.Overdue,
        _ => Category.Scheduled,
    };
}
