using Tovin.Foundation;

namespace Tovin;

/// <summary>What whoever installs the program may set: environment variables, else the file "settings.json" in the data folder.</summary>
public static class Settings
{
    private static readonly Lazy<Dictionary<string, object?>> _file = new(ReadFile);

    /// <summary>Another server; empty starts the program's own.</summary>
    public static string serverAddress => Get("TOVIN_SERVER", "server").TrimEnd('/');

    /// <summary>The host of university timetables, when the server names none.</summary>
    public static string timetableHost => Get("TOVIN_TIMETABLE_HOST", "timetable_host") is { Length: > 0 } host ? host : "timetable.invalid";

    /// <summary>The client id of the sign-in with Google; empty leaves that sign-in out.</summary>
    public static string googleClientId => Get("TOVIN_GOOGLE_CLIENT_ID", "google_client_id");

    private static string Get(string variable, string key) =>
        Environment.GetEnvironmentVariable(variable) is { Length: > 0 } value ? value : DicTools.GetValueString(_file.Value, key) ?? "";

    private static Dictionary<string, object?> ReadFile()
    {
        var path = Path.Combine(AppPaths.data, "settings.json");
        if (!File.Exists(path))
            return [];
        if (JSON.Deserialize(File.ReadAllText(path)) is Dictionary<string, object?> settings)
            return settings;
        AppLog.Warning("settings.json is no JSON object and is ignored");
        return [];
    }
}
