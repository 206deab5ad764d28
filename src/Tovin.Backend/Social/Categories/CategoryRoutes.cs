using System.Text.Json.Serialization;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>One of the user's two lists of categories.</summary>
sealed class CategoryRoutes(Filed filed)
{
    public void Map(RouteGroupBuilder list)
    {
        list.InOneTransaction();
        list.MapGet("", ListAsync);
        list.MapPost("", CreateAsync);
        list.MapPatch("/{id:int}", ChangeAsync);
        list.MapDelete("/{id:int}", DeleteAsync);
        list.MapPut("/order", OrderAsync);
    }

    internal sealed record CategoryAnswer(
        int Id,
        string Name,
        string Kind,
        int Order,
        int Count,
        string? Color,
        bool ShowBadge,
        [property: JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)] bool? System);

    internal sealed record CategoryRequest(string? Name = null, Optional<string?> Color = default, bool? ShowBadge = null);

    internal sealed record OrderRequest(List<int> Ids);

    private async Task<ListAnswer<CategoryAnswer>> ListAsync(Caller caller, Categories categories, Referents referents, Database db)
    {
        var count = filed == Filed.Contacts ? await CountContactsAsync(caller, referents, db) : await CountGroupsAsync(caller, db);
        return new([.. (await categories.OfAsync(caller.Id, filed)).Select((category, order) => new CategoryAnswer(
            category.Id, category.Name, category.Kind, order, count(category), category.Color, category.ShowBadge,
            filed == Filed.Contacts ? category.IsSystem : null))]);
    }

    private static async Task<Func<Category, int>> CountContactsAsync(Caller caller, Referents referents, Database db)
    {
        var links = await db.LinksOf(caller.Id).Include(link => link.Filings).ToListAsync();
        var people = links.Where(link => link.Status == LinkStatus.Accepted).ToLookup(link => link.Other(caller.Id).Id);
        var emergency = (await referents.OfAsync(caller.Id)).Count;
        return category => category.Kind switch
        {
            CategoryKind.All => people.Count,
            CategoryKind.Pending => links.Count(link => link.Status == LinkStatus.Pending && link.ToId == caller.Id),
            CategoryKind.Emergency => emergency,
            _ => people.Count(person => person.Any(link => link.Filings.Exists(filing => filing.CategoryId == category.Id))),
        };
    }

    private static async Task<Func<Category, int>> CountGroupsAsync(Caller caller, Database db)
    {
        var groups = await db.GroupSeatsOf(caller.Id).CountAsync();
        return category => category.Kind == CategoryKind.All ? groups : 0;
    }

    private async Task<NoContent> CreateAsync(CategoryRequest request, Caller caller, Categories categories) =>
        Dress(await categories.AddAsync(caller.Id, filed, request.Name ?? ""), request);

    private async Task<NoContent> ChangeAsync(int id, CategoryRequest request, Caller caller, Categories categories)
    {
        var all = await categories.OfAsync(caller.Id, filed);
        var category = Get(all, id);
        Categories.Rename(category, request.Name ?? category.Name, all);
        return Dress(category, request);
    }

    private async Task<NoContent> DeleteAsync(int id, Caller caller, Categories categories, Database db)
    {
        var category = Get(await categories.OfAsync(caller.Id, filed), id);
        db.Remove(category.IsSystem ? throw Failure.Forbidden("Cette catégorie ne peut pas être supprimée.") : category);
        return TypedResults.NoContent();
    }

    /// <summary>"All" stays first; those that are not named follow in their former order.</summary>
    private async Task<NoContent> OrderAsync(OrderRequest request, Caller caller, Categories categories)
    {
        var all = await categories.OfAsync(caller.Id, filed);
        foreach (var (order, category) in request.Ids.Select(id => Get(all, id)).Prepend(all[0]).Union(all).Index())
            category.Order = order;
        return TypedResults.NoContent();
    }

    private static NoContent Dress(Category category, CategoryRequest request)
    {
        category.Color = request.Color.Or(category.Color) is { Length: > 0 } color ? Annotations.CheckColor(color) : null;
        category.ShowBadge = request.ShowBadge ?? category.ShowBadge;
        return TypedResults.NoContent();
    }

    private static Category Get(List<Category> all, int id) => all.Find(category => category.Id == id) ?? throw Failure.NotFound();
}
