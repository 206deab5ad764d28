using FluentIcons.Common;
using static Tovin.Documents.DocumentAddress;

namespace Tovin.Documents;

/// <summary>What a tile shows of a document, and where a press leads.</summary>
/// <param name="line">Stands under the title.</param>
/// <param name="icon">Stands in for the picture.</param>
public sealed record DocumentFace(string? title, string? line, Symbol icon)
{
    /// <summary>Pictures of web pages can be of any size; they are read no wider.</summary>
    public const int PreviewWidth = 600;

    public string? pictureUrl { get; private init; }

    /// <summary>The picture is that of a web page, on its host.</summary>
    public bool isPreview { get; private init; }

    /// <summary>A link, or a file that the program cannot show: it opens in the browser.</summary>
    public bool opensOutside { get; private init; }

    /// <summary>What the browser is given, or what the popup offers.</summary>
    public string? link { get; private init; }

    /// <summary>What the popup shows in place of a picture.</summary>
    public string? body { get; private init; }

    public static DocumentFace Of(DocumentRecord doc) => doc is UserDocument own ? OfOwn(own) : OfPublished((EstablishmentDocument)doc);

    private static DocumentFace OfOwn(UserDocument doc)
    {
        var face = new DocumentFace(doc.name ?? doc.previewTitle, ShortLink(doc.description), Symbol.Image)
        {
            link = doc.description?.StartsWith("https://", StringComparison.Ordinal) == true ? doc.description : null,
        };
        if (doc.IsText)
            return face with { line = doc.textContent ?? face.line, icon = Symbol.Note, body = doc.textContent, link = doc.textContent == null ? face.link : null };
        if (doc.IsUrl)
        {
            var picture = !IsDecodableImageUrl(doc.previewImageUrl) ? null
                : HasWebScheme(doc.previewImageUrl!) ? doc.previewImageUrl : ResolveAgainstExternal(doc.previewImageUrl, doc.externalUrl);
            face = face with { line = face.line ?? ShortLink(doc.externalUrl), icon = Symbol.Link, pictureUrl = picture, isPreview = true };
            return face with { opensOutside = true, link = WebUrl(doc.externalUrl, true) };
        }
        face = face with { pictureUrl = doc.filePictureUrl };
        return doc.tex != null && doc.url == null || IsImageMime(doc.mime, doc.url) ? face : face.AsFile(doc.url, doc.IsPdf);
    }

    private static DocumentFace OfPublished(EstablishmentDocument doc)
    {
        var picture = doc.thumbnailUrl ?? doc.imageUrl ?? (IsImageUrl(doc.fileUrl) ? doc.fileUrl : null);
        var icon = picture != null ? Symbol.Image : doc.externalUrl != null ? Symbol.Link : Symbol.Note;
        var face = new DocumentFace(doc.title, doc.textContent ?? ShortLink(doc.description), icon)
        {
            pictureUrl = picture,
            link = doc.externalUrl,
            body = doc.textContent ?? (picture == null ? doc.description : null),
        };
        return doc.fileUrl == null || IsImageUrl(doc.fileUrl) ? face : face.AsFile(doc.fileUrl, IsPdfUrl(doc.fileUrl));
    }

    private DocumentFace AsFile(string? url, bool isPdf) =>
        this with { icon = isPdf ? Symbol.DocumentPdf : Symbol.Document, opensOutside = true, link = WebUrl(url, false) };
}
