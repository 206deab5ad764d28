using Tovin.Backend;

namespace Tovin.Server;

/// <summary>The server inside the program, for everybody who has set no other address. Callers wait for it.</summary>
public static class LocalServer
{
    private static Task<string>? _starting;
    private static BackendHost? _host;

    /// <summary>Empty while it is not running.</summary>
    public static string address => _starting is { IsCompletedSuccessfully: true } started ? started.Result : "";

    /// <summary>Where it puts the mails that it cannot send; none when another server is used.</summary>
    public static string? outbox => Settings.serverAddress == "" ? Path.Combine(settings.DataFolder, "outbox") : null;

    public static string folder => settings.DataFolder;

    /// <summary>What kept it from starting the last time, if that lay with its folder.</summary>
    public static StorageFault? fault { get; private set; }

    /// <summary>Hears, on any thread, of what goes wrong with the folder while it runs.</summary>
    public static Action<StorageFault>? onFault { get; set; }

    /// <summary>Tests put themselves between the program and its server here.</summary>
    internal static Func<BackendSettings, BackendSettings>? adjust { get; set; }

    private static BackendSettings settings => new BackendSettings
    {
        DataFolder = AppPaths.data,
        GoogleClientId = Settings.googleClientId,
        GoogleDiscoveryAddress = Settings.googleDiscoveryAddress,
        Time = Clock.provider,
        Log = new ServerLog(met => onFault?.Invoke(met)),
    }.WithEnvironment();

    /// <summary>The address once it runs; empty when it could not be started, and then the next call tries again.</summary>
    public static Task<string> GetAddressAsync() =>
        _starting is { } starting && (!starting.IsCompletedSuccessfully || isThere) ? starting : _starting = StartAsync(BackendHost.StartAsync);

    /// <summary>Starts it with a new database; the damaged one is kept in its folder.</summary>
    public static void StartAnew()
    {
        if (fault == StorageFault.Damaged)
            _starting = StartAsync(BackendHost.StartAnewAsync);
    }

    /// <summary>The server of another window may have ended with it.</summary>
    private static bool isThere => address != "" && (_host != null || BackendHost.IsServing(settings.DataFolder, address));

    /// <summary>A call got no answer: whether that was the server of another window, which may have ended. Then it is looked for again.</summary>
    public static bool MustBeFoundAgain()
    {
        if (Settings.serverAddress != "" || _host != null || address == "")
            return false;
        _starting = null;
        return true;
    }

    /// <summary>Ends it with the program, after the window has closed.</summary>
    public static void Stop()
    {
        _starting?.Wait();
        Task.Run(async () => await (_host?.StopAsync() ?? Task.CompletedTask)).Wait();
        _host = null;
        _starting = null;
        fault = null;
    }

    private static async Task<string> StartAsync(Func<BackendSettings, CancellationToken, Task<BackendHost>> start)
    {
        try
        {
            _host = await start(adjust?.Invoke(settings) ?? settings, default).ConfigureAwait(false);
            fault = null;
            return _host.address;
        }
        catch (BackendInUseException other) when (other.address != "")
        {
            fault = null;
            return other.address; // a second window shares the first one's server
        }
        catch (Exception exception)
        {
            AppLog.Error("[Server] The program's own server did not start", exception);
            fault = (exception as StorageException)?.fault;
            return "";
        }
    }
}
