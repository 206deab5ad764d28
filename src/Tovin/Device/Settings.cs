using System.Globalization;

namespace Tovin.Device;

/// <summary>What whoever installs the program may set: environment variables, else the file "settings.json" in the data folder.</summary>
public static class Settings
{
    private static Lazy<Dictionary<string, object?>> _file = new(ReadFile);

    /// <summary>Another server; empty starts the program's own.</summary>
    public static string serverAddress => Get("TOVIN_SERVER", "server").TrimEnd('/');

    /// <summary>Ends the names of what is kept for another server, whose numbers mean other people and things. Empty for the program's own.</summary>
    /// <remarks>Recordings and ready messages lie under these names: spelled in another way, they would be lost to their owner.</remarks>
    public static string serverSuffix => serverAddress == "" ? "" : "-" + SlugHelper.ToSlug(serverAddress);

    /// <summary>The host of university timetables, when the server names none.</summary>
    public static string timetableHost => Get("TOVIN_TIMETABLE_HOST", "timetable_host") is { Length: > 0 } host ? host : "timetable.invalid";

    /// <summary>The client id of the sign-in with Google; without one there is no such sign-in.</summary>
    public static string googleClientId => Get("TOVIN_GOOGLE_CLIENT_ID", "google_client_id");

    /// <summary>Google gives one to desktop programs and asks for it back, although it keeps nothing secret.</summary>
    public static string googleClientSecret => Get("TOVIN_GOOGLE_CLIENT_SECRET", "google_client_secret");

    /// <summary>Where Google tells its addresses.</summary>
    public static string googleDiscoveryAddress =>
        Get("TOVIN_GOOGLE_DISCOVERY_ADDRESS", "google_discovery_address") is { Length: > 0 } address ? address : "https://accounts.google.com/.well-known/openid-configuration";

    /// <summary>A speech service that stands in for the system's voice and is sent what is to be said; empty for none.</summary>
    public static string cloudSpeechAddress => Get("TOVIN_CLOUD_SPEECH_ADDRESS", "cloud_speech_address");

    public static string cloudSpeechToken => Get("TOVIN_CLOUD_SPEECH_TOKEN", "cloud_speech_token");

    /// <summary>"1" uses that service also where the system has a voice.</summary>
    public static bool isCloudSpeechForced => Get("TOVIN_CLOUD_SPEECH_FORCED", "cloud_speech_forced") == "1";

    /// <summary>How much larger than usual texts are, from 0.5 to 3; none: as set for the whole computer.</summary>
    public static double? textScale =>
        double.TryParse(Get("TOVIN_TEXT_SCALE", "text_scale"), CultureInfo.InvariantCulture, out var scale) ? scale : null;

    /// <summary>"1" leaves movements out, "0" keeps them; none: as set for the whole computer.</summary>
    public static bool? reducedMotion => Get("TOVIN_REDUCED_MOTION", "reduced_motion") is { Length: > 0 } value ? value == "1" : null;

    /// <summary>Reads the file of the current data folder.</summary>
    public static void Open() => _file = new(ReadFile);

    private static string Get(string variable, string key) =>
        Environment.GetEnvironmentVariable(variable) is { Length: > 0 } value ? value : DicTools.GetValueString(_file.Value, key) ?? "";

    private static Dictionary<string, object?> ReadFile()
    {
        var path = Path.Combine(AppPaths.data, "settings.json");
        if (!File.Exists(path))
            return [];
        try
        {
            return JSON.Deserialize(File.ReadAllText(path)) as Dictionary<string, object?> ?? throw new FormatException("No JSON object");
        }
        catch (Exception error) when (error is FormatException or IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("settings.json cannot be read and is ignored", error);
            return [];
        }
    }
}
