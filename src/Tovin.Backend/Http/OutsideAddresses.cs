using System.Net;
using System.Net.Sockets;

namespace Tovin.Backend;

/// <summary>
/// Fetches addresses that users typed without letting them reach into the own network: the address to which a connection
/// goes is the one that was checked, also after a redirect.
/// </summary>
sealed class OutsideAddresses : IDisposable
{
    private const int MaxRedirects = 3;

    private static readonly IPNetwork[] ClosedNetworks =
    [
        .. new[]
        {
            "0.0.0.0/8", "10.0.0.0/8", "100.64.0.0/10", "127.0.0.0/8", "169.254.0.0/16", "172.16.0.0/12", "192.0.0.0/24", "192.0.2.0/24",
            "192.88.99.0/24", "192.168.0.0/16", "198.18.0.0/15", "198.51.100.0/24", "203.0.113.0/24", "224.0.0.0/3",
            "2001::/23", "2001:db8::/32", "2002::/16", // tunnels and examples
        }.Select(network => IPNetwork.Parse(network)),
    ];

    private static readonly IPNetwork PublicIpv6 = IPNetwork.Parse("2000::/3");

    private readonly bool _allowsPrivate;
    private readonly HttpClient _client;

    public OutsideAddresses(BackendSettings settings)
    {
        _allowsPrivate = settings.FetchPrivateAddresses;
        _client = new(new SocketsHttpHandler
        {
            AllowAutoRedirect = false,
            UseCookies = false,
            UseProxy = false, // a proxy would connect to addresses that nobody checked
            AutomaticDecompression = DecompressionMethods.All,
            ConnectCallback = ConnectAsync,
        })
        {
            Timeout = Timeout.InfiniteTimeSpan, // each caller has its own
        };
        _client.DefaultRequestHeaders.UserAgent.ParseAdd("Tovin/1.0");
    }

    /// <exception cref="HttpRequestException">The address is not allowed, does not answer or answers too much.</exception>
    public async Task<OutsideText> ReadAsync(Uri address, int maxBytes, bool onlyHttps, CancellationToken cancellationToken)
    {
        using var answer = await OpenAsync(address, onlyHttps, cancellationToken);
        var bytes = await ReadBytesAsync(answer.EnsureSuccessStatusCode().Content, maxBytes, cancellationToken);
        return new(answer.RequestMessage!.RequestUri!, bytes, answer.Content.Headers.ContentType?.CharSet);
    }

    /// <summary>The beginning of a web page, however long the rest is.</summary>
    /// <exception cref="HttpRequestException">The address is not allowed, does not answer or is no page.</exception>
    public async Task<OutsideText> ReadPageAsync(Uri address, int maxBytes, CancellationToken cancellationToken)
    {
        using var answer = await OpenAsync(address, onlyHttps: false, cancellationToken);
        var type = answer.EnsureSuccessStatusCode().Content.Headers.ContentType;
        if (type?.MediaType?.Contains("html", StringComparison.OrdinalIgnoreCase) == false)
            throw new HttpRequestException("This is no page.");
        var bytes = new byte[maxBytes];
        var content = await answer.Content.ReadAsStreamAsync(cancellationToken);
        var length = await content.ReadAtLeastAsync(bytes, maxBytes, throwOnEndOfStream: false, cancellationToken);
        return new(answer.RequestMessage!.RequestUri!, bytes[..length], type?.CharSet);
    }

    /// <summary>Whether this address would be fetched.</summary>
    public async Task<bool> IsOpenAsync(Uri address, CancellationToken cancellationToken)
    {
        try
        {
            return _allowsPrivate || Array.TrueForAll(await Dns.GetHostAddressesAsync(address.IdnHost, cancellationToken), IsPublic);
        }
        catch (Exception e) when (e is SocketException or ArgumentException)
        {
            return false;
        }
    }

    public static bool IsPublic(IPAddress address)
    {
        address = address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address;
        return (address.AddressFamily == AddressFamily.InterNetwork || PublicIpv6.Contains(address))
            && !Array.Exists(ClosedNetworks, network => network.Contains(address));
    }

    public void Dispose() => _client.Dispose();

    private static async Task<byte[]> ReadBytesAsync(HttpContent content, int maxBytes, CancellationToken cancellationToken)
    {
        try
        {
            await content.LoadIntoBufferAsync(maxBytes, cancellationToken);
            return await content.ReadAsByteArrayAsync(cancellationToken);
        }
        catch (Exception e) when (e is InvalidDataException or InvalidOperationException)
        {
            throw new HttpRequestException("The answer cannot be unpacked.", e);
        }
    }

    private async Task<HttpResponseMessage> OpenAsync(Uri address, bool onlyHttps, CancellationToken cancellationToken)
    {
        for (var redirects = 0; redirects <= MaxRedirects; redirects++)
        {
            CheckForm(address, onlyHttps);
            var answer = await _client.GetAsync(address, HttpCompletionOption.ResponseHeadersRead, cancellationToken);
            if ((int)answer.StatusCode is < 300 or >= 400 || answer.Headers.Location is not { } next)
                return answer;
            answer.Dispose();
            address = new Uri(address, next);
        }
        throw new HttpRequestException("Too many redirects.");
    }

    private void CheckForm(Uri address, bool onlyHttps)
    {
        var isAllowed = address.Scheme == Uri.UriSchemeHttps
            || (address.Scheme == Uri.UriSchemeHttp && (!onlyHttps || (_allowsPrivate && address.IsLoopback)));
        if (!isAllowed || address.UserInfo != "")
            throw new HttpRequestException("This form of address is not allowed.");
    }

    private async ValueTask<Stream> ConnectAsync(SocketsHttpConnectionContext context, CancellationToken cancellationToken)
    {
        var found = await Dns.GetHostAddressesAsync(context.DnsEndPoint.Host, cancellationToken);
        var allowed = _allowsPrivate ? found : Array.FindAll(found, IsPublic);
        if (allowed.Length == 0)
            throw new HttpRequestException("This address lies in a closed network.");
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp) { NoDelay = true };
        try
        {
            await socket.ConnectAsync(allowed, context.DnsEndPoint.Port, cancellationToken);
            return new NetworkStream(socket, ownsSocket: true);
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }
}
