/*
 * Fetches JSON documents from a web folder, keeps the newest copy in PlayerPrefs, and can upload a
 * file to the same folder. A load compares three timestamps: the server's Last-Modified, the kept
 * copy's and the build's. Uploads and downloads share the address, the time limit and the choice
 * of client. Transfer failures are logged and not thrown, so a failed download falls back to the
 * kept copy or to null.
 */
using System.Globalization;
using System.Net.Http.Headers;

namespace Tovin.Server;

/// <summary>JSON documents in a plain web folder. One counts only when it is newer than this build; the last one fetched stays usable offline.</summary>
public static class CloudResources
{
    /// <summary>
    /// In bytes. A larger body makes the buffering throw, which counts as a failed download.
    /// </summary>
    private const int LargestDocument = 20_000_000;

    /// <summary>
    /// Covers the whole transfer, body included; the clients themselves have no timeout.
    /// </summary>
    private static readonly TimeSpan TimeLimit = TimeSpan.FromMinutes(1);

    extension(L)
    {
        /// <summary>Loads those text documents of a web folder that are newer than this build. One that is damaged costs only itself.</summary>
        public static async Task LoadLocalizationFromCloud(string resourcesUrl, IEnumerable<string> files)
        {
            // Documents are fetched one after another, and no text is loaded until the last
            // download has ended. Loading then follows the order of the files.
            var documents = new List<string?>();
            foreach (var file in files)
                documents.Add(await LoadResourceFromCloud(resourcesUrl, file));
            foreach (var document in documents.OfType<string>())
                LoadTexts(document);
        }
    }

    /// <summary>The document's text; none when the build's own is as new.</summary>
    public static async Task<string?> LoadResourceFromCloud(string resourcesUrl, string filename)
    {
        // Date and content belong together under the file's name: the date decides whether the
        // content may be used.
        var (dateKey, contentKey) = ("fileOnCloudDate" + filename, "fileOnCloudContent" + filename);
        // A missing or unreadable date counts as 0, older than any build after 1970.
        var kept = long.TryParse(PlayerPrefs.GetString(dateKey), CultureInfo.InvariantCulture, out var stamp) ? stamp : 0;
        var built = StampOf(DateTime.Parse(Version.GetDate(), CultureInfo.InvariantCulture, DateTimeStyles.AssumeLocal));
        // With a build at 1000 and a copy at 2000, a document of 1500 is refused and the copy is
        // used; one of 2500 replaces it. A failed download has null text and does not match.
        if (await DownloadAsync(AddressOf(resourcesUrl, filename)) is ({ Length: > 0 } text, var changed) && changed > Math.Max(kept, built))
        {
            PlayerPrefs.SetString(dateKey, changed.ToString(CultureInfo.InvariantCulture));
            PlayerPrefs.SetString(contentKey, text);
            PlayerPrefsExt.SetDirty();
            return text;
        }
        // After an update of the program, a copy older than the new build is passed over, and null
        // tells the caller to use the built-in document.
        return kept > built && PlayerPrefs.GetString(contentKey) is { Length: > 0 } copy ? copy : null;
    }

    /// <summary>Puts a local file into the folder. Only the program's own server is told who sends it. A failure is logged.</summary>
    public static async Task SaveResourceOnCloud(string resourcesUrl, string filename, string filepath)
    {
        try
        {
            using var request = new HttpRequestMessage(HttpMethod.Put, AddressOf(resourcesUrl, filename));
            request.Content = new StreamContent(File.OpenRead(filepath));
            // The token goes along only when the address has the server's scheme, host and port,
            // and that server uses https or runs on this computer.
            if (IsOwn(request) && Connection.current.session?.accessToken is { Length: > 0 } token)
                request.Headers.Authorization = new AuthenticationHeaderValue("Bearer", token);
            using var limit = new CancellationTokenSource(TimeLimit, Clock.provider);
            using var answer = await SendAsync(request, limit.Token);
            // Turns a refusal by the server into an HttpRequestException, so that it is logged
            // below like a broken connection.
            answer.EnsureSuccessStatusCode();
        }
        catch (Exception error) when (IsTransferFailure(error) || error is UnauthorizedAccessException)
        {
            AppLog.Error("SaveResourceOnCloud error " + error.Message);
        }
    }

    public static void LogCloudResources(string log) => AppLog.Info(log);

    /// <summary>
    /// Escaping keeps the name a single path segment: "a b" becomes "a%20b", and a slash becomes
    /// "%2F".
    /// </summary>
    private static Uri AddressOf(string resourcesUrl, string filename) => new($"{resourcesUrl}/Resources/{Uri.EscapeDataString(filename)}.json");

    private static long StampOf(DateTime time) => UtilsDateFormat.GetTimestampFromUnixEpoch(time.ToUniversalTime());

    private static bool IsOwn(HttpRequestMessage request) =>
        Connection.IsSafe(WebServiceBase.URL_BASE) && Connection.IsOwn(WebServiceBase.URL_BASE, request.RequestUri!);

    /// <summary>
    /// A cancellation here comes from the time limit, as no caller passes in a token of its own.
    /// </summary>
    private static bool IsTransferFailure(Exception error) => error is HttpRequestException or OperationCanceledException or IOException;

    /// <summary>
    /// Returning at the headers lets DownloadAsync check status and date, and set its size limit,
    /// before the body is read.
    /// </summary>
    private static Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellation) =>
        (IsOwn(request) ? Connection.client : Connection.outsideClient).SendAsync(request, HttpCompletionOption.ResponseHeadersRead, cancellation);

    private static async Task<(string? Text, long Changed)> DownloadAsync(Uri address)
    {
        try
        {
            using var request = new HttpRequestMessage(HttpMethod.Get, address);
            using var limit = new CancellationTokenSource(TimeLimit, Clock.provider);
            using var answer = await SendAsync(request, limit.Token);
            // Without a Last-Modified date the document cannot be compared with the copy or the
            // build, so it counts as not fetched.
            if (!answer.IsSuccessStatusCode || answer.Content.Headers.LastModified is not { } changed)
                return default;
            // The body is taken into memory here, under both limits; the reader below then reads
            // from that buffer.
            await answer.Content.LoadIntoBufferAsync(LargestDocument, limit.Token);
            using var reader = new StreamReader(await answer.Content.ReadAsStreamAsync());
            return (await reader.ReadToEndAsync(), StampOf(changed.UtcDateTime));
        }
        catch (Exception error) when (IsTransferFailure(error) || error is InvalidDataException)
        {
            AppLog.Warning("Get text data from cloud failed! " + error.Message);
            return default;
        }
    }

    /// <summary>
    /// Catches the format error for each document, so that the loop in LoadLocalizationFromCloud
    /// goes on to the next.
    /// </summary>
    private static void LoadTexts(string document)
    {
        try
        {
            L.LoadLocalisation(document);
        }
        catch (FormatException error)
        {
            AppLog.Warning("A text document from the cloud cannot be read.", error);
        }
    }
}
