namespace Tovin.Accounts;

/// <summary>The secrets of the session. Nothing else is kept here, and no password anywhere.</summary>
public static class SecureStorage
{
    public const string KEY_AUTH_TOKEN = "tov_auth_token";
    public const string KEY_AUTH_REFRESH_TOKEN = "tov_auth_refresh_token";
    public const string KEY_OWNER_AUTH_TOKEN = "tov_owner_auth_token";
    public const string KEY_OWNER_AUTH_REFRESH_TOKEN = "tov_owner_auth_refresh_token";

    /// <summary>Never written, only deleted.</summary>
    public const string KEY_LAST_LOGIN_PASS = "tov_last_login_pass";

    /// <summary>Until it is opened the secrets live in memory only, as in tests.</summary>
    public static ISecureStore store { get; set; } = new MemorySecureStore();

    /// <summary>
    /// Chooses where the secrets lie. A data folder of its own has its own keys, and a second window on the same folder
    /// keeps them in memory: neither may use the session of the first, or end it.
    /// </summary>
    public static void Open()
    {
        if (ProgramCopy.number > 1)
        {
            store = new MemorySecureStore();
            return;
        }
        var file = new FileSecureStore();
        if (Environment.GetEnvironmentVariable("TOVIN_DATA") is { Length: > 0 })
        {
            store = file;
            return;
        }
        var device = new DeviceSecureStore(new SystemSecureStore(), file);
        store = device;
        // On a worker, so that the start does not wait for the system's key store.
        Task.Run(() => Array.ForEach([KEY_OWNER_AUTH_REFRESH_TOKEN, KEY_AUTH_TOKEN, KEY_AUTH_REFRESH_TOKEN], key => device.Get(ForServer(key))));
    }

    /// <summary>The value, null when it is absent or empty.</summary>
    public static string? Get(string key) => store.Get(ForServer(key)) is { Length: > 0 } value ? value : null;

    public static void Set(string key, string? value) => store.Set(ForServer(key), value ?? "");

    public static void Delete(string key) => store.Delete(ForServer(key));

    /// <summary>What opens a session at one server is never shown to another.</summary>
    internal static string ForServer(string key) => Settings.serverAddress is { Length: > 0 } server ? $"{key}@{server}" : key;
}
