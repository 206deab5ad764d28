/*
 * Gives typed views of the field dictionary that DocumentRecord holds for a document of the user.
 * Nothing is cached: a property looks its value up each time it is read, so after UpdateData has
 * replaced the dictionary it answers with the new values. Missing and empty texts both come out as
 * null, and the tests for type, PDF and campus build on that.
 */
namespace Tovin.Documents;

/// <summary>A file, a link or a text of the user: personal, or about the campus.</summary>
public sealed class UserDocument(Dictionary<string, object?> first) : DocumentRecord(first)
{
    public const string KEY_NAME = "name";
    public const string KEY_URL = "media_url";
    public const string KEY_MIME = "media_mime";
    public const string KEY_THUMBNAIL_URL = "media_thumbnail_url";
    public const string KEY_CONTEXT = "context";
    public const string KEY_TYPE = "type";
    public const string KEY_PREVIEW_IMAGE_URL = "preview_image_url";
    public const string KEY_PREVIEW_TITLE = "preview_title";
    public const string KEY_PREVIEW_DESCRIPTION = "preview_description";
    public const string CONTEXT_CAMPUS_INFO = "campus_info";
    public const string TYPE_URL = "url";
    public const string TYPE_TEXT = "text";

    public enum DocType
    {
        File,
        Url,
        Text,
    }

    public string? name => Text(KEY_NAME);

    /// <summary>Where the file is stored.</summary>
    public string? url => Text(KEY_URL);

    public string? mime => Text(KEY_MIME);

    public string? thumbnailUrl => Text(KEY_THUMBNAIL_URL);

    public int? establishmentId => Number(KEY_ESTABLISHMENT_ID);

    public string? context => Text(KEY_CONTEXT);

    /// <summary>
    /// Anything but exactly "url" or "text" counts as a file, a missing type included.
    /// </summary>
    public DocType type => Text(KEY_TYPE) switch { TYPE_URL => DocType.Url, TYPE_TEXT => DocType.Text, _ => DocType.File };

    public string? previewImageUrl => Text(KEY_PREVIEW_IMAGE_URL);

    public string? previewTitle => Text(KEY_PREVIEW_TITLE);

    public string? previewDescription => Text(KEY_PREVIEW_DESCRIPTION);

    public bool IsFile => type == DocType.File;

    public bool IsUrl => type == DocType.Url;

    public bool IsText => type == DocType.Text;

    /// <summary>
    /// A known mime type decides alone, so "application/octet-stream" is no PDF even at "a.pdf".
    /// Only without one does the address count: "a.PDF" passes, "a.pdf?v=2" does not.
    /// </summary>
    public bool IsPdf => IsFile && (mime != null ? mime == "application/pdf" : url?.EndsWith(".pdf", StringComparison.OrdinalIgnoreCase) == true);

    /// <summary>
    /// A context decides alone; the establishment id counts only where there is none.
    /// </summary>
    public bool IsCampusInfo => context != null ? context == CONTEXT_CAMPUS_INFO : establishmentId != null;

    /// <summary>The picture that stands for a file, if it has one.</summary>
    public string? filePictureUrl => thumbnailUrl ?? (DocumentAddress.IsImageMime(mime, url) ? url : null);
}
