using System.Text;
using static Tovin.Documents.DocumentRecord;
using static Tovin.Documents.UserDocument;

namespace Tovin.Documents;

/// <summary>Lists the user's documents.</summary>
public sealed class WebServiceApiDocumentGetList()
    : WebServiceApiBase<List<UserDocument>>(RequestType.GET, $"/documents?context=all", Answer.List(data => new UserDocument(data)));

/// <summary>Lists the documents of the user's establishment.</summary>
public sealed class WebServiceApiEstablishmentsGetMyDocuments() : WebServiceApiBase<List<EstablishmentDocument>>(
    RequestType.GET, $"/establishments/me/documents", Answer.List(data => new EstablishmentDocument(data)));

/// <summary>Saves a document, and is answered with it.</summary>
public abstract class WebServiceApiDocumentBase(WebServiceBase.RequestType type, FormattableString path, Dictionary<string, object?>? body = null)
    : WebServiceApiBase<UserDocument>(type, path, Answer.Object(Read), body)
{
    private const double SlowestBytesASecond = 50_000;

    private long _fileBytes;

    protected override TimeSpan timeOut => base.timeOut + TimeSpan.FromSeconds(_fileBytes / SlowestBytesASecond);

    public static string SanitizeFilename(string? name)
    {
        // Half a surrogate pair cannot be decomposed.
        var letters = string.Concat((name ?? "").Where(letter => !char.IsSurrogate(letter))).Normalize(NormalizationForm.FormD);
        return string.Concat(letters.Where(char.IsAscii)).Trim() is { Length: > 0 } plain ? plain : "document";
    }

    protected void AddForm(DocumentValues values, DocumentFile? file)
    {
        foreach (var (key, value) in values.ToBody())
            AddField(key, value);
        if (file == null)
            return;
        AddFile("file", file.content, SanitizeFilename(file.name), file.mime);
        _fileBytes = file.content.length;
    }

    private static UserDocument Read(Dictionary<string, object?> data)
    {
        data.NeedText(KEY_ID);
        return new UserDocument(data);
    }
}

/// <summary>Creates a document of a file.</summary>
public sealed class WebServiceApiDocumentAdd : WebServiceApiDocumentBase
{
    public WebServiceApiDocumentAdd(DocumentValues values, DocumentFile? file) : base(RequestType.POST_FORM, $"/documents") => AddForm(values, file);
}

/// <summary>Changes a document of a file; without a new file it keeps the one it has.</summary>
public sealed class WebServiceApiDocumentUpdate : WebServiceApiDocumentBase
{
    public WebServiceApiDocumentUpdate(string id, DocumentValues values, DocumentFile? file) : base(RequestType.PUT_FORM, $"/documents/{id}") =>
        AddForm(values, file);
}

/// <summary>Makes a text or a link of a document. A server that takes the change without sending it back has it as it was sent.</summary>
public abstract class WebServiceApiDocumentPatch(UserDocument doc, string type, Dictionary<string, object?> body)
    : WebServiceApiDocumentBase(RequestType.PATCH, $"/documents/{doc.id}", body)
{
    private readonly Dictionary<string, object?> _asSent = body.Append(new(KEY_TYPE, type))
        .UnionBy(doc.data.Where(field => field.Key is KEY_ID or KEY_CONTEXT or KEY_CAMPUS_ID or KEY_ESTABLISHMENT_ID), field => field.Key)
        .ToDictionary();

    protected override void Take(object? content) => base.Take(statusCode == 204 ? _asSent : content);
}

/// <summary>Creates a text.</summary>
public sealed class WebServiceApiDocumentAddText(DocumentValues values, string text)
    : WebServiceApiDocumentBase(RequestType.POST, $"/documents", values.ToBody((KEY_TYPE, TYPE_TEXT), (KEY_TEXT_CONTENT, text)));

/// <summary>Changes a text, or makes one of another document.</summary>
public sealed class WebServiceApiDocumentUpdateText(UserDocument doc, DocumentValues values, string text)
    : WebServiceApiDocumentPatch(doc, TYPE_TEXT, values.ToBody((KEY_TEXT_CONTENT, text)));

/// <summary>Creates a link.</summary>
public sealed class WebServiceApiDocumentAddUrl(DocumentValues values, string link, LinkPreview preview)
    : WebServiceApiDocumentBase(RequestType.POST, $"/documents", values.ToBody([(KEY_TYPE, TYPE_URL), .. preview.ToFields(link)]));

/// <summary>Changes a link, or makes one of another document.</summary>
public sealed class WebServiceApiDocumentUpdateUrl(UserDocument doc, DocumentValues values, string link, LinkPreview preview)
    : WebServiceApiDocumentPatch(doc, TYPE_URL, values.ToBody(preview.ToFields(link)));

/// <summary>Deletes a document with its file.</summary>
public sealed class WebServiceApiDocumentRemove(string id) : WebServiceApiBase(RequestType.DELETE, $"/documents/{id}");

/// <summary>Has the server look at a web page.</summary>
public sealed class WebServiceApiDocumentGetUrlPreview(string url) : WebServiceApiBase<LinkPreview>(
    RequestType.POST, $"/documents/url/preview", Answer.Object(data => LinkPreview.Read(data, url)), new() { ["url"] = url })
{
    protected override bool isSave => false;

    protected override TimeSpan timeOut => TimeSpan.FromSeconds(12);
}

/// <summary>What every kind of document has.</summary>
/// <param name="campusId">0 takes the campus away, none leaves it.</param>
public sealed record DocumentValues(string name, string? description = null, int? campusId = null, string? context = null)
{
    /// <summary>What is empty is left out.</summary>
    public Dictionary<string, object?> ToBody(params (string key, object? value)[] content)
    {
        (string key, object? value)[] fields = [(KEY_NAME, name), (KEY_CONTEXT, context), (KEY_DESCRIPTION, description), (KEY_CAMPUS_ID, campusId)];
        return fields.Concat(content).Where(entry => entry.value is not (null or "")).ToDictionary();
    }
}

/// <summary>What a web page says of itself.</summary>
public sealed record LinkPreview(string? title, string? description, string? imageUrl)
{
    public static readonly LinkPreview None = new(null, null, null);

    public bool isEmpty => string.IsNullOrEmpty(title + description + imageUrl);

    public static LinkPreview Read(Dictionary<string, object?> data, string pageUrl) => new(
        DicTools.GetValueString(data, "title"),
        DicTools.GetValueString(data, "description"),
        DocumentAddress.ResolveOgImageUrl(DicTools.GetValueString(data, "image_url"), pageUrl));

    public (string key, object? value)[] ToFields(string link) =>
        [(KEY_EXTERNAL_URL, link), (KEY_PREVIEW_IMAGE_URL, imageUrl), (KEY_PREVIEW_TITLE, title), (KEY_PREVIEW_DESCRIPTION, description)];
}
