/*
 * Fetches bytes by address and gives null or an error text where reading fails. ReadAsync sends
 * file addresses to ReadFile, packaged ones to ReadPackaged and the rest to one shared HTTP
 * client; the two local readers can also be called directly. Packaged texts are found by listing
 * the assets, filtering them by name and extension, and reading the first match.
 */
using System.Reflection;
using System.Text;
using Avalonia.Platform;
using Tovin.Foundation;

namespace Tovin.Toolbox.Files;

/// <summary>Reads what lies at an address: on the web, on the disk or inside the running program.</summary>
internal static class Addresses
{
    /// <summary>
    /// The error text for an expired time limit, which callers can compare to tell it from other
    /// failures.
    /// </summary>
    public const string TimedOut = "Request timeout";

    /// <summary>
    /// 256 MiB. A longer response fails as an HttpRequestException, which ReadAsync turns into an
    /// error text.
    /// </summary>
    private const int MaxDownloadSize = 256 << 20;
    private const string PackagedScheme = "avares";

    private static readonly TimeSpan TimeLimit = TimeSpan.FromSeconds(60);
    /// <summary>
    /// The client's own timeout is off because ReadAsync sets a limit per call; otherwise the
    /// client's default would cut a longer one short.
    /// </summary>
    private static readonly HttpClient Http = new() { Timeout = Timeout.InfiniteTimeSpan, MaxResponseContentBufferSize = MaxDownloadSize };
    private static readonly StandardAssetLoader Assets = new();

    /// <summary>The address of the folder "Assets" inside the running program.</summary>
    public static string packaged { get; } = $"{PackagedScheme}://{Assembly.GetEntryAssembly()?.GetName().Name}/Assets/";

    /// <summary>The content, or why there is none.</summary>
    public static async Task<(byte[]? data, string error)> ReadAsync(string address, TimeSpan? timeLimit = null, CancellationToken token = default)
    {
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri))
            return (null, "Not an address");
        if (uri.IsFile || uri.Scheme == PackagedScheme)
        {
            // Runs on the thread pool so that the disk does not hold up the caller. The time limit
            // does not apply here, and the token can prevent the start but not stop a reading
            // under way.
            var data = await Task.Run(() => uri.IsFile ? ReadFile(uri.LocalPath) : ReadPackaged(address), token);
            return (data, data is null ? "Cannot be read" : "");
        }

        using var limit = new CancellationTokenSource(timeLimit ?? TimeLimit, Clock.provider);
        // Whichever comes first, the limit or the caller's token, ends the whole download.
        using var either = CancellationTokenSource.CreateLinkedTokenSource(limit.Token, token);
        try
        {
            return (await Http.GetByteArrayAsync(uri, either.Token), "");
        }
        catch (OperationCanceledException) when (!token.IsCancellationRequested)
        {
            // The caller did not cancel, so the limit ran out. A cancellation by the caller is not
            // caught and reaches them as an exception.
            return (null, TimedOut);
        }
        catch (Exception error) when (error is HttpRequestException or NotSupportedException or IOException)
        {
            // NotSupportedException covers schemes that the client does not speak, such as ftp.
            return (null, error.Message);
        }
    }

    /// <summary>
    /// An empty file gives an empty array; null means missing or unreadable.
    /// </summary>
    public static byte[]? ReadFile(string path)
    {
        try
        {
            return File.Exists(path) ? File.ReadAllBytes(path) : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    public static byte[]? ReadPackaged(string address)
    {
        // Asking first turns a missing asset into null, where Open would raise an exception.
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri) || !Assets.Exists(uri))
            return null;
        using var stream = Assets.Open(uri);
        return StreamTools.ReadToEnd(stream);
    }

    /// <summary>The packaged text of a name below "Assets", whatever its extension.</summary>
    public static byte[]? ReadPackagedText(string name) =>
        ListPackagedTexts(name).Where(address => Path.ChangeExtension(address, null) == packaged + name).Select(ReadPackaged).FirstOrDefault();

    /// <summary>The addresses of the packaged texts whose name below "Assets" begins like this, sorted.</summary>
    public static IEnumerable<string> ListPackagedTexts(string start) =>
        Assets.GetAssets(new Uri(packaged), null)
            .Select(uri => packaged + Uri.UnescapeDataString(uri.AbsolutePath)["/Assets/".Length..])
            .Where(address => address.StartsWith(packaged + start, StringComparison.Ordinal))
            .Where(address => Path.GetExtension(address) is ".txt" or ".json" or ".xml" or ".csv" or ".html")
            .Order(StringComparer.Ordinal);

    /// <summary>
    /// Malformed UTF-8 raises nothing: it comes out as replacement characters. A leading byte order
    /// mark stays in the text.
    /// </summary>
    public static string? ToText(byte[]? bytes) => bytes is null ? null : Encoding.UTF8.GetString(bytes);
}
