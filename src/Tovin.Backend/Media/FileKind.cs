/*
 * Finds the content type of a file by comparing its first bytes with a table of known beginnings,
 * and by the end of its name where the bytes alone do not decide. The upload overload reads those
 * bytes and passes them to the other, which returns the first matching entry or the unknown kind.
 */
using System.Text;
using Microsoft.AspNetCore.Http;

namespace Tovin.Backend;

/// <summary>What a file is by its first bytes, not by what its sender says. Browsers open the kinds marked so; the rest is saved.</summary>
sealed record FileKind(string ContentType, bool OpensInBrowser)
{
    private static readonly FileKind Unknown = new("application/octet-stream", false);

    /// <summary>
    /// The first match wins, so "ftypM4A" must stand before the shorter "ftyp", which would
    /// otherwise claim it as video. An empty extension fits every name. A file that begins with
    /// PK\x03\x04 is a Word document as "a.docx", but unknown as "a.zip".
    /// </summary>
    private static readonly (string Start, int At, string Extension, FileKind Kind)[] Known =
    [
        ("\xFF\xD8\xFF", 0, "", new("image/jpeg", true)),
        ("\x89PNG\r\n\x1A\n", 0, "", new("image/png", true)),
        ("GIF8", 0, "", new("image/gif", true)),
        ("WEBP", 8, "", new("image/webp", true)),
        ("%PDF-", 0, "", new("application/pdf", true)),
        ("ID3", 0, "", new("audio/mpeg", true)),
        ("\xFF\xFB", 0, "", new("audio/mpeg", true)),
        ("\xFF\xFA", 0, "", new("audio/mpeg", true)),
        ("\xFF\xF3", 0, "", new("audio/mpeg", true)),
        ("\xFF\xF2", 0, "", new("audio/mpeg", true)),
        ("\xFF\xE3", 0, "", new("audio/mpeg", true)),
        ("\xFF\xF1", 0, "", new("audio/aac", true)),
        ("\xFF\xF9", 0, "", new("audio/aac", true)),
        ("fLaC", 0, "", new("audio/flac", true)),
        ("WAVE", 8, "", new("audio/wav", true)),
        ("OggS", 0, "", new("audio/ogg", true)),
        ("ftypM4A", 4, "", new("audio/mp4", true)),
        ("ftyp", 4, "", new("video/mp4", true)),
        ("\x1A\x45\xDF\xA3", 0, "", new("video/webm", true)),
        ("PK\x03\x04", 0, ".docx", new("application/vnd.openxmlformats-officedocument.wordprocessingml.document", false)),
        ("PK\x03\x04", 0, ".xlsx", new("application/vnd.openxmlformats-officedocument.spreadsheetml.sheet", false)),
        ("\xD0\xCF\x11\xE0", 0, ".doc", new("application/msword", false)),
        ("\xD0\xCF\x11\xE0", 0, ".xls", new("application/vnd.ms-excel", false)),
    ];

    public static FileKind Of(IFormFile file)
    {
        // The furthest comparison ends at byte 12, so 16 are enough. A shorter file gives a
        // shorter span instead of an exception.
        Span<byte> start = stackalloc byte[16];
        using var content = file.OpenReadStream();
        return Of(start[..content.ReadAtLeast(start, start.Length, throwOnEndOfStream: false)], file.FileName);
    }

    /// <param name="start">The first 16 bytes.</param>
    /// <param name="name">Tells apart the office files, which begin alike.</param>
    public static FileKind Of(ReadOnlySpan<byte> start, string name)
    {
        // Latin-1 turns each byte into the character of the same number, so 0xFF equals "\xFF" in
        // the table.
        var text = Encoding.Latin1.GetString(start);
        // The length check keeps AsSpan from throwing when a file ends before the offset. Without
        // a match, Find returns a default tuple whose Kind is null.
        return Array.Find(Known, known =>
            text.Length >= known.At && text.AsSpan(known.At).StartsWith(known.Start)
            && name.EndsWith(known.Extension, StringComparison.OrdinalIgnoreCase)).Kind ?? Unknown;
    }
}
