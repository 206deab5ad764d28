using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The user's to-do lists and their links to events.</summary>
static class TodoListRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/todo/lists", GetAllAsync);
        routes.MapGet("/api/calendar/events/{id:int}/todo-lists", GetOfEventAsync);
        routes.MapPost("/api/todo/lists", CreateAsync);
        routes.MapPatch("/api/todo/lists/{id:int}", ChangeAsync);
        routes.MapDelete("/api/todo/lists/{id:int}", DeleteAsync);
        routes.MapPatch("/api/todo/lists/reorder", ReorderAsync);
        routes.MapPost("/api/todo/templates/{id:int}/apply", CreateFromTemplateAsync);
    }

    internal sealed record CreateRequest(string Title, string? Description = null, bool? IsImportant = null, int? CalendarEventId = null);

    internal sealed record ChangeRequest(
        string? Title = null, Optional<string?> Description = default, bool? IsImportant = null, Optional<int?> CalendarEventId = default);

    internal sealed record OrderRequest(List<int> ListIds);

    internal sealed record TemplateRequest(string? Title = null, int? CalendarEventId = null);

    public static Task<TodoList> GetTodoListAsync(this Database db, Caller caller, int id) => db.TodoLists.Include(list => list.Items).GetAsync(caller, id);

    private static Task<List<TodoListAnswer>> GetAllAsync(Caller caller, Database db) => DescribeAsync(db.TodoLists.Of(caller));

    private static async Task<List<TodoListAnswer>> GetOfEventAsync(int id, Caller caller, Database db)
    {
        await db.CalendarEvents.GetEventAsync(caller, id);
        return await DescribeAsync(db.TodoLists.Of(caller).Where(list => list.EventId == id));
    }

    private static async Task<List<TodoListAnswer>> DescribeAsync(IQueryable<TodoList> lists) =>
        (await lists.AsNoTracking().Include(list => list.Items).OrderBy(list => list.Position).ThenBy(list => list.Id).ToListAsync())
            .ConvertAll(TodoListAnswer.Of);

    /// <summary>A hidden list that exists already is answered as it is.</summary>
    private static async Task<TodoListAnswer> CreateAsync(CreateRequest request, Caller caller, Database db)
    {
        var list = new TodoList
        {
            Title = request.Title,
            Description = request.Description,
            IsImportant = request.IsImportant ?? false,
            EventId = request.CalendarEventId,
        };
        return TodoListAnswer.Of(await FindTwinAsync(list, caller, db) ?? await AddAsync(list, caller, db));
    }

    private static async Task<NoContent> CreateFromTemplateAsync(int id, TemplateRequest? request, Caller caller, Database db)
    {
        var template = await db.GetTodoTemplateAsync(caller, id);
        var list = new TodoList
        {
            Title = request?.Title ?? template.Title,
            Description = template.Description,
            IsImportant = template.IsImportant,
            EventId = request?.CalendarEventId,
            Items = [.. template.Items.InOrder().Select(item => item.CopyAs<TodoItem>())],
        };
        await AddAsync(list, caller, db);
        return TypedResults.NoContent();
    }

    private static async Task<TodoList> AddAsync(TodoList list, Caller caller, Database db)
    {
        await CheckAsync(list, formerEventId: null, caller, db);
        list.AccountId = caller.Id;
        list.Position = await db.TodoLists.Of(caller).MaxAsync(other => (int?)other.Position) + 1 ?? 0;
        db.TodoLists.Add(list);
        await db.SaveChangesAsync();
        return list;
    }

    private static async Task<TodoListAnswer> ChangeAsync(int id, ChangeRequest request, Caller caller, Database db)
    {
        var list = await db.GetTodoListAsync(caller, id);
        var formerEventId = list.EventId;
        list.Title = request.Title ?? list.Title;
        list.Description = request.Description.Or(list.Description);
        list.IsImportant = request.IsImportant ?? list.IsImportant;
        list.EventId = request.CalendarEventId.Or(list.EventId);
        await CheckAsync(list, formerEventId, caller, db);
        await db.SaveChangesAsync();
        return TodoListAnswer.Of(list);
    }

    /// <summary>A link that stays is not checked: the program sends it with each change, also when its event is long gone.</summary>
    private static async Task CheckAsync(TodoList list, int? formerEventId, Caller caller, Database db)
    {
        list.Title.AtMost(Limits.Name);
        list.Description.AtMost(Limits.Notes);
        if (list.EventId is { } eventId && eventId != formerEventId)
            await db.CalendarEvents.GetEventAsync(caller, eventId);
        if (await FindTwinAsync(list, caller, db) is not null)
            throw Failure.Conflict("Ce titre est réservé.");
    }

    /// <summary>Another hidden list of the same event. The program would never show the tasks of a second one.</summary>
    private static async Task<TodoList?> FindTwinAsync(TodoList list, Caller caller, Database db) => list.Title == TodoList.HiddenTitle
        ? await db.TodoLists.Of(caller).Include(other => other.Items)
            .FirstOrDefaultAsync(other => other.Title == list.Title && other.EventId == list.EventId && other.Id != list.Id)
        : null;

    private static async Task<NoContent> DeleteAsync(int id, Caller caller, Database db)
    {
        db.Remove(await db.TodoLists.GetAsync(caller, id));
        await db.SaveChangesAsync();
        return TypedResults.NoContent();
    }

    /// <summary>Lists that are not named keep their positions; one that was deleted meanwhile does not stop the others.</summary>
    private static async Task<NoContent> ReorderAsync(OrderRequest request, Caller caller, Database db)
    {
        var lists = await db.TodoLists.Of(caller).ToDictionaryAsync(list => list.Id);
        foreach (var (position, id) in request.ListIds.Index())
            lists.GetValueOrDefault(id)?.Position = position;
        await db.SaveChangesAsync();
        return TypedResults.NoContent();
    }
}
