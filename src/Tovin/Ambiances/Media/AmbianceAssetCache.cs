using System.Security.Cryptography;
using System.Text;

namespace Tovin.Ambiances;

/// <summary>The copies on this computer from which ambiances are played. Each version of a file is fetched once.</summary>
public static class AmbianceAssetCache
{
    private static readonly Dictionary<string, Fetch> _fetches = [];

    public static string CacheDir => Path.Combine(AppPaths.data, "Ambiances" + Settings.serverSuffix);

    /// <summary>The file need not exist.</summary>
    public static string LocalPath(AmbianceAsset asset)
    {
        var version = asset.updatedAt == DateTime.MinValue ? 0 : new DateTimeOffset(asset.updatedAt).ToUnixTimeSeconds();
        return Path.Combine(CacheDir, FormattableString.Invariant($"{SafeId(asset.id)}_{version}{ExtensionFor(asset)}"));
    }

    public static string SafeId(string id) => id.All(c => char.IsAsciiLetterOrDigit(c) || c is '-' or '_')
        ? id
        : "h" + Convert.ToHexStringLower(SHA1.HashData(Encoding.UTF8.GetBytes(id)), 0, 8);

    /// <summary>Of an address only letters and digits get into a file's name.</summary>
    public static string ExtensionFor(AmbianceAsset asset) => asset.mime switch
    {
        "audio/mpeg" => ".mp3",
        "audio/wav" or "audio/wave" or "audio/x-wav" => ".wav",
        "audio/mp4" => ".m4a",
        "audio/aac" => ".aac",
        "image/png" => ".png",
        "image/jpeg" => ".jpg",
        "image/gif" => ".gif",
        "image/webp" => ".webp",
        _ => Path.GetExtension(asset.url?.Split('?', '#')[0]) is { Length: > 1 and <= 10 } own && own[1..].All(char.IsAsciiLetterOrDigit) ? own : ".bin",
    };

    /// <summary>The path of the asset's file, which is fetched when it is missing; none when that fails. Callers share one download.</summary>
    public static async Task<string?> EnsureLocalAsync(AmbianceAsset asset, CancellationToken cancellation)
    {
        var path = LocalPath(asset);
        if (!_fetches.TryGetValue(path, out var fetch))
            _fetches[path] = fetch = new Fetch(asset, path);
        fetch.waiting++;
        try
        {
            return await fetch.done.WaitAsync(cancellation) ? asset.localPath = path : null;
        }
        finally
        {
            if (--fetch.waiting == 0)
            {
                _fetches.Remove(path);
                fetch.lifetime.End();
            }
        }
    }

    /// <summary>Deletes the files of an asset, but for one.</summary>
    public static void CleanupStaleVersions(string assetId, string? keepPath)
    {
        try
        {
            var files = Directory.Exists(CacheDir) ? Directory.GetFiles(CacheDir, SafeId(assetId) + "_*") : [];
            foreach (var file in files.Where(file => !string.Equals(Path.GetFileName(file), Path.GetFileName(keepPath), StringComparison.OrdinalIgnoreCase)))
                Delete(file);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning($"[AmbianceAssetCache] Cleanup scan failed: {error.Message}");
        }
    }

    private static void Delete(string file)
    {
        try
        {
            File.Delete(file);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning($"[AmbianceAssetCache] Stale cleanup failed: {error.Message}");
        }
    }

    private static async Task<bool> DownloadAsync(AmbianceAsset asset, string path, CancellationToken cancellation)
    {
        if (File.Exists(path))
            return true;
        if (asset.url is not { Length: > 0 } url)
            return false;
        var address = url.StartsWith('/') || WebLink.TryRead(url, false, out _) ? url : "/" + url;
        var call = new WebServiceDownload(address, AssetFile.MostBytes, mayBeOutside: true);
        if (!await WriteAsync(path, file => call.CopyToAsync(file, null, cancellation)))
        {
            // The address is not logged: whoever knows it can fetch the file.
            AppLog.Warning($"[AmbianceAssetCache] Download failed: {call.statusCode} {call.error} asset={asset.id}");
            return false;
        }
        CleanupStaleVersions(asset.id, path);
        return true;
    }

    /// <summary>A file of the right size is left alone: it may be in use.</summary>
    private static async Task<bool> UnpackAsync(string packagedFile, string path)
    {
        await using var content = PackagedFiles.Open(packagedFile);
        return (new FileInfo(path) is { Exists: true } file && file.Length == content.Length) || await WriteAsync(path, async file =>
        {
            await content.CopyToAsync(file);
            return true;
        });
    }

    /// <summary>A file under its final name is always whole. Another window, or a fetch that was given up, may be writing the same one.</summary>
    private static async Task<bool> WriteAsync(string path, Func<Stream, Task<bool>> fill)
    {
        var part = $"{path}.{Guid.NewGuid():N}.part";
        try
        {
            await using (var file = File.Create(AppPaths.GetFile(CacheDir, part)))
            {
                if (!await fill(file) || file.Length == 0)
                    return false;
                await Task.Run(() => file.Flush(flushToDisk: true));
            }
            await Task.Run(() => SafeFile.Move(part, path));
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            if (File.Exists(path))
                return true; // the other was faster, and has cleaned up
            AppLog.Warning($"[AmbianceAssetCache] Write failed: {error.Message} path={path}");
            return false;
        }
        finally
        {
            Delete(part);
        }
    }

    /// <summary>A file on its way, for as long as somebody waits for it.</summary>
    private sealed class Fetch
    {
        public Fetch(AmbianceAsset asset, string path) =>
            done = asset.packagedFile is { } packaged ? Task.Run(() => UnpackAsync(packaged, path)) : DownloadAsync(asset, path, lifetime.closing);

        public Lifetime lifetime { get; } = new();

        public Task<bool> done { get; }

        public int waiting { get; set; }
    }
}
