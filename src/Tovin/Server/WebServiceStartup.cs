namespace Tovin.Server;

/// <summary>Reads the start-up configuration for <see cref="ConfigManager"/>.</summary>
public sealed class WebServiceStartup() : WebServiceBase(RequestType.GET, $"/startup");
