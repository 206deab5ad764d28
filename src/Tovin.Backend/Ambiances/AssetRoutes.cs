/*
 * Keeps the caller's library of sounds and pictures, each a file in MediaStore and a row that
 * holds its Url. An upload is checked by its declared type and by its bytes, then stored as a
 * file, and only then does the database work begin. Deleting goes through a check that no ambiance
 * still uses the asset.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;
using SkiaSharp;

namespace Tovin.Backend;

/// <summary>The user's library of sounds and pictures.</summary>
static class AssetRoutes
{
    /// <summary>
    /// In bytes, thus 64 MB. It is given both to the route and to the reading of the form, so the
    /// two limits agree.
    /// </summary>
    private const int MaxFileBytes = 64_000_000;

    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/ambiance-assets", GetAllAsync);
        // The transaction begins later, in AddAsync, so none stays open while a large file is
        // received and stored.
        routes.MapPost("/api/ambiance-assets", AddAsync).TakesFile(MaxFileBytes).InOneTransaction(beginsLater: true);
        routes.MapDelete("/api/ambiance-assets/{id:int}", DeleteAsync).InOneTransaction();
    }

    internal sealed record AssetsAnswer(List<AssetAnswer> Assets);

    internal sealed record NewAssetAnswer(AssetAnswer Asset);

    private static async Task<AssetsAnswer> GetAllAsync(string? kind, Caller caller, Database db)
    {
        // A missing or empty kind lists everything; an unknown one gives an empty list, not a
        // failure.
        var assets = await db.AmbianceAssets.Of(caller)
            .Where(asset => string.IsNullOrEmpty(kind) || asset.Kind == kind)
            .OrderBy(asset => asset.Id)
            .ToListAsync();
        return new(assets.ConvertAll(AssetAnswer.Of));
    }

    private static async Task<NewAssetAnswer> AddAsync(HttpRequest request, Caller caller, Database db, MediaStore media, TimeProvider time)
    {
        var form = await request.ReadUploadAsync(MaxFileBytes);
        var file = form.Files["file"] ?? throw Failure.Invalid("Il faut un fichier.");
        // A missing kind becomes "", which MeasurePicture refuses. The content type is lowered
        // because the checks compare it by exact case: "IMAGE/GIF" has to pass as "image/gif".
        var asset = new AmbianceAsset
        {
            AccountId = caller.Id,
            Kind = form.Text("kind") ?? "",
            Title = form.Text("title").AtMost(Limits.Name) ?? "",
            Mime = file.Headers.ContentType.ToString().ToLowerInvariant().AtMost(Limits.Name),
            CreatedAt = time.GetUtcNow().UtcDateTime,
        };
        // Everything that is not a sound goes to MeasurePicture, including unknown kinds, which it
        // turns away.
        if (asset.Kind == AmbianceAsset.Sound)
            CheckSound(asset, file);
        else
            MeasurePicture(asset, file);
        // Opens the file anew, as the checks have read from a stream of their own.
        asset.Url = await media.SaveAsync(file.OpenReadStream(), file.FileName, caller.Id);
        await db.BeginInTurnAsync();
        db.AmbianceAssets.Add(asset);
        // Saved before the answer is built, since the database assigns the Id that it carries.
        await db.SaveChangesAsync();
        return new(AssetAnswer.Of(asset));
    }

    /// <summary>The sender goes by the file's name, so the bytes are asked too. Some sounds come in the container of a video.</summary>
    private static void CheckSound(AmbianceAsset asset, IFormFile file)
    {
        // Both must hold: a file declared "audio/mp4" whose bytes say "video/mp4" passes, while
        // one whose bytes say "image/png" does not.
        if (!asset.Mime.StartsWith("audio/", StringComparison.Ordinal) || FileKind.Of(file).ContentType.Split('/')[0] is not ("audio" or "video"))
            throw Failure.Invalid("Ce fichier n’est pas un son.");
    }

    /// <summary>Reads the head of the picture only, however large it says it is.</summary>
    private static void MeasurePicture(AmbianceAsset asset, IFormFile file)
    {
        if (asset.Kind is not (AmbianceAsset.StillImage or AmbianceAsset.AnimatedImage))
            throw Failure.Invalid();
        using var content = file.OpenReadStream();
        // Create gives null for bytes that no decoder knows, which is tested below; using accepts
        // null.
        using var codec = SKCodec.Create(content);
        if (codec is null || !asset.Mime.StartsWith("image/", StringComparison.Ordinal))
            throw Failure.Invalid("Ce fichier n’est pas une image.");
        // Animated pictures must be GIF by declaration and by content, so an animated WebP is
        // refused. A GIF sent as a still image is not held to this.
        if (asset.Kind == AmbianceAsset.AnimatedImage && (asset.Mime, codec.EncodedFormat) is not ("image/gif", SKEncodedImageFormat.Gif))
            throw Failure.Invalid("Ce fichier n’est pas un GIF.");
        (asset.Width, asset.Height) = (codec.Info.Width, codec.Info.Height);
    }

    private static async Task<NoContent> DeleteAsync(int id, Caller caller, Database db, MediaStore media)
    {
        var asset = await db.AmbianceAssets.GetAsync(caller, id);
        // Asked before anything is removed, or an ambiance would be left pointing to a file that
        // is gone.
        if (await db.Ambiances.AnyAsync(ambiance => ambiance.Image == asset || ambiance.Sound == asset))
            throw Failure.Conflict("Une ambiance utilise encore ce fichier.");
        db.AmbianceAssets.Remove(asset);
        await media.DeleteAsync(asset.Url);
        return TypedResults.NoContent();
    }
}
