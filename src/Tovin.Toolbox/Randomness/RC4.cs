using System.Text;

namespace Tovin.Toolbox.Randomness;

/// <summary>
/// The stream cipher of the ".enc" text files; encrypting and decrypting are the same operation.
/// It exists to read and write that format and keeps no secret: its state decays, so long texts show through.
/// </summary>
public sealed class RC4
{
    private const int StateSize = 256;
    private const int ShortestMarkedText = 5;

    private byte[]? m_pKey;

    public RC4() => SetKey(RC4_KEY);

    /// <summary>The key of new ciphers: the environment variable TOVIN_RC4_KEY until it is set. There is no built-in one.</summary>
    public static string? RC4_KEY { get; set; } = Environment.GetEnvironmentVariable("TOVIN_RC4_KEY") is { Length: > 0 } key ? key : null;

    public void SetKey(string? sKey) => m_pKey = Utf8(sKey);

    public string? GetKey() => DecodeText(m_pKey);

    /// <summary>Null without a source or a key. Every call starts the key stream anew.</summary>
    /// <exception cref="InvalidOperationException">The key is empty.</exception>
    public byte[]? Encrypt(byte[]? pSrc)
    {
        if (pSrc is null || m_pKey is null)
            return null;

        var state = Schedule(m_pKey);
        var result = new byte[pSrc.Length];
        byte i = 0, j = 0;
        for (var position = 0; position < pSrc.Length; position++)
        {
            j += state[++i];
            Exchange(state, i, j);
            result[position] = (byte)(pSrc[position] ^ state[(byte)(state[i] + state[j])]);
        }
        return result;
    }

    public byte[]? Encrypt(string? sText) => Encrypt(Utf8(sText));

    public string? EncryptToString(byte[]? pBytes) => DecodeText(Encrypt(pBytes));

    public string? EncryptToString(string? sText) => DecodeText(Encrypt(sText));

    /// <summary>Decodes by the byte order mark, else as UTF-8. The mark stays in the text, as U+FEFF.</summary>
    public static string? DecodeText(byte[]? pBytes) => pBytes is null ? null : EncodingOf(pBytes).GetString(pBytes);

    private static Encoding EncodingOf(byte[] bytes) => bytes switch
    {
        { Length: < ShortestMarkedText } => Encoding.UTF8,
        [0x00, 0x00, 0xFE, 0xFF, ..] => new UTF32Encoding(bigEndian: true, byteOrderMark: true),
#pragma warning disable SYSLIB0001 // Only read, and only where the file says so.
        [0x2B, 0x2F, 0x76, ..] => Encoding.UTF7,
#pragma warning restore SYSLIB0001
        [0xFE, 0xFF, ..] => Encoding.BigEndianUnicode,
        [0xFF, 0xFE, ..] => Encoding.Unicode,
        _ => Encoding.UTF8,
    };

    private static byte[]? Utf8(string? text) => text is null ? null : Encoding.UTF8.GetBytes(text);

    private static byte[] Schedule(byte[] key)
    {
        if (key.Length == 0)
            throw new InvalidOperationException("The cipher needs a key of at least one byte.");

        var state = Enumerable.Range(0, StateSize).Select(value => (byte)value).ToArray();
        byte j = 0;
        for (var i = 0; i < StateSize; i++)
        {
            j += (byte)(state[i] + key[i % key.Length]);
            Exchange(state, i, j);
        }
        return state;
    }

    /// <summary>A byte exchanged with itself becomes 0, unlike in the published cipher. Existing files depend on it.</summary>
    private static void Exchange(byte[] state, int i, int j)
    {
        state[i] ^= state[j];
        state[j] ^= state[i];
        state[i] ^= state[j];
    }
}
