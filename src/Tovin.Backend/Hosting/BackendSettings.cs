using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Logging;

namespace Tovin.Backend;

/// <summary>How a back-end is started. The defaults suit a program that starts its own.</summary>
public sealed record BackendSettings
{
    /// <summary>Holds the database, the files, the outbox, the voices and <c>texts.json</c>.</summary>
    public string DataFolder { get; init; } = Path.Combine(
        Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Tovin");

    /// <summary>
    /// Where to listen. When the port is taken, the next free one is used. Inside the server: the address that callers use.
    /// The usual ports lie below those that systems lend to outgoing connections, so no browser can hold them.
    /// </summary>
    public string Address { get; init; } = "http://127.0.0.1:27610";

    /// <summary>Fails when the port is taken: other computers would not find the next one.</summary>
    public bool KeepsPort { get; init; }

    /// <summary>The address that callers use, for links and the host check. Empty: the one that the server listens on.</summary>
    public string PublicAddress { get; init; } = "";

    /// <summary>The proxy in front of the server. With a public https and an own http address, one on this computer is assumed.</summary>
    public System.Net.IPAddress? Proxy { get; init; }

    /// <summary>New accounts from one address. 0: any number.</summary>
    public int RegistrationsPerHour { get; init; }

    internal bool HasCertificate { get; init; }

    /// <summary>Fills an empty database with invented people and their data.</summary>
    public bool SampleData { get; init; } = true;

    /// <summary>Lets users name addresses inside the own network for feeds and link previews.</summary>
    public bool FetchPrivateAddresses { get; init; }

    public bool ConfirmMailAddress { get; init; } = true;

    /// <summary>Empty: no sign-in with Google.</summary>
    public string GoogleClientId { get; init; } = "";

    public string GoogleDiscoveryAddress { get; init; } = "https://accounts.google.com/.well-known/openid-configuration";

    public int AccessTokenSeconds { get; init; } = 900;

    /// <summary>A text stops every program at its start.</summary>
    public string MaintenanceFr { get; init; } = "";

    public string MaintenanceEn { get; init; } = "";

    public string MinVersion { get; init; } = "";

    public string RecommendedVersion { get; init; } = "";

    public string StoreUrl { get; init; } = "";

    /// <summary>Address of a timetable with places for its number and two dates. Empty: the sample timetable, if there is one.</summary>
    public string TimetableTemplate { get; init; } = "";

    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>Takes the warnings and errors. None: they go to the console.</summary>
    public ILoggerProvider? Log { get; init; }

    /// <summary>Sees every request first, and hands it on or not. Tests make the server slow, gone or wrong with it.</summary>
    public Func<HttpContext, RequestDelegate, Task>? Gate { get; init; }

    /// <summary>These settings with the values of the variables <c>TOVIN_BACKEND_…</c>, where there are any.</summary>
    public BackendSettings WithEnvironment() => this with
    {
        DataFolder = Variable("DATA_FOLDER") ?? DataFolder,
        Address = Variable("ADDRESS") ?? Address,
        PublicAddress = Variable("PUBLIC_ADDRESS") ?? PublicAddress,
        Proxy = Variable("PROXY") is { } proxy ? System.Net.IPAddress.Parse(proxy) : Proxy,
        RegistrationsPerHour = Variable("REGISTRATIONS_PER_HOUR") is { } times ? int.Parse(times) : RegistrationsPerHour,
        SampleData = Switch("SAMPLE_DATA") ?? SampleData,
        FetchPrivateAddresses = Switch("FETCH_PRIVATE_ADDRESSES") ?? FetchPrivateAddresses,
        ConfirmMailAddress = Switch("CONFIRM_MAIL_ADDRESS") ?? ConfirmMailAddress,
        GoogleClientId = Variable("GOOGLE_CLIENT_ID") ?? GoogleClientId,
        GoogleDiscoveryAddress = Variable("GOOGLE_DISCOVERY_ADDRESS") ?? GoogleDiscoveryAddress,
        AccessTokenSeconds = Variable("ACCESS_TOKEN_SECONDS") is { } seconds ? int.Parse(seconds) : AccessTokenSeconds,
        MaintenanceFr = Variable("MAINTENANCE_FR") ?? MaintenanceFr,
        MaintenanceEn = Variable("MAINTENANCE_EN") ?? MaintenanceEn,
        MinVersion = Variable("MIN_VERSION") ?? MinVersion,
        RecommendedVersion = Variable("RECOMMENDED_VERSION") ?? RecommendedVersion,
        StoreUrl = Variable("STORE_URL") ?? StoreUrl,
        TimetableTemplate = Variable("TIMETABLE_TEMPLATE") ?? TimetableTemplate,
    };

    /// <summary>The defaults of a server that runs alone. Folder and port are not the program's, which may run beside it.</summary>
    public static BackendSettings ForSharing() => new()
    {
        DataFolder = new BackendSettings().DataFolder + "Server",
        Address = "http://127.0.0.1:27620",
        KeepsPort = true,
        SampleData = false,
        RegistrationsPerHour = 1000, // a whole campus may stand behind one address on its first day
    };

    private static string? Variable(string name) => Environment.GetEnvironmentVariable("TOVIN_BACKEND_" + name);

    private static bool? Switch(string name) => Variable(name) is { } text ? bool.Parse(text) : null;
}
