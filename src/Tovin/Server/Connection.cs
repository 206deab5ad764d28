using System.Net;

namespace Tovin.Server;

/// <summary>The signed-in user's session, as far as the calls need it.</summary>
public interface ISession
{
    string? accessToken { get; }

    /// <summary>Another number means another session: what was asked for in the earlier one is no longer wanted.</summary>
    int sessionNumber { get; }

    /// <summary>The last renewal got no answer, so that the refusal before it says nothing.</summary>
    bool isRenewalUnanswered { get; }

    /// <summary>Renews the access token after the server has refused it.</summary>
    Task<bool> EnsureFreshAccessTokenAsync();
}

/// <summary>The one way to the server: its address, the session, and the rules for proxies and other hosts.</summary>
public sealed class Connection(ISession? session)
{
    /// <summary>A router may forget a connection that is not used, without a word to either end.</summary>
    private static readonly TimeSpan IdleOnNetwork = TimeSpan.FromMinutes(1);

    /// <summary>No router lies on this way, and a client wakes the processor four times in this span to look at its connections.</summary>
    private static readonly TimeSpan IdleOnThisComputer = TimeSpan.FromHours(1);

    /// <summary>Far less than a call waits for its answer, so that one which never left is known to have failed.</summary>
    private static readonly TimeSpan ConnectPatience = TimeSpan.FromSeconds(10);

    private readonly CancellationTokenSource _patience = new();

    public static Connection current { get; set; } = new(null);

    /// <summary>For the server. It sends no redirections, and the log-in page of a public network must not pass for an answer.</summary>
    public static HttpClient client => Settings.serverAddress == "" ? localClient : remoteClient;

    /// <summary>For other hosts, which never get a token.</summary>
    public static HttpClient outsideClient => field ??= CreateClient(followsRedirections: true, IdleOnNetwork);

    /// <summary>The last call without an answer ended at the server's certificate, which this computer does not know.</summary>
    public static bool hasUntrustedServer { get; internal set; }

    public ISession? session { get; } = session;

    /// <summary>Calls that still wait for their answer. UI thread only.</summary>
    public int runningCalls { get; internal set; }

    /// <summary>True unless the last call got no answer. The system's network tells nothing: the server may run on this computer.</summary>
    public bool isReachable { get; internal set; } = true;

    /// <summary>Something that the user has saved got no answer, and is asked for again until its outcome is known. UI thread only.</summary>
    public bool isChecking => checks > 0;

    public Signal onCheckingChanged { get; } = new();

    /// <summary>The last save at each address: a newer one must not be overtaken by an older one that is still being asked for.</summary>
    internal Dictionary<string, Task> lastSaves { get; } = [];

    internal int checks
    {
        get;
        set
        {
            var wasChecking = isChecking;
            field = value;
            if (wasChecking != isChecking)
                onCheckingChanged.Raise();
        }
    }

    private static HttpClient localClient => field ??= CreateClient(followsRedirections: false, IdleOnThisComputer);

    private static HttpClient remoteClient => field ??= CreateClient(followsRedirections: false, IdleOnNetwork);

    /// <summary>The server's address without a slash at its end. The program's own server is started when it does not run.</summary>
    public static async Task<string> GetAddressAsync(CancellationToken cancellation = default) =>
        Settings.serverAddress is { Length: > 0 } address ? address : await LocalServer.GetAddressAsync().WaitAsync(cancellation);

    /// <summary>Passwords and messages never cross a network in the clear: plain http is for a server on this computer.</summary>
    public static bool IsSafe(string server) => !Uri.TryCreate(server, UriKind.Absolute, out var address) || address.Scheme == Uri.UriSchemeHttps || address.IsLoopback;

    /// <summary>Whether this can be the address of a server at all. Without "https://" in front it is none.</summary>
    public static bool IsAddress(string server) => Uri.TryCreate(server, UriKind.Absolute, out var address) && address.Scheme is "https" or "http" && address.Host != "";

    /// <summary>An address that the server gave, made whole. None when it is no web address, or a relative one that leads to another host.</summary>
    public static Uri? Resolve(string server, string? address)
    {
        if (WebLink.TryRead(address, false, out var whole))
            return whole;
        return address is ['/', not ('/' or '\\'), ..] && Uri.TryCreate(server + address, UriKind.Absolute, out var own) && IsOwn(server, own) ? own : null;
    }

    public static bool IsOwn(string server, Uri address) => Uri.TryCreate(server, UriKind.Absolute, out var own)
        && Uri.Compare(own, address, UriComponents.SchemeAndServer, UriFormat.UriEscaped, StringComparison.OrdinalIgnoreCase) == 0;

    /// <summary>Whether no connection came into being, so that nothing can have arrived.</summary>
    internal static bool HasNotOpened(Exception exception) => exception
        is OperationCanceledException { InnerException: TimeoutException }
        or HttpRequestException
        {
            HttpRequestError: HttpRequestError.NameResolutionError or HttpRequestError.ConnectionError
                or HttpRequestError.SecureConnectionError or HttpRequestError.ProxyTunnelError,
        };

    /// <summary>The program ends: what has no answer yet is asked for once more, and then no longer.</summary>
    public void StopChecking() => _patience.Cancel();

    /// <summary>Lets time pass before the next try; false when that is the last. A resting call is not one that runs.</summary>
    internal async Task<bool> RestAsync(TimeSpan time, CancellationToken cancellation)
    {
        using var either = CancellationTokenSource.CreateLinkedTokenSource(_patience.Token, cancellation);
        await RestUntilAsync(Task.Delay(time, Clock.provider, either.Token), default)
            .ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        return !either.IsCancellationRequested;
    }

    /// <summary>Waits for another call.</summary>
    internal async Task RestUntilAsync(Task other, CancellationToken cancellation)
    {
        runningCalls--;
        try
        {
            await other.WaitAsync(cancellation);
        }
        finally
        {
            runningCalls++;
        }
    }

    private static HttpClient CreateClient(bool followsRedirections, TimeSpan idleTime) => new(new SocketsHttpHandler
    {
        AllowAutoRedirect = followsRedirections,
        AutomaticDecompression = DecompressionMethods.All,
        ConnectTimeout = ConnectPatience,
        PooledConnectionIdleTimeout = idleTime,
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
        Proxy = new OutsideProxy(),
        UseCookies = false,
    })
    {
        Timeout = Timeout.InfiniteTimeSpan,
    };

    /// <summary>The system's proxy, but never between the program and a server on this computer.</summary>
    private sealed class OutsideProxy : IWebProxy
    {
        public ICredentials? Credentials { get; set; }

        public Uri? GetProxy(Uri destination) => HttpClient.DefaultProxy.GetProxy(destination);

        public bool IsBypassed(Uri host) => host.IsLoopback || HttpClient.DefaultProxy.IsBypassed(host);
    }
}
