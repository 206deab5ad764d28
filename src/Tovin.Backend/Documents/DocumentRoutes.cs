/*
 * Serves the documents of the calling account: listing, adding, changing, deleting, and previewing
 * a link. Adding and changing both end in DocumentEditor.SaveAsync, told apart by a null id. The
 * filter of InOneTransaction saves and commits after the handler returns, so no handler here
 * commits.
 */
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.Http.HttpResults;
using Microsoft.AspNetCore.Routing;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>The user's own documents.</summary>
static class DocumentRoutes
{
    public static void Map(IEndpointRouteBuilder routes)
    {
        routes.MapGet("/api/documents", GetAllAsync);
        // SaveAsync begins the transaction once the file is stored. Without beginsLater the filter
        // would begin one before that.
        routes.MapPost("/api/documents", AddAsync).TakesFile(DocumentChange.MaxFileBytes).InOneTransaction(beginsLater: true);
        routes.MapPut("/api/documents/{id:int}", ChangeAsync).TakesFile(DocumentChange.MaxFileBytes).InOneTransaction(beginsLater: true);
        // Runs the same handler as PUT, so there too a name or content left out stays as it was.
        routes.MapPatch("/api/documents/{id:int}", ChangeAsync).InOneTransaction(beginsLater: true);
        routes.MapDelete("/api/documents/{id:int}", DeleteAsync).InOneTransaction();
        routes.MapPost("/api/documents/url/preview", PreviewAsync).WithMetadata(new AnsweredAnew());
    }

    internal sealed record PreviewRequest(string Url);

    private static async Task<List<DocumentAnswer>> GetAllAsync(Caller caller, Database db) =>
        (await db.Documents.Of(caller).OrderBy(document => document.Id).ToListAsync()).ConvertAll(DocumentAnswer.Of);

    /// <summary>
    /// The editor has already saved, so the answer carries the id that the database gave.
    /// </summary>
    private static async Task<DocumentAnswer> AddAsync(DocumentChange change, Caller caller, DocumentEditor editor) =>
        DocumentAnswer.Of(await editor.SaveAsync(caller, id: null, change));

    private static async Task<DocumentAnswer> ChangeAsync(int id, DocumentChange change, Caller caller, DocumentEditor editor) =>
        DocumentAnswer.Of(await editor.SaveAsync(caller, id, change));

    private static async Task<NoContent> DeleteAsync(int id, Caller caller, Database db, MediaStore media)
    {
        var document = await db.Documents.GetAsync(caller, id);
        // Only marks the row; the filter's SaveChangesAsync deletes it.
        db.Documents.Remove(document);
        await media.DeleteAsync(document.MediaUrl);
        return TypedResults.NoContent();
    }

    private static Task<LinkPreview> PreviewAsync(PreviewRequest request, LinkPreviews previews, CancellationToken cancellationToken) =>
        previews.FetchAsync(request.Url, cancellationToken);
}
