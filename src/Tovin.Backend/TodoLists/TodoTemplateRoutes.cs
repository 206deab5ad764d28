/*
 * Serves the HTTP endpoints for a caller's task templates and the items inside them. Creating,
 * copying from a list and changing all end in SaveAsync, which lays the request over an entity,
 * checks the reserved title and writes to the database; items take the same path through
 * SaveItemAsync. A field left out of a request keeps what the entity already holds, so the
 * creating methods only need to fill in starting values first. Templates are looked up with the
 * caller, and an item is reached only through its template.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The user's templates of lists and of single tasks.</summary>
static class TodoTemplateRoutes
{
    private const int MaxPosition = 1_000_000;

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/todo/templates", GetAllAsync);
        routes.MapPost("/api/todo/templates", CreateAsync);
        routes.MapPost("/api/todo/lists/{id:int}/to-template", CreateFromListAsync);
        routes.MapPatch("/api/todo/templates/{id:int}", ChangeAsync);
        routes.MapDelete("/api/todo/templates/{id:int}", DeleteAsync);
        routes.MapPost("/api/todo/templates/{id:int}/items", CreateItemAsync);
        routes.MapPatch("/api/todo/templates/{id:int}/items/{itemId:int}", ChangeItemAsync);
        routes.MapDelete("/api/todo/templates/{id:int}/items/{itemId:int}", DeleteItemAsync);
    }

    /// <summary>
    /// A null Title or IsImportant means "leave as it is". Description can itself be null, so it is
    /// wrapped in Optional to tell a field that was left out from one that is cleared.
    /// </summary>
    internal sealed record TemplateRequest(string? Title = null, Optional<string?> Description = default, bool? IsImportant = null);

    internal sealed record ItemRequest(string? Title = null, Optional<string?> Notes = default, bool? IsImportant = null, int? Position = null);

    /// <summary>
    /// Loads the items along with the template, because the item methods search and number
    /// template.Items in memory; without the Include an existing item would not be found there.
    /// </summary>
    public static Task<TodoTemplate> GetTodoTemplateAsync(this Database db, Caller caller, int id) =>
        db.TodoTemplates.Include(template => template.Items).GetAsync(caller, id);

    private static async Task<List<TodoTemplateAnswer>> GetAllAsync(Caller caller, Database db) =>
        (await db.TodoTemplates.Of(caller).AsNoTracking().Include(template => template.Items).OrderBy(template => template.Id).ToListAsync())
            .ConvertAll(TodoTemplateAnswer.Of);

    /// <summary>The hidden template, when it exists already, is answered as it is.</summary>
    private static async Task<TodoTemplateAnswer> CreateAsync(TemplateRequest request, Caller caller, Database db)
    {
        // The title is set before the search because FindTwinAsync compares it, and a missing one
        // is refused here since there is no older title to fall back on. The entity joins the
        // context only once no twin is found, so answering with the twin writes nothing.
        var template = new TodoTemplate { AccountId = caller.Id, Title = request.Title ?? throw NoTitle() };
        return await FindTwinAsync(template, caller, db) is { } twin
            ? TodoTemplateAnswer.Of(twin)
            : await SaveAsync(db.TodoTemplates.Add(template).Entity, request, caller, db);
    }

    private static async Task<TodoTemplateAnswer> CreateFromListAsync(int id, TemplateRequest? request, Caller caller, Database db)
    {
        var list = await db.GetTodoListAsync(caller, id);
        // The list supplies the starting values and its items are copied in their order. SaveAsync
        // then lays the request over them; a request without a body becomes an empty one and
        // leaves the copy as it is.
        var template = new TodoTemplate
        {
            AccountId = caller.Id,
            Title = list.Title,
            Description = list.Description,
            IsImportant = list.IsImportant,
            Items = [.. list.Items.InOrder().Select(item => item.CopyAs<TodoTemplateItem>())],
        };
        return await SaveAsync(db.TodoTemplates.Add(template).Entity, request ?? new(), caller, db);
    }

    private static async Task<TodoTemplateAnswer> ChangeAsync(int id, TemplateRequest request, Caller caller, Database db) =>
        await SaveAsync(await db.GetTodoTemplateAsync(caller, id), request, caller, db);

    private static async Task<TodoTemplateAnswer> SaveAsync(TodoTemplate template, TemplateRequest request, Caller caller, Database db)
    {
        // A null title passes through AtMost as null, so that ?? can keep the present one.
        template.Title = request.Title.AtMost(Limits.Name) ?? template.Title;
        template.Description = request.Description.Or(template.Description).AtMost(Limits.Notes);
        template.IsImportant = request.IsImportant ?? template.IsImportant;
        // Checked after the new title is in place and before anything is written, so a conflict
        // leaves the database untouched. For a copied list or a changed template this is the only
        // check.
        if (await FindTwinAsync(template, caller, db) is not null)
            throw Failure.Conflict("Ce titre est réservé.");
        await db.SaveChangesAsync();
        return TodoTemplateAnswer.Of(template);
    }

    /// <summary>
    /// Only the hidden title has to be unique per caller; for other titles the answer is null
    /// without a query. The template's own Id is excluded, so the hidden template can itself be
    /// changed. Items are included because CreateAsync answers with the twin.
    /// </summary>
    private static async Task<TodoTemplate?> FindTwinAsync(TodoTemplate template, Caller caller, Database db) => template.Title == TodoTemplate.HiddenTitle
        ? await db.TodoTemplates.Of(caller).Include(other => other.Items).FirstOrDefaultAsync(other => other.Title == template.Title && other.Id != template.Id)
        : null;

    private static async Task<NoContent> DeleteAsync(int id, Caller caller, Database db)
    {
        db.Remove(await db.TodoTemplates.GetAsync(caller, id));
        await db.SaveChangesAsync();
        return TypedResults.NoContent();
    }

    private static async Task<TodoItemAnswer> CreateItemAsync(int id, ItemRequest request, Caller caller, Database db)
    {
        var template = await db.GetTodoTemplateAsync(caller, id);
        // The position is worked out before the item joins the collection, so the item does not
        // count itself. A position in the request still replaces it in SaveItemAsync.
        var item = new TodoTemplateItem { Title = request.Title ?? throw NoTitle(), Position = template.Items.NextPosition() };
        template.Items.Add(item);
        return await SaveItemAsync(item, request, db);
    }

    /// <summary>
    /// The item is searched for among those of the caller's template, so an itemId that belongs to
    /// another template does not match.
    /// </summary>
    private static async Task<TodoItemAnswer> ChangeItemAsync(int id, int itemId, ItemRequest request, Caller caller, Database db) =>
        await SaveItemAsync((await db.GetTodoTemplateAsync(caller, id)).Items.Get(itemId), request, db);

    private static async Task<TodoItemAnswer> SaveItemAsync(TodoTemplateItem item, ItemRequest request, Database db)
    {
        item.Title = request.Title.AtMost(Limits.Name) ?? item.Title;
        item.Notes = request.Notes.Or(item.Notes).AtMost(Limits.Notes);
        item.IsImportant = request.IsImportant ?? item.IsImportant;
        // Accepts 0 to 1,000,000 inclusive: -1 and 1,000,001 throw, while null matches neither
        // pattern and keeps the present position. The throw comes before the save, so the fields
        // set above are not stored either.
        item.Position = request.Position is < 0 or > MaxPosition ? throw Failure.Invalid() : request.Position ?? item.Position;
        await db.SaveChangesAsync();
        return TodoItemAnswer.Of(item);
    }

    private static async Task<NoContent> DeleteItemAsync(int id, int itemId, Caller caller, Database db)
    {
        db.Remove((await db.GetTodoTemplateAsync(caller, id)).Items.Get(itemId));
        await db.SaveChangesAsync();
        return TypedResults.NoContent();
    }

    private static Failure NoTitle() => Failure.Invalid("Il faut un titre.");
}
