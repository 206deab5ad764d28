/*
 * Lists, composes and deletes the caller's ambiances. Composing looks up the chosen assets for the
 * caller and checks that each is of the right kind before the row is added. Deleting removes only
 * the ambiance; its assets stay in the library.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The ambiances that a user composed.</summary>
static class AmbianceRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/ambiances", GetAllAsync);
        routes.MapPost("/api/ambiances", AddAsync).InOneTransaction();
        routes.MapDelete("/api/ambiances/{id:int}", DeleteAsync).InOneTransaction();
    }

    internal sealed record AmbianceRequest(string Title, int? ImageAssetId = null, int? SoundAssetId = null);

    internal sealed record AmbiancesAnswer(List<AmbianceAnswer> Ambiances);

    private static async Task<AmbiancesAnswer> GetAllAsync(Caller caller, Database db)
    {
        // Both parts must be included, as AmbianceAnswer.Of would otherwise report them as null.
        var ambiances = await db.Ambiances.Of(caller)
            .Include(ambiance => ambiance.Image).Include(ambiance => ambiance.Sound)
            .OrderBy(ambiance => ambiance.Id)
            .ToListAsync();
        return new(ambiances.ConvertAll(AmbianceAnswer.Of));
    }

    private static async Task<NoContent> AddAsync(AmbianceRequest request, Caller caller, Database db, TimeProvider time)
    {
        // Initialisers run in order, so a blank title is refused before any asset is looked up. An
        // id left out gives a null part without a query.
        var ambiance = new Ambiance
        {
            AccountId = caller.Id,
            Title = string.IsNullOrWhiteSpace(request.Title) ? throw Failure.Invalid("Il faut un titre.") : request.Title.AtMost(Limits.Name),
            Image = request.ImageAssetId is { } image ? await db.AmbianceAssets.GetAsync(caller, image) : null,
            Sound = request.SoundAssetId is { } sound ? await db.AmbianceAssets.GetAsync(caller, sound) : null,
            CreatedAt = time.GetUtcNow().UtcDateTime,
        };
        // A null part matches neither pattern and passes, so a sound alone is accepted. An asset
        // of kind "sound" given as the image is refused, as is "image_static" given as the sound.
        if (ambiance is { Image.Kind: AmbianceAsset.Sound } or { Sound.Kind: not AmbianceAsset.Sound })
            throw Failure.Invalid("Une ambiance se compose d’une image et d’un son.");
        // Only tracks the row; saving is left to what surrounds the handler.
        db.Ambiances.Add(ambiance);
        return TypedResults.NoContent();
    }

    /// <summary>
    /// Deletes in one statement without loading the row. A count of 0 becomes "not found", whether
    /// the id is unknown or belongs to someone else.
    /// </summary>
    private static async Task<NoContent> DeleteAsync(int id, Caller caller, Database db) =>
        await db.Ambiances.Of(caller).Where(ambiance => ambiance.Id == id).ExecuteDeleteAsync() > 0 ? TypedResults.NoContent() : throw Failure.NotFound();
}
