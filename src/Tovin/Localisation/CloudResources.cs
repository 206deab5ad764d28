/*
 * Fetches a JSON document over HTTP and decides by time stamps whether it, the copy kept in
 * PlayerPrefs or neither is to be used. The server's Last-Modified date, the date kept with the
 * copy and the build date are all turned into the same kind of stamp, so that they can be
 * compared. A failed download counts as no document, which leads on to the kept copy.
 */
using System.Globalization;

namespace Tovin.Localisation;

/// <summary>JSON documents in a plain web folder. One counts only when it is newer than this build; the last one fetched stays usable offline.</summary>
public static class CloudResources
{
    /// <summary>
    /// In bytes. A longer answer makes GetAsync throw an HttpRequestException, which DownloadAsync
    /// turns into no document.
    /// </summary>
    private const int LargestDocument = 20_000_000;

    private static readonly HttpClient Client = new() { MaxResponseContentBufferSize = LargestDocument };

    /// <summary>The document's text; none when the build's own is as new.</summary>
    public static async Task<string?> LoadResourceFromCloud(string resourcesUrl, string filename)
    {
        var (dateKey, contentKey) = ("fileOnCloudDate" + filename, "fileOnCloudContent" + filename);
        // Without a readable stamp this is 0, so that only the build date has to be beaten.
        var kept = long.TryParse(PlayerPrefs.GetString(dateKey), CultureInfo.InvariantCulture, out var stamp) ? stamp : 0;
        var built = StampOf(DateTime.Parse(Version.GetDate(), CultureInfo.InvariantCulture, DateTimeStyles.AssumeLocal));
        // With 300 kept and 200 built, a document of 300 is not stored again and the kept copy is
        // returned below. One of 301 replaces it.
        if (await DownloadAsync(AddressOf(resourcesUrl, filename)) is ({ Length: > 0 } text, var changed) && changed > Math.Max(kept, built))
        {
            PlayerPrefs.SetString(dateKey, changed.ToString(CultureInfo.InvariantCulture));
            PlayerPrefs.SetString(contentKey, text);
            PlayerPrefsExt.SetDirty();
            return text;
        }
        // After an update of the program the build may be the newer one: with 300 kept and 400
        // built the old copy is passed over, and null tells the caller to stay with its own texts.
        return kept > built && PlayerPrefs.GetString(contentKey) is { Length: > 0 } copy ? copy : null;
    }

    /// <summary>Puts a local file into the folder. A failure is logged.</summary>
    public static async Task SaveResourceOnCloud(string resourcesUrl, string filename, string filepath)
    {
        try
        {
            using var content = new StreamContent(File.OpenRead(filepath));
            using var answer = await Client.PutAsync(AddressOf(resourcesUrl, filename), content);
            answer.EnsureSuccessStatusCode();
        }
        catch (Exception error) when (error is HttpRequestException or TaskCanceledException or IOException or UnauthorizedAccessException)
        {
            AppLog.Error("SaveResourceOnCloud error " + error.Message);
        }
    }

    public static void LogCloudResources(string log) => AppLog.Info(log);

    private static string AddressOf(string resourcesUrl, string filename) => $"{resourcesUrl}/Resources/{Uri.EscapeDataString(filename)}.json";

    private static long StampOf(DateTime time) => UtilsDateFormat.GetTimestampFromUnixEpoch(time.ToUniversalTime());

    private static async Task<(string? Text, long Changed)> DownloadAsync(string address)
    {
        try
        {
            using var answer = await Client.GetAsync(address);
            // Without a Last-Modified date there is nothing to compare, so such an answer is
            // dropped like a failed one.
            if (!answer.IsSuccessStatusCode || answer.Content.Headers.LastModified is not { } changed)
                return default;
            using var reader = new StreamReader(await answer.Content.ReadAsStreamAsync());
            return (await reader.ReadToEndAsync(), StampOf(changed.UtcDateTime));
        }
        catch (Exception error) when (error is HttpRequestException or TaskCanceledException)
        {
            AppLog.Warning("Get text data from cloud failed! " + error.Message);
            return default;
        }
    }
}
