using Avalonia.Media.Imaging;

namespace Tovin.Documents;

/// <summary>A file that is ready to be sent. Reading and encoding happen off the UI thread.</summary>
public sealed record DocumentFile(FileContent content, string name, string mime)
{
    /// <summary>The server takes no more.</summary>
    public const int MostBytes = 20_000_000;

    /// <summary>The kinds that the user is offered, by the ending of their names.</summary>
    public static readonly IReadOnlyDictionary<string, string> Mimes = new Dictionary<string, string>(StringComparer.OrdinalIgnoreCase)
    {
        [".pdf"] = "application/pdf",
        [".docx"] = "application/vnd.openxmlformats-officedocument.wordprocessingml.document",
        [".doc"] = "application/msword",
        [".xls"] = "application/vnd.ms-excel",
        [".xlsx"] = "application/vnd.openxmlformats-officedocument.spreadsheetml.sheet",
    };

    /// <summary>The file, or the text id that says why it cannot be sent.</summary>
    public static Task<(DocumentFile? file, string? errorId)> ReadAsync(string path) => Task.Run(() => Read(path));

    public static Task<DocumentFile> EncodeAsync(Bitmap picture, string name) => Task.Run(() =>
    {
        using var content = new MemoryStream();
        picture.Save(content, new JpegBitmapEncoderOptions { Quality = 85 });
        return new DocumentFile(FileContent.Of(content.ToArray()), WebServiceApiDocumentBase.SanitizeFilename(name) + ".jpg", "image/jpeg");
    });

    private static (DocumentFile?, string?) Read(string path)
    {
        try
        {
            var content = FileContent.At(path);
            if (content.length is 0 or > MostBytes)
                return (null, content.length == 0 ? "PopupDocument_Error_EmptyFile" : "PopupDocument_Error_TooLarge");
            return (new DocumentFile(content, Path.GetFileName(path), Mimes.GetValueOrDefault(Path.GetExtension(path), "application/octet-stream")), null);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or NotSupportedException)
        {
            AppLog.Warning("[PopupDocument] file picker read failed: " + error.Message);
            return (null, "PopupDocument_Error_Unreadable");
        }
    }
}
