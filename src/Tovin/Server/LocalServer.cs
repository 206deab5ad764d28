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

    private static BackendSettings settings => new BackendSettings
    {
        DataFolder = AppPaths.data,
        GoogleClientId = Settings.googleClientId,
        GoogleDiscoveryAddress = Settings.googleDiscoveryAddress,
        Time = Clock.provider,
    }.WithEnvironment();

    /// <summary>The address once it runs; empty when it could not be started, and then the next call tries again.</summary>
    public static Task<string> GetAddressAsync() =>
        _starting is { } starting && (!starting.IsCompletedSuccessfully || isThere) ? starting : _starting = StartAsync();

    /// <summary>The server of another window may have ended with it.</summary>
    private static bool isThere => address != "" && (_host != null || BackendHost.IsServing(settings.DataFolder, address));

    /// <summary>A call got no answer: the next one looks for the server again, unless it is the program's own.</summary>
    public static void OnNoAnswer()
    {
        if (_host == null && address != "")
            _starting = null;
    }

    /// <summary>Ends it with the program, after the window has closed.</summary>
    public static void Stop()
    {
        _starting?.Wait();
        Task.Run(async () => await (_host?.StopAsync() ?? Task.CompletedTask)).Wait();
        _host = null;
        _starting = null;
    }

    private static async Task<string> StartAsync()
    {
        try
        {
            _host = await BackendHost.StartAsync(settings).ConfigureAwait(false);
            return _host.address;
        }
        catch (BackendInUseException other) when (other.address != "")
        {
            return other.address; // a second window shares the first one's server
        }
        catch (Exception exception)
        {
            AppLog.Error("[Server] The program's own server did not start", exception);
            return "";
        }
    }
}
