using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;

namespace Tovin.Backend;

/// <summary>The tasks of a list.</summary>
static class TodoItemRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapPost("/api/todo/lists/{id:int}/items", CreateAsync);
        routes.MapPatch("/api/todo/lists/{id:int}/items/{itemId:int}", ChangeAsync);
        routes.MapDelete("/api/todo/lists/{id:int}/items/{itemId:int}", DeleteAsync);
        routes.MapPatch("/api/todo/lists/{id:int}/items/reorder", ReorderAsync);
    }

    /// <summary>Here alone the notes are called <c>description</c>.</summary>
    internal sealed record CreateRequest(string Title, string? Description = null, bool? IsDone = null, bool? IsImportant = null);

    internal sealed record ChangeRequest(string? Title = null, Optional<string?> Notes = default, bool? IsDone = null, bool? IsImportant = null);

    internal sealed record OrderRequest(List<int> ItemIds);

    private static async Task<TodoItemAnswer> CreateAsync(int id, CreateRequest request, Caller caller, Database db, TimeProvider time)
    {
        var list = await db.GetTodoListAsync(caller, id);
        var item = new TodoItem { Position = list.Items.NextPosition() };
        list.Items.Add(item);
        return await SaveAsync(item, new(request.Title, new(request.Description), request.IsDone, request.IsImportant), db, time);
    }

    private static async Task<TodoItemAnswer> ChangeAsync(int id, int itemId, ChangeRequest request, Caller caller, Database db, TimeProvider time) =>
        await SaveAsync((await db.GetTodoListAsync(caller, id)).Items.Get(itemId), request, db, time);

    private static async Task<TodoItemAnswer> SaveAsync(TodoItem item, ChangeRequest request, Database db, TimeProvider time)
    {
        item.Title = request.Title.AtMost(Limits.Name) ?? item.Title;
        item.Notes = request.Notes.Or(item.Notes).AtMost(Limits.Notes);
        item.IsImportant = request.IsImportant ?? item.IsImportant;
        if (request.IsDone is { } isDone)
            item.DoneAt = isDone ? item.DoneAt ?? time.GetUtcNow().UtcDateTime : null; // editing a done task does not make it late
        await db.SaveChangesAsync();
        return TodoItemAnswer.Of(item);
    }

    private static async Task<NoContent> DeleteAsync(int id, int itemId, Caller caller, Database db)
    {
        db.Remove((await db.GetTodoListAsync(caller, id)).Items.Get(itemId));
        await db.SaveChangesAsync();
        return TypedResults.NoContent();
    }

    private static async Task<NoContent> ReorderAsync(int id, OrderRequest request, Caller caller, Database db)
    {
        var items = (await db.GetTodoListAsync(caller, id)).Items.ToDictionary(item => item.Id);
        foreach (var (position, itemId) in request.ItemIds.Index())
            items.GetValueOrDefault(itemId)?.Position = position;
        await db.SaveChangesAsync();
        return TypedResults.NoContent();
    }
}
