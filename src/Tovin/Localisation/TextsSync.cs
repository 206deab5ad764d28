using System.Globalization;

namespace Tovin.Localisation;

/// <summary>Texts that the server corrects after the build: fetched after each sign-in, kept for the next starts of this build.</summary>
public static class TextsSync
{
    private const string UpdatedAtKey = "texts_updated_at";
    private const string VersionKey = "texts_version";
    private const string BuildKey = "texts_build";

    private static bool _isCacheApplied;

    private static string CachePath => AppPaths.GetFile(AppPaths.data, "TextsCache/bundle.json");

    /// <summary>Called at start, after the packaged texts and before the language is set.</summary>
    public static void ApplyCachedBundle()
    {
        _isCacheApplied = false;
        try
        {
            if (!File.Exists(CachePath))
                return;
            if (IsCacheFromAnotherBuild())
                ClearCache();
            else if (JSON.Deserialize(File.ReadAllText(CachePath)) is Dictionary<string, object?> texts)
                Apply(texts);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or FormatException)
        {
            AppLog.Warning("[TextsSync] ApplyCachedBundle failed: " + exception.Message);
        }
    }

    /// <summary>Asks the server for newer texts and shows them at once. Without an answer the texts stay as they are.</summary>
    /// <param name="fetch">Takes the mark of the texts that are here and gives the body of the answer, or none.</param>
    public static async Task SyncAsync(Func<string, Task<string?>> fetch)
    {
        var body = await fetch(GetSince());
        if (string.IsNullOrEmpty(body))
            return;
        if (ReadAnswer(body) is not { } answer)
        {
            AppLog.Warning("[TextsSync] 200 response is not a JSON object — ignored.");
            return;
        }
        if (DicTools.GetValue(answer, "texts") is not Dictionary<string, object?> { Count: > 0 } texts)
        {
            AppLog.Warning("[TextsSync] 200 response has empty/invalid 'texts' — ignored.");
            return;
        }
        var version = ParseTools.ParseIntSafe(DicTools.GetValueString(answer, "version"));
        var updatedAt = DicTools.GetValueString(answer, "updated_at");
        if (!SaveBundleToDisk(JSON.Serialize(texts)))
            return;
        Apply(texts);
        L.SetLanguage(L.CurrentLanguageIdx);
        Remember(updatedAt, version);
        AppLog.Info(string.Create(CultureInfo.InvariantCulture, $"[TextsSync] New texts bundle v{version} ({updatedAt}) cached & applied to current session."));
    }

    private static bool IsCacheFromAnotherBuild() => PlayerPrefs.GetString(BuildKey) != Version.GetVersion();

    private static void ClearCache()
    {
        try
        {
            File.Delete(CachePath);
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[TextsSync] ClearCache failed: " + exception.Message);
        }
        PlayerPrefs.DeleteKey(UpdatedAtKey);
        PlayerPrefs.DeleteKey(VersionKey);
        PlayerPrefs.DeleteKey(BuildKey);
        PlayerPrefs.Save();
        AppLog.Info("[TextsSync] Cached bundle belongs to another build — dropped.");
    }

    /// <summary>The server's mark counts only while its texts are here; else a lost or damaged file would never be sent again.</summary>
    private static string GetSince() =>
        _isCacheApplied && PlayerPrefs.GetString(UpdatedAtKey) is { Length: > 0 } mark ? mark : BuildDateSince();

    private static string BuildDateSince() => Version.GetDate().Split(' ')[0].Replace('/', '-');

    private static Dictionary<string, object?>? ReadAnswer(string body)
    {
        try
        {
            return JSON.Deserialize(body) as Dictionary<string, object?>;
        }
        catch (FormatException)
        {
            return null;
        }
    }

    private static bool SaveBundleToDisk(string json)
    {
        try
        {
            SafeFile.Write(CachePath, json);
            return true;
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[TextsSync] SaveBundleToDisk failed: " + exception.Message);
            return false;
        }
    }

    private static void Apply(Dictionary<string, object?> texts)
    {
        L.ParseNode(texts, null);
        _isCacheApplied = true;
    }

    private static void Remember(string? updatedAt, int version)
    {
        if (!string.IsNullOrEmpty(updatedAt))
            PlayerPrefs.SetString(UpdatedAtKey, updatedAt);
        PlayerPrefs.SetInt(VersionKey, version);
        PlayerPrefs.SetString(BuildKey, Version.GetVersion());
        PlayerPrefs.Save();
    }
}
