using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.HttpOverrides;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using Microsoft.Extensions.Configuration;

namespace Tovin.Backend;

/// <summary>What a server needs that other computers reach: HTTPS of its own or of a proxy, and knowing who calls.</summary>
public static class Sharing
{
    private const string Certificates = "Kestrel:Certificates";

    /// <exception cref="FormatException">No program could reach a server with these settings, or not safely.</exception>
    public static void CheckAddresses(this BackendSettings settings)
    {
        if (Origin(settings.Address) is not { } own || !(own.Host == "localhost" || IPAddress.TryParse(own.Host, out _)))
            throw new FormatException("TOVIN_BACKEND_ADDRESS must look like http://127.0.0.1:27620 or https://0.0.0.0:27620.");
        if (settings.PublicAddress == "" && own.Host is "0.0.0.0" or "[::]")
            throw new FormatException("TOVIN_BACKEND_PUBLIC_ADDRESS must say under which address the others reach this server.");
        if (Origin(settings.PublicAddress == "" ? settings.Address : settings.PublicAddress) is not { } known)
            throw new FormatException("TOVIN_BACKEND_PUBLIC_ADDRESS must look like https://tovin.example.org, without a path.");
        if (known.Scheme == Uri.UriSchemeHttp && !known.IsLoopback)
            throw new FormatException("Other computers must reach the server by https: passwords and messages would travel in the clear.");
        if (own.Scheme == Uri.UriSchemeHttps && !CertificateSettings().GetSection(Certificates).Exists())
            throw new FormatException("https needs a certificate: set Kestrel__Certificates__Default__Path and …__KeyPath or …__Password.");
    }

    /// <summary>The settings as they hold inside a server that listens on this socket.</summary>
    internal static BackendSettings ListeningOn(this BackendSettings settings, Socket socket)
    {
        var scheme = new Uri(settings.Address).Scheme;
        var known = new Uri(settings.PublicAddress == "" ? $"{scheme}://{socket.LocalEndPoint}" : settings.PublicAddress);
        return settings with
        {
            Address = known.GetLeftPart(UriPartial.Authority),
            HasCertificate = scheme == Uri.UriSchemeHttps,
            Proxy = settings.Proxy ?? (known.Scheme == scheme ? null : IPAddress.Loopback),
        };
    }

    internal static void Listen(this KestrelServerOptions kestrel, Socket socket, BackendSettings settings) =>
        kestrel.Listen(socket.LocalEndPoint!, listen =>
        {
            if (!settings.HasCertificate)
                return;
            kestrel.Configure(CertificateSettings().GetSection("Kestrel"));
            listen.Protocols = HttpProtocols.Http1; // with HTTP/2 a websocket does not begin with GET
            listen.UseHttps();
        });

    /// <summary>Takes the proxy's word, and nobody else's, for who calls and for which host.</summary>
    internal static void UseProxy(this WebApplication app, IPAddress proxy)
    {
        var options = new ForwardedHeadersOptions { ForwardedHeaders = ForwardedHeaders.XForwardedFor | ForwardedHeaders.XForwardedHost };
        options.KnownProxies.Add(proxy); // beside this computer
        app.UseForwardedHeaders(options);
    }

    /// <summary>Behind a proxy nobody is: one that does not name its callers makes them all look so.</summary>
    internal static bool IsSameComputer(this ConnectionInfo connection, BackendSettings settings) =>
        settings.Proxy is null && connection.RemoteIpAddress is { } address
        && (IPAddress.IsLoopback(address) || address.Equals(connection.LocalIpAddress));

    /// <summary>Who is counted for a limit. With IPv6 one household has all addresses that begin alike.</summary>
    internal static string Household(this ConnectionInfo connection) => connection.RemoteIpAddress switch
    {
        { IsIPv4MappedToIPv6: true } address => address.MapToIPv4().ToString(),
        { AddressFamily: AddressFamily.InterNetworkV6 } address => Convert.ToHexString(address.GetAddressBytes(), 0, 8),
        var address => $"{address}",
    };

    private static Uri? Origin(string text) =>
        Uri.TryCreate(text, UriKind.Absolute, out var address) && address is { Scheme: "http" or "https", PathAndQuery: "/", UserInfo: "" }
            ? address
            : null;

    /// <summary>Of the web server's own variables only these: where it listens is said once, in the settings.</summary>
    private static IConfiguration CertificateSettings() => new ConfigurationBuilder()
        .AddInMemoryCollection(new ConfigurationBuilder().AddEnvironmentVariables().Build().GetSection(Certificates).AsEnumerable())
        .Build();
}
