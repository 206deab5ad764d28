using SkiaSharp;
using Tovin.Foundation;

namespace Tovin.Toolbox.Sprites;

public enum EncodeFormat { JPG, PNG }

/// <summary>One picture of the <see cref="SpriteLibrary"/>, or the knowledge that there is none. Its id is the name of its file.</summary>
public sealed class SpriteInfo(string id, string lastDate, SKBitmap? texture, EncodeFormat format)
{
    /// <summary>"SPR1". Behind it: id, time stamp, date, format, and the picture's length and bytes.</summary>
    private const uint FileMark = 0x31525053;

    private const int RecentMilliseconds = 60_000;
    private const int JpgQuality = 75;

    /// <summary>A few damaged bytes can claim any size.</summary>
    private const long MaxPixels = 8192 * 8192;

    public SpriteInfo(string id) : this(id, "", null, EncodeFormat.PNG)
    {
    }

    public string m_id { get; } = id;

    /// <summary>When it was made or last confirmed, in milliseconds since 1970 (UTC).</summary>
    public long m_timestamp { get; private set; } = Now;

    /// <summary>The owner's own note, such as the date of the picture's source.</summary>
    public string m_lastDate { get; } = lastDate;

    public EncodeFormat m_format { get; } = format;

    internal double AgeInMinutes => (Now - (double)m_timestamp) / TimeSpan.MillisecondsPerMinute;

    private static long Now => Clock.provider.GetUtcNow().ToUnixTimeMilliseconds();

    public SKBitmap? GetSprite() => texture;

    public bool IsRecent() => m_timestamp > Now - RecentMilliseconds;

    /// <summary>Null when there is no file, or one that cannot be read, which is logged.</summary>
    public static SpriteInfo? Load(string _id)
    {
        if (FileOf(_id) is not { } file || !File.Exists(file))
            return null;
        try
        {
            using var reader = new BinaryReader(File.OpenRead(file));
            return Read(reader, _id);
        }
        catch (Exception exception) when (exception is InvalidDataException or EndOfStreamException or FormatException)
        {
            AppLog.Warning("SpriteLibrary.Load - Exception during loading");
            AppLog.Error(exception.Message);
        }
        catch (Exception exception) when (IsFileError(exception))
        {
            AppLog.Error($"SpriteLibrary.Load : {exception}");
        }
        return null;
    }

    /// <summary>A failure is logged and leaves the earlier file whole.</summary>
    public void Save()
    {
        try
        {
            var file = FileOf(m_id) ?? throw new IOException($"The id \"{m_id}\" is no plain file name.");
            // Under a name that is no other picture's id.
            var beside = Path.Combine(Directory.CreateDirectory(SpriteLibrary.GetDirPath()).FullName, $"{Guid.NewGuid():N}.new");
            try
            {
                File.WriteAllBytes(beside, ToBytes());
                File.Move(beside, file, overwrite: true);
            }
            finally
            {
                File.Delete(beside);
            }
        }
        catch (Exception exception) when (IsFileError(exception))
        {
            AppLog.Warning($"SpriteLibrary.Save : {exception}");
        }
    }

    public void Delete()
    {
        try
        {
            if (FileOf(m_id) is { } file && File.Exists(file))
                File.Delete(file);
        }
        catch (Exception exception) when (IsFileError(exception))
        {
            AppLog.Warning($"SpriteLibrary.Delete : {exception}");
        }
    }

    internal void UpdateTimestamp() => m_timestamp = Now;

    /// <summary>Null for an id that could lead out of the folder on some system.</summary>
    private static string? FileOf(string id) =>
        id.Trim('.', ' ') == "" || id.ContainsAny('/', '\\', ':') || id.ContainsAny(Path.GetInvalidFileNameChars())
            ? null
            : Path.Combine(SpriteLibrary.GetDirPath(), id);

    private static bool IsFileError(Exception exception) => exception is IOException or UnauthorizedAccessException;

    private static SpriteInfo Read(BinaryReader reader, string id)
    {
        if (reader.ReadUInt32() != FileMark || reader.ReadString() != id)
            throw new InvalidDataException($"The file \"{id}\" is not the record of that picture.");

        var (timestamp, lastDate, format, length) = (reader.ReadInt64(), reader.ReadString(), (EncodeFormat)reader.ReadByte(), reader.ReadInt32());
        if (!Enum.IsDefined(format) || length != reader.BaseStream.Length - reader.BaseStream.Position)
            throw new InvalidDataException($"The record \"{id}\" is damaged.");
        return new SpriteInfo(id, lastDate, length == 0 ? null : Decode(reader.ReadBytes(length)), format) { m_timestamp = timestamp };
    }

    private static SKBitmap Decode(byte[] bytes)
    {
        using var codec = SKCodec.Create(new MemoryStream(bytes));
        if (codec is null || (long)codec.Info.Width * codec.Info.Height > MaxPixels)
            throw new InvalidDataException("The record holds no picture of a usable size.");

        var bitmap = new SKBitmap(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        if (codec.GetPixels(bitmap.Info, bitmap.GetPixels()) == SKCodecResult.Success)
            return bitmap;
        bitmap.Dispose();
        throw new InvalidDataException("The picture of the record is damaged.");
    }

    private byte[] ToBytes()
    {
        var picture = EncodePicture();
        using var stream = new MemoryStream();
        using var writer = new BinaryWriter(stream);
        writer.Write(FileMark);
        writer.Write(m_id);
        writer.Write(m_timestamp);
        writer.Write(m_lastDate);
        writer.Write((byte)m_format);
        writer.Write(picture.Length);
        writer.Write(picture);
        return stream.ToArray();
    }

    /// <summary>Nothing for a picture that has no pixels or that its owner has disposed of.</summary>
    private byte[] EncodePicture()
    {
        if (texture is null || texture.Handle == IntPtr.Zero)
            return [];
        using var data = texture.Encode(m_format == EncodeFormat.JPG ? SKEncodedImageFormat.Jpeg : SKEncodedImageFormat.Png, JpgQuality);
        return data?.ToArray() ?? [];
    }
}
