using System.Buffers;
using System.Text;
using System.Text.Unicode;

namespace Tovin.Backend;

/// <summary>A text from outside, with the address behind the last redirect and the character set that its server names.</summary>
sealed record OutsideText(Uri Address, byte[] Bytes, string? Charset)
{
    private static readonly Encoding Western = CodePagesEncodingProvider.Instance.GetEncoding(1252)!;

    /// <summary>Servers often name a wrong character set, so the bytes themselves are asked first.</summary>
    public string Text => Bytes switch
    {
        [0xFF, 0xFE, ..] => Encoding.Unicode.GetString(Bytes.AsSpan(2)),
        [0xFE, 0xFF, ..] => Encoding.BigEndianUnicode.GetString(Bytes.AsSpan(2)),
        _ when !Utf8.IsValid(Bytes) && CodePagesEncodingProvider.Instance.GetEncoding(Charset?.Trim('"') ?? "") is { } named => named.GetString(Bytes),
        _ => ReadMixed(Bytes).TrimStart('\uFEFF'),
    };

    /// <summary>UTF-8, in which each byte that does not fit is taken for a letter of western Europe.</summary>
    private static string ReadMixed(ReadOnlySpan<byte> bytes)
    {
        var (letters, length) = (new char[bytes.Length], 0);
        while (true)
        {
            var status = Utf8.ToUtf16(bytes, letters.AsSpan(length), out var read, out var written, replaceInvalidSequences: false);
            length += written;
            if (status == OperationStatus.Done)
                return new(letters, 0, length);
            length += Western.GetChars(bytes.Slice(read, 1), letters.AsSpan(length));
            bytes = bytes[(read + 1)..];
        }
    }
}
