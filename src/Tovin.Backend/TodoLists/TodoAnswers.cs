namespace Tovin.Backend;

/// <summary><c>Scope</c> is always null: a list belongs to one occurrence, never to a series.</summary>
sealed record TodoListAnswer(
    int Id, string Title, string? Description, int? CalendarEventId, int Position, bool IsImportant, string? Scope, List<TodoItemAnswer> Items)
{
    public static TodoListAnswer Of(TodoList list) => new(
        list.Id, list.Title, list.Description, list.EventId, list.Position, list.IsImportant, null, [.. list.Items.InOrder().Select(TodoItemAnswer.Of)]);
}

sealed record TodoTemplateAnswer(int Id, string Title, string? Description, bool IsImportant, List<TodoItemAnswer> Items)
{
    public static TodoTemplateAnswer Of(TodoTemplate template) =>
        new(template.Id, template.Title, template.Description, template.IsImportant, [.. template.Items.InOrder().Select(TodoItemAnswer.Of)]);
}

sealed record TodoItemAnswer(int Id, string Title, string? Notes, bool IsDone, int Position, bool IsImportant)
{
    public static TodoItemAnswer Of(TodoEntry item) =>
        new(item.Id, item.Title, item.Notes, item is TodoItem { DoneAt: not null }, item.Position, item.IsImportant);
}
