using System.Security.Cryptography;
using System.Text;
using Avalonia.Media.Imaging;

namespace Tovin.Server;

/// <summary>Pictures from the web: fetched once, kept on disk until they change, the last ones also in memory.</summary>
public sealed class SpriteManager
{
    private const int PicturesInMemory = 60;
    private const int LargestFile = 20_000_000;

    private readonly OrderedDictionary<(string url, int width), (DateTime updatedAt, Task<Bitmap?> picture)> _memory = [];

    public static string CacheDir => Path.Combine(AppPaths.cache, "Images" + Settings.serverSuffix);

    /// <summary>
    /// The picture of an address, or none; an address that begins with a slash is one of the program's own server.
    /// A copy is good when it is not older than <paramref name="updatedAt"/>.
    /// With a width the picture is read no larger than it is needed.
    /// </summary>
    /// <param name="mayBeOutside">For icons and previews of web pages. Pictures of people come from the server alone.</param>
    public Task<Bitmap?> LoadTexture(string? url, DateTime updatedAt, int width = 0, bool mayBeOutside = false)
    {
        if (string.IsNullOrEmpty(url))
            return Task.FromResult<Bitmap?>(null);
        if (_memory.TryGetValue((url, width), out var known) && known.updatedAt >= updatedAt && known.picture is { IsCompleted: false } or { Result: not null })
            return known.picture;
        var picture = LoadAsync(url, updatedAt, width, mayBeOutside);
        Remember((url, width), updatedAt, picture);
        return picture;
    }

    /// <summary>Keeps a picture that the program has just sent, so that it is not fetched again.</summary>
    public void SaveTexture(string url, DateTime updatedAt, Bitmap texture)
    {
        using var content = new MemoryStream();
        texture.Save(content, PngBitmapEncoderOptions.Default);
        Write(url, content.ToArray(), updatedAt);
        foreach (var known in _memory.Keys.Where(key => key.url == url).ToList())
            _memory.Remove(known);
        Remember((url, 0), updatedAt, Task.FromResult<Bitmap?>(texture));
    }

    private void Remember((string url, int width) key, DateTime updatedAt, Task<Bitmap?> picture)
    {
        _memory.Remove(key);
        _memory.Add(key, (updatedAt, picture));
        if (_memory.Count > PicturesInMemory)
            _memory.RemoveAt(0);
    }

    private static async Task<Bitmap?> LoadAsync(string url, DateTime updatedAt, int width, bool mayBeOutside)
    {
        try
        {
            if (await Task.Run(() => DecodeFresh(FileOf(url), updatedAt, width)) is { } kept)
                return kept;
            if (await new WebServiceDownload(url, LargestFile, mayBeOutside).ReadAsync() is not { } fetched)
                return null;
            var picture = await Task.Run(() => Decode(fetched, width)); // only what is a picture is kept
            Write(url, fetched, updatedAt);
            return picture;
        }
        catch (Exception error) // whatever is wrong with a picture, the screen goes on without it
        {
            AppLog.Warning("[SpriteManager] A picture could not be loaded", error);
            return null;
        }
    }

    private static Bitmap Decode(byte[] content, int width)
    {
        using var stream = new MemoryStream(content);
        return width > 0 ? Bitmap.DecodeToWidth(stream, width) : new Bitmap(stream);
    }

    /// <summary>A kept copy that is damaged counts as none, and is fetched again.</summary>
    private static Bitmap? DecodeFresh(string file, DateTime updatedAt, int width)
    {
        try
        {
            return ReadFresh(file, updatedAt) is { } kept ? Decode(kept, width) : null;
        }
        catch (Exception error)
        {
            AppLog.Warning("[SpriteManager] A kept picture is damaged", error);
            return null;
        }
    }

    private static string FileOf(string url) => Path.Combine(CacheDir, Convert.ToHexStringLower(SHA1.HashData(Encoding.UTF8.GetBytes(url))));

    /// <summary>The kept copy, unless the picture has changed since. Half a picture can be decoded too, so its length must be right.</summary>
    private static byte[]? ReadFresh(string file, DateTime updatedAt) =>
        File.Exists(file) && File.Exists(file + ".txt") && File.ReadAllText(file + ".txt").Split(' ') is [var stamp, var length]
        && long.TryParse(stamp, out var keptAt) && keptAt >= StampOf(updatedAt) && File.ReadAllBytes(file) is var kept && $"{kept.Length}" == length
            ? kept
            : null;

    /// <summary>A picture that cannot be kept is fetched again.</summary>
    private static void Write(string url, byte[] content, DateTime updatedAt)
    {
        try
        {
            var file = FileOf(url);
            Directory.CreateDirectory(Path.GetDirectoryName(file)!);
            File.Delete(file + ".txt"); // a copy that is written only in part must never count as good
            File.WriteAllBytes(file, content);
            File.WriteAllText(file + ".txt", $"{StampOf(updatedAt)} {content.Length}");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[SpriteManager] A picture could not be kept", error);
        }
    }

    private static long StampOf(DateTime time) => UtilsDateFormat.GetTimestampFromUnixEpoch(time.ToUniversalTime());
}
