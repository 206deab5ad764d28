using Tovin.Foundation;

namespace Tovin.Toolbox.Files;

/// <summary>Reads a whole file without holding up the caller, and reports failures instead of raising them.</summary>
public class FileManagement(string url, Action<FileManagement.FileInfo>? callback = null)
{
    /// <summary>The content of a file, or why there is none.</summary>
    public readonly record struct FileInfo(byte[]? data, bool valid, string message);

    private const string Success = "Sucess";

    /// <summary>A path, or a "blob:" address.</summary>
    public string url { get; } = url;

    /// <summary>The result of the last reading.</summary>
    public FileInfo fileInfo { get; private set; }

    public void Start() => ReadFile(url, Keep);

    public Task StartAsync() => ReadFileAsync(url, Keep);

    /// <summary>Starts reading and returns at once.</summary>
    public static async void ReadFile(string url, Action<FileInfo>? callback)
    {
        try
        {
            await ReadFileAsync(url, callback);
        }
        catch (Exception error)
        {
            AppLog.Error($"The receiver of {url} failed.", error);
        }
    }

    public static async Task ReadFileAsync(string url, Action<FileInfo>? callback)
    {
        // The callback never comes before the caller has gone on.
        await Task.Yield();
        var result = url.StartsWith("blob:", StringComparison.Ordinal) ? await ReadBlobAsync(url) : await ReadLocalAsync(url);
        callback?.Invoke(result);
    }

    private static async Task<FileInfo> ReadBlobAsync(string url)
    {
        if (url.Contains(' ') && url.Contains('+'))
            AppLog.Warning("Blob path contain both a space and a + sign, download will probably fail because of it (+ will become a ' ')");

        // Outside a browser nothing holds blobs but the place that the address names.
        var (data, error) = await Addresses.ReadAsync(url["blob:".Length..]);
        return data is null ? new(null, false, $"Can't download blob file on url {url}: {error}") : new(data, true, Success);
    }

    private static async Task<FileInfo> ReadLocalAsync(string path)
    {
        var reader = new ThreadedLocalFileReader(path);
        await Task.Run(reader.Start);
        return reader.datas is { Length: > 0 } data ? new(data, true, Success) : new(null, false, $"Can't download file on path {path}");
    }

    private void Keep(FileInfo result)
    {
        fileInfo = result;
        callback?.Invoke(result);
    }
}
