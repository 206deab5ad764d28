using System.Globalization;
using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>A running back-end. It lives inside the program that started it and leaves the process's signals to that program.</summary>
public sealed class BackendHost : IAsyncDisposable
{
    private readonly WebApplication _app;
    private readonly DataFolder _folder;

    private BackendHost(WebApplication app, DataFolder folder, string address)
    {
        _app = app;
        _folder = folder;
        this.address = address;
    }

    public string address { get; }

    /// <summary>The folder with the former database, when it was damaged and a new one was asked for.</summary>
    public string? setAside { get; private init; }

    internal IServiceProvider Services => _app.Services;

    /// <exception cref="BackendInUseException">Another back-end already serves this data folder.</exception>
    /// <exception cref="StorageException">The data folder cannot be used as it is.</exception>
    public static Task<BackendHost> StartAsync(BackendSettings settings, CancellationToken cancellationToken = default) =>
        StartAsync(settings, anew: false, cancellationToken);

    /// <summary>The same, but a damaged database is set aside in the data folder and a new one begun. A sound one stays.</summary>
    public static Task<BackendHost> StartAnewAsync(BackendSettings settings, CancellationToken cancellationToken = default) =>
        StartAsync(settings, anew: true, cancellationToken);

    /// <summary>Whether the back-end of another program still serves a data folder there. Its port may have gone to a stranger.</summary>
    public static bool IsServing(string dataFolder, string address) => DataFolder.IsAnnounced(dataFolder, address);

    public async Task StopAsync(CancellationToken cancellationToken = default)
    {
        await _app.StopAsync(cancellationToken);
        await DisposeAsync();
    }

    public async ValueTask DisposeAsync()
    {
        await _app.DisposeAsync();
        Database.Close(_folder);
        _folder.Dispose();
    }

    private static async Task<BackendHost> StartAsync(BackendSettings settings, bool anew, CancellationToken cancellationToken)
    {
        for (var pause = 50; ; pause *= 2)
        {
            try
            {
                return await Task.Run(() => StartOffThreadAsync(settings, anew, cancellationToken), cancellationToken).ConfigureAwait(false);
            }
            catch (Exception e) when (StorageException.FaultOf(e) is { } fault)
            {
                if (fault != StorageFault.ReadOnly || pause > 200)
                    throw e as StorageException ?? new StorageException(fault, settings.DataFolder, e);
            }
            // On Windows a virus scanner or a back-up may hold one of the files for a moment, which looks like a protected folder.
            await Task.Delay(TimeSpan.FromMilliseconds(pause), TimeProvider.System, cancellationToken).ConfigureAwait(false);
        }
    }

    private static async Task<BackendHost> StartOffThreadAsync(BackendSettings settings, bool anew, CancellationToken cancellationToken)
    {
        CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture; // no answer, address or file may follow the region of this computer
        var folder = await DataFolder.ClaimAsync(settings.DataFolder, cancellationToken);
        WebApplication? app = null;
        Socket? socket = null;
        try
        {
            var setAside = await CheckDatabaseAsync(folder, anew, settings.Time, cancellationToken);
            socket = Listen(new Uri(settings.Address), settings.KeepsPort);
            settings = settings.ListeningOn(socket);
            app = Build(settings, folder, socket);
            await Schema.UpdateAsync(folder, settings.Time.GetUtcNow().UtcDateTime, cancellationToken);
            if (!DatabaseFile.IsInUse(folder))
                await BeginDatabaseAsync(app.Services, folder, settings, cancellationToken);
            await app.StartAsync(cancellationToken);
            folder.Announce(settings.Address);
            return new BackendHost(app, folder, settings.Address) { setAside = setAside };
        }
        catch
        {
            if (app is not null)
                await app.DisposeAsync();
            socket?.Dispose();
            Database.Close(folder);
            folder.Dispose();
            throw;
        }
    }

    /// <returns>Where a damaged one has gone.</returns>
    private static async Task<string?> CheckDatabaseAsync(DataFolder folder, bool anew, TimeProvider time, CancellationToken cancellationToken)
    {
        try
        {
            await DatabaseFile.CheckAsync(folder, cancellationToken);
            return null;
        }
        catch (Exception e) when (anew && StorageException.FaultOf(e) == StorageFault.Damaged)
        {
            Database.Close(folder);
            return DatabaseFile.SetAside(folder, time.GetLocalNow());
        }
    }

    private static async Task BeginDatabaseAsync(IServiceProvider services, DataFolder folder, BackendSettings settings, CancellationToken cancellationToken)
    {
        await DatabaseFile.NumberAccountsAsync(folder, cancellationToken);
        if (settings.SampleData)
            await SampleData.FillAsync(services, cancellationToken);
        DatabaseFile.MarkInUse(folder);
    }

    /// <summary>Takes the port at once, so that nobody else can between the choice and the start.</summary>
    private static Socket Listen(Uri address, bool keepsPort)
    {
        var ip = address.Host == "localhost" ? IPAddress.Loopback : IPAddress.Parse(address.Host);
        for (var port = address.Port; ; port++)
        {
            Socket? socket = null;
            try
            {
                socket = SocketTransportOptions.CreateDefaultBoundListenSocket(new IPEndPoint(ip, port));
                socket.Listen(); // two can be bound to a port, only one can listen
                return socket;
            }
            catch (SocketException e) when (e.SocketErrorCode == SocketError.AddressAlreadyInUse)
            {
                socket?.Dispose();
                if (keepsPort || port == IPEndPoint.MaxPort)
                    throw new IOException($"Another program uses port {port}.", e);
            }
        }
    }

    private static WebApplication Build(BackendSettings settings, DataFolder folder, Socket socket)
    {
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions { ContentRootPath = folder.Root });
        builder.Logging.SetMinimumLevel(LogLevel.Warning);
        if (settings.Log is { } log)
            builder.Logging.AddProvider(log);
        else
            builder.Logging.AddConsole(console => console.LogToStandardErrorThreshold = LogLevel.Trace);
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
        {
            kestrel.AddServerHeader = false;
            kestrel.Limits.MaxRequestBodySize = Limits.JsonBytes;
            kestrel.Listen(socket, settings);
        });
        if (settings.HasCertificate)
            builder.WebHost.UseKestrelHttpsConfiguration();

        var services = builder.Services;
        services.Configure<SocketTransportOptions>(sockets => sockets.CreateBoundListenSocket = _ => socket);
        services.AddSingleton<IMemoryPoolFactory<byte>, SharedBuffers>();
        services.AddSingleton<IHostLifetime, ProgramLifetime>();
        services.Configure<HostOptions>(host => host.ShutdownTimeout = TimeSpan.FromSeconds(3)); // nobody waits long for a window to close
        services.AddRoutingCore();
        services.ConfigureHttpJsonOptions(json => Json.Configure(json.SerializerOptions));
        services.AddDbContextPool<Database>(database => Database.Configure(database, folder));
        services.AddSingleton(settings);
        services.AddSingleton(settings.Time);
        services.AddSingleton(folder);
        services.AddSingleton<RateLimits>();
        services.AddScoped<AfterCommit>();
        services.AddSingleton<OutboxFolder>();
        services.AddSingleton<OutsideAddresses>();
        services.AddHostedService<Housekeeping>();
        foreach (var feature in Feature.All)
            feature.AddServices(services);

        var app = builder.Build();
        if (settings.Proxy is { } proxy)
            app.UseProxy(proxy);
        app.Use(Failures.AnswerAsync);
        if (settings.Gate is { } gate)
            app.Use(gate);
        app.Use(RequestChecks.CheckHostAsync);
        app.UseWebSockets();
        app.UseRouting();
        app.Use(folder.Reserve.GuardAsync);
        app.Use(RequestChecks.CheckBodyAsync);
        app.Use(Callers.IdentifyAsync);
        app.Use(app.Services.GetRequiredService<Repeats>().AnswerAsync);
        var routes = app.MapGroup("").DisableAntiforgery();
        foreach (var feature in Feature.All)
            feature.Map(routes);
        return app;
    }

    /// <summary>The program says when to stop; Ctrl+C and the end signal are its own.</summary>
    private sealed class ProgramLifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}
