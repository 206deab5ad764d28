using static Tovin.TodoLists.UserTodoLists;

namespace Tovin.TodoLists;

/// <summary>Tasks under a title: a list or a template.</summary>
public abstract class TodoGroup(Dictionary<string, object?> dic) : TodoRecord(dic)
{
    public const string KEY_ITEMS = "items";

    /// <summary>A record that does not mention tasks says nothing about them.</summary>
    private readonly bool _namesItems = dic.ContainsKey(KEY_ITEMS);

    public string? description { get; private set; } = DicTools.GetValueString(dic, KEY_DESC);

    public List<TodoItem> items { get; } = DicTools.GetValueList(dic, KEY_ITEMS) == null ? [] : dic.NeedList(KEY_ITEMS, item => new TodoItem(item));

    public override string? details => description;

    public TodoItem? GetTodoItemFromId(string? itemId) => items.WithId(itemId);

    public TodoItem? GetTodoItemFromName(string name) => items.Find(item => item.title == name);

    public override void UpdateData(TodoRecord fresh)
    {
        base.UpdateData(fresh);
        var group = (TodoGroup)fresh;
        description = group.description;
        if (group._namesItems)
            RefreshItems(group.items);
    }

    /// <summary>Takes the server's tasks in the server's order.</summary>
    private void RefreshItems(List<TodoItem> fresh)
    {
        items.Merge(fresh);
        items.SortBy(item => fresh.FindIndex(other => other.id == item.id));
    }
}
