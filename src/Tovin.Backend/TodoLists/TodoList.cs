using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Things to do, by themselves or for one event.</summary>
[Index(nameof(AccountId), nameof(EventId))]
sealed class TodoList : IOwned
{
    /// <summary>Marks the list that holds the single tasks of an event, or those without event. The user never sees it as a list.</summary>
    public const string HiddenTitle = "__global_tasks__";

    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Title { get; set; } = "";

    public string? Description { get; set; }

    /// <summary>One occurrence. No foreign key: the list and its link outlive the event, whose id is never given again.</summary>
    public int? EventId { get; set; }

    public int Position { get; set; }

    public bool IsImportant { get; set; }

    public List<TodoItem> Items { get; set; } = [];
}

/// <summary>What the tasks of lists and of templates have in common.</summary>
abstract class TodoEntry
{
    public int Id { get; set; }

    public string Title { get; set; } = "";

    public string? Notes { get; set; }

    public int Position { get; set; }

    public bool IsImportant { get; set; }

    public T CopyAs<T>() where T : TodoEntry, new() => new() { Title = Title, Notes = Notes, Position = Position, IsImportant = IsImportant };
}

sealed class TodoItem : TodoEntry
{
    public int TodoListId { get; set; }

    /// <summary>When it was ticked; null while it is open.</summary>
    public DateTime? DoneAt { get; set; }
}

/// <summary>A list to make others from.</summary>
sealed class TodoTemplate : IOwned
{
    /// <summary>Marks the one template of an account that holds its templates of single tasks.</summary>
    public const string HiddenTitle = "__standalone_task_templates__";

    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Title { get; set; } = "";

    public string? Description { get; set; }

    public bool IsImportant { get; set; }

    public List<TodoTemplateItem> Items { get; set; } = [];
}

sealed class TodoTemplateItem : TodoEntry
{
    public int TodoTemplateId { get; set; }
}

static class TodoEntries
{
    public static IEnumerable<T> InOrder<T>(this List<T> items) where T : TodoEntry => items.OrderBy(item => item.Position).ThenBy(item => item.Id);

    public static int NextPosition<T>(this List<T> items) where T : TodoEntry => items.Count == 0 ? 0 : items.Max(item => item.Position) + 1;

    public static T Get<T>(this List<T> items, int id) where T : TodoEntry => items.Find(item => item.Id == id) ?? throw Failure.NotFound();
}

partial class Database
{
    public DbSet<TodoList> TodoLists => Set<TodoList>();

    public DbSet<TodoItem> TodoItems => Set<TodoItem>();

    public DbSet<TodoTemplate> TodoTemplates => Set<TodoTemplate>();

    public DbSet<TodoTemplateItem> TodoTemplateItems => Set<TodoTemplateItem>();

    /// <summary>An emptied holder of single tasks does not count: the user would find nothing behind the event's mark.</summary>
    public Task<HashSet<int>> FindEventsWithTodoListsAsync(int accountId) => TodoLists
        .Where(list => list.AccountId == accountId && list.EventId != null && (list.Title != TodoList.HiddenTitle || list.Items.Any()))
        .Select(list => list.EventId!.Value).ToHashSetAsync();
}
