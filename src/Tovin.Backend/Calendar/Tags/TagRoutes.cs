/*
 * Stores a user's tags and their categories, and lets the web API read, create, change and delete
 * them or retag many events at once. Create and change share one save method for each kind, which
 * sets the values, saves and then builds the answer. Events hold tag ids as comma-joined text, so
 * both deletes have EventTags take the ids off the events before the row itself is removed. They
 * do so twice, before and after their transaction begins. Retagging checks the whole request
 * first, then hands it to EventTags.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A kind of activity with the energy that it takes or gives.</summary>
sealed class Tag : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public int CategoryId { get; set; }

    /// <summary>
    /// Set on every save in place of CategoryId; EF copies the key over when it saves.
    /// </summary>
    public TagCategory? Category { get; set; }

    public string Label { get; set; } = "";

    public string Color { get; set; } = "#FFFFFF";

    /// <summary>
    /// Signed: TagChange.Apply adds it for a tag put on and subtracts it for one taken off, so
    /// putting on a tag of -2 lowers an event's energy by 2.
    /// </summary>
    public int Energy { get; set; }
}

sealed class TagCategory : IOwned
{
    public int Id { get; set; }

    public int AccountId { get; set; }

    public string Name { get; set; } = "";

    public string Description { get; set; } = "";
}

partial class Database
{
    public DbSet<Tag> Tags => Set<Tag>();

    public DbSet<TagCategory> TagCategories => Set<TagCategory>();
}

/// <summary>The user's tags, their categories, and the tags of many events at once.</summary>
static class TagRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/tags", GetAllAsync);
        routes.MapPost("/api/tags", CreateAsync).InOneTransaction();
        routes.MapPatch("/api/tags/{id:int}", ChangeAsync).InOneTransaction();
        // Begins later because the handler first clears the events, which may be thousands, and
        // then calls BeginInTurnAsync itself.
        routes.MapDelete("/api/tags/{id:int}", DeleteAsync).InOneTransaction(beginsLater: true);
        routes.MapGet("/api/tags/categories", GetCategoriesAsync);
        routes.MapPost("/api/tags/categories", CreateCategoryAsync).InOneTransaction();
        routes.MapPatch("/api/tags/categories/{id:int}", ChangeCategoryAsync).InOneTransaction();
        routes.MapDelete("/api/tags/categories/{id:int}", DeleteCategoryAsync).InOneTransaction(beginsLater: true);
        // Has no transaction around it, since EventTags.ChangeAsync splits the work into turns of
        // its own.
        routes.MapPost("/api/calendar/events/tags/bulk/patch", ChangeEventsAsync);
    }

    internal sealed record TagRequest(int CategoryId, string Label, string Color, int EnergyPoints);

    internal sealed record TagAnswer(int Id, int CategoryId, string Label, string Color, int EnergyPoints)
    {
        public static TagAnswer Of(Tag tag) => new(tag.Id, tag.CategoryId, tag.Label, tag.Color, tag.Energy);
    }

    internal sealed record CategoryRequest(string Name, string? Description = null);

    internal sealed record CategoryAnswer(int Id, string Name, string Description)
    {
        public static CategoryAnswer Of(TagCategory category) => new(category.Id, category.Name, category.Description);
    }

    /// <summary>
    /// With ApplyToSeriesOrRanges, the series of each chosen event changes as a whole; without it,
    /// only the chosen rows do. An id in both lists is taken off and put on again, which leaves the
    /// energy as it was if the event had the tag.
    /// </summary>
    internal sealed record EventsRequest(List<int> AddTagIds, List<int> RemoveTagIds, List<int> EventIds, bool ApplyToSeriesOrRanges = false);

    private static async Task<List<TagAnswer>> GetAllAsync(Caller caller, Database db) =>
        (await db.Tags.Of(caller).OrderBy(tag => tag.Id).ToListAsync()).ConvertAll(TagAnswer.Of);

    /// <summary>
    /// The new tag is tracked before its values are checked, but a failed check throws before
    /// SaveChangesAsync, so nothing is stored.
    /// </summary>
    private static Task<TagAnswer> CreateAsync(TagRequest request, Caller caller, Database db) =>
        SaveAsync(db.Tags.Add(new Tag { AccountId = caller.Id }).Entity, request, caller, db);

    /// <summary>
    /// Replaces all four values, so the request must carry those that stay the same too.
    /// </summary>
    private static async Task<TagAnswer> ChangeAsync(int id, TagRequest request, Caller caller, Database db) =>
        await SaveAsync(await db.Tags.GetAsync(caller, id), request, caller, db);

    private static async Task<TagAnswer> SaveAsync(Tag tag, TagRequest request, Caller caller, Database db)
    {
        // Looked up with the caller instead of storing the id as it was sent.
        tag.Category = await db.TagCategories.GetAsync(caller, request.CategoryId);
        tag.Label = request.Label.AtMost(Limits.Name);
        tag.Color = Annotations.CheckColor(request.Color);
        tag.Energy = Limits.CheckEnergy(request.EnergyPoints).Value;
        await db.SaveChangesAsync();
        // Only after the save does a new tag have its Id, and CategoryId the key of the category
        // set above.
        return TagAnswer.Of(tag);
    }

    private static async Task<NoContent> DeleteAsync(int id, Caller caller, EventTags events, Database db)
    {
        var tag = await db.Tags.GetAsync(caller, id);
        // This long pass runs before the transaction, so that the one inside it has only the rest
        // to do.
        await events.RemoveEverywhereAsync(caller.Id, id, tag.Energy);
        await db.BeginInTurnAsync();
        await events.RemoveEverywhereAsync(caller.Id, id, tag.Energy); // from what has got it meanwhile
        db.Remove(tag);
        return TypedResults.NoContent();
    }

    private static async Task<List<CategoryAnswer>> GetCategoriesAsync(Caller caller, Database db) =>
        (await db.TagCategories.Of(caller).OrderBy(category => category.Id).ToListAsync()).ConvertAll(CategoryAnswer.Of);

    private static Task<CategoryAnswer> CreateCategoryAsync(CategoryRequest request, Caller caller, Database db) =>
        SaveCategoryAsync(db.TagCategories.Add(new TagCategory { AccountId = caller.Id }).Entity, request, db);

    private static async Task<CategoryAnswer> ChangeCategoryAsync(int id, CategoryRequest request, Caller caller, Database db) =>
        await SaveCategoryAsync(await db.TagCategories.GetAsync(caller, id), request, db);

    private static async Task<CategoryAnswer> SaveCategoryAsync(TagCategory category, CategoryRequest request, Database db)
    {
        category.Name = request.Name.AtMost(Limits.Name);
        // A null leaves the stored description, which is empty for a new category.
        category.Description = request.Description.AtMost(Limits.Notes) ?? category.Description;
        await db.SaveChangesAsync();
        return CategoryAnswer.Of(category);
    }

    /// <summary>Its tags go with it; the energies of their events stay, as they do in the program.</summary>
    private static async Task<NoContent> DeleteCategoryAsync(int id, Caller caller, EventTags events, Database db)
    {
        var category = await db.TagCategories.GetAsync(caller, id);
        await RemoveTagsAsync();
        await db.BeginInTurnAsync();
        await RemoveTagsAsync(); // from what has got them meanwhile
        db.Remove(category);
        return TypedResults.NoContent();

        // Reads the tag ids anew on each call, so the second pass also covers tags added to the
        // category since the first. With an energy of 0, Apply reports no change, so planned sums
        // keep their value and actual ones are not touched.
        async Task RemoveTagsAsync()
        {
            foreach (var tagId in await db.Tags.Of(caller).Where(tag => tag.CategoryId == id).Select(tag => tag.Id).ToListAsync())
                await events.RemoveEverywhereAsync(caller.Id, tagId, energy: 0);
        }
    }

    private static async Task<NoContent> ChangeEventsAsync(EventsRequest request, Caller caller, EventTags events, Database db)
    {
        var tags = await db.Tags.Of(caller).ToDictionaryAsync(tag => tag.Id);
        var rows = db.CalendarEvents.Of(caller).Where(row => !row.IsGap && EF.Parameter(request.EventIds).Contains(row.Id));
        // Compares distinct ids, as a row counts once however often it is named: for 4, 4 and 7
        // two rows must be found. If 7 is a gap or another account's event, there is one, and the
        // request fails before anything changes.
        if (await rows.CountAsync() != request.EventIds.Distinct().Count() || !request.AddTagIds.Concat(request.RemoveTagIds).All(tags.ContainsKey))
            throw Failure.NotFound();
        await events.ChangeAsync(
            new(Choose(request.AddTagIds), Choose(request.RemoveTagIds)),
            rows,
            request.ApplyToSeriesOrRanges ? await rows.Where(row => row.SeriesId != null).Select(row => row.SeriesId!.Value).Distinct().ToListAsync() : []);
        return TypedResults.NoContent();

        // Repeated ids would make ToDictionary throw, hence Distinct. The keys are text because
        // Apply compares them with the split tag text. The lookup in tags cannot miss, as the
        // check above has run.
        Dictionary<string, int> Choose(List<int> ids) => ids.Distinct().ToDictionary(id => id.ToString(), id => tags[id].Energy);
    }
}
