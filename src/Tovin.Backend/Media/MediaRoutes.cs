using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Hands out stored files.</summary>
static class MediaRoutes
{
    public static void Map(IEndpointRouteBuilder routes) => routes.MapGet("/media/{key}/{name}", GetAsync);

    private static async Task<PhysicalFileHttpResult> GetAsync(string key, string name, HttpResponse response, Database db, MediaStore media)
    {
        var file = await db.MediaFiles
            .Where(file => file.AccountId == null || db.Accounts.Any(owner => owner.Id == file.AccountId)) // not those of a deleted account
            .FirstOrDefaultAsync(file => file.Key == key && file.Name == name);
        if (file is null || !File.Exists(media.PathOf(file.Key))) // a database from a copy may name files that have gone since
            throw Failure.NotFound();
        response.Headers.XContentTypeOptions = "nosniff";
        return TypedResults.PhysicalFile(media.PathOf(file.Key), file.ContentType, file.OpensInBrowser ? null : file.Name, enableRangeProcessing: true);
    }
}
