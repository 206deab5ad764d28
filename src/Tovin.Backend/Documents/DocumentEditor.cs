/*
 * Creates or changes a document for the routes that add and edit. SaveAsync stores an uploaded
 * file first, then begins the transaction, loads or adds the row, and lets SetLabels, SetContent
 * and SetPlaceAsync change it in memory. Each of them throws a Failure when its part does not fit.
 * Only after the check for a name in use are the changes saved, and a file that was replaced is
 * deleted last.
 */
using Microsoft.AspNetCore.Http;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Changes a document together with its file, in a transaction that it begins and that its route ends.</summary>
sealed class DocumentEditor(Database db, MediaStore media, TimeProvider time)
{
    private const int MaxText = 3000;

    /// <param name="id">Null for a new document.</param>
    public async Task<Document> SaveAsync(Caller caller, int? id, DocumentChange change)
    {
        // Before the transaction: other writers must not wait for a large file.
        var file = change.File is { } upload ? await StoreAsync(upload, caller) : null;
        await db.BeginInTurnAsync();
        var document = id is null ? db.Documents.Add(new() { AccountId = caller.Id }).Entity : await db.Documents.GetAsync(caller, id.Value);
        // Read now, because SetContent may overwrite or clear it.
        var formerFile = document.MediaUrl;
        SetLabels(document, change);
        SetContent(document, change, file);
        await SetPlaceAsync(document, change, caller.Account);
        // The new values are not saved yet, so the query sees the rows as they were. An existing
        // document leaves itself out and may keep its name; for a new one id is null, and all
        // documents of the caller count.
        if (await db.Documents.Of(caller).AnyAsync(other => other.Name == document.Name && other.Id != id))
            throw Failure.Conflict("Un document porte déjà ce nom.");
        await db.SaveChangesAsync();
        // A change of labels alone keeps MediaUrl and so the file. A text or a link in place of a
        // file clears MediaUrl, and the file goes then too.
        if (formerFile != document.MediaUrl)
            await media.DeleteAsync(formerFile);
        return document;
    }

    private async Task<StoredFile> StoreAsync(IFormFile upload, Caller caller)
    {
        // Length and kind are looked at before anything is stored.
        if (upload.Length == 0)
            throw Failure.Invalid("Ce fichier est vide.");
        var kind = FileKind.Of(upload);
        return new(await media.SaveAsync(upload.OpenReadStream(), upload.FileName, caller.Id), kind.ContentType);
    }

    private void SetLabels(Document document, DocumentChange change)
    {
        document.Name = change.Name.AtMost(Limits.Name) ?? document.Name;
        document.Description = change.Description.AtMost(Limits.Notes) ?? ""; // the program leaves an empty one out
        document.Context = change.Context ?? document.Context;
        document.UpdatedAt = time.GetUtcNow().UtcDateTime;
        // Checked after falling back on the stored name, so an edit may leave the name out, while
        // a new document, which starts with an empty one, may not.
        if (string.IsNullOrWhiteSpace(document.Name))
            throw Failure.Invalid("Il faut un nom.");
        if (document.Context is not (Document.Personal or Document.CampusInfo))
            throw Failure.Invalid();
    }

    private static void SetContent(Document document, DocumentChange change, StoredFile? file)
    {
        // With neither file, text nor link the content stays: an edit of the name alone passes the
        // check at the end, but a new document fails it, as its Type is still null.
        if (file is not null)
        {
            document.ClearContent();
            (document.MediaUrl, document.MediaMime) = file;
        }
        else if (change.TextContent is { } text)
        {
            document.ClearContent();
            document.TextContent = change.ExternalUrl is null ? text.AtMost(MaxText) : throw Failure.Invalid();
        }
        else if (change.ExternalUrl is { } link)
        {
            SetLink(document, link, change);
        }
        // The type that was sent is only compared, never stored. Sending "url" with a text is
        // refused, because Type has become "text" by now.
        if (document.Type is null || (change.Type ?? document.Type) != document.Type)
            throw Failure.Invalid("Il faut un fichier, un lien ou un texte.");
    }

    private static void SetLink(Document document, string link, DocumentChange change)
    {
        // The same link keeps its preview, on which the lines below fall back. For a file or a
        // text ExternalUrl is null, so a link always differs and clears them.
        if (link != document.ExternalUrl)
            document.ClearContent();
        document.ExternalUrl = LinkPreviews.WebAddress(link) is null ? throw Failure.Invalid("Ce lien n’est pas une adresse web.") : link;
        document.PreviewTitle = change.PreviewTitle.Or(document.PreviewTitle).AtMost(Limits.Name);
        document.PreviewDescription = change.PreviewDescription.Or(document.PreviewDescription).AtMost(Limits.Notes);
        // Unlike the link itself, a picture without a proper web address does not end the request:
        // it becomes null.
        document.PreviewImageUrl = LinkPreviews.WebAddress(change.PreviewImageUrl.Or(document.PreviewImageUrl))?.OriginalString;
    }

    /// <summary>A document keeps its place when its owner moves on, but a new place must be one of the owner's.</summary>
    private async Task SetPlaceAsync(Document document, DocumentChange change, Account owner)
    {
        // A campus of 0 means none and is stored as null.
        var campusId = change.CampusId.Or(document.CampusId) is { } id and not 0 ? id : (int?)null;
        var establishmentId = change.EstablishmentId.Or(document.EstablishmentId);
        if (establishmentId is not null && establishmentId != document.EstablishmentId && establishmentId != owner.EstablishmentId)
            throw Failure.NotFound("Cet établissement n’est pas le tien.");
        // An unchanged campus needs no query. A new one is measured against the owner's
        // establishment, not the document's.
        if (campusId is not null && campusId != document.CampusId
            && !await db.Campuses.AnyAsync(campus => campus.Id == campusId && campus.EstablishmentId == owner.EstablishmentId))
            throw Failure.NotFound("Ce campus n’est pas dans ton établissement.");
        (document.CampusId, document.EstablishmentId) = (campusId, establishmentId);
    }

    /// <summary>
    /// SetContent takes it apart into MediaUrl and MediaMime by position. Both are strings, so the
    /// compiler would not notice if they were swapped.
    /// </summary>
    private sealed record StoredFile(string Url, string Mime);
}
