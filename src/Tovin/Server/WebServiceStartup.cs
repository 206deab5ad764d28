namespace Tovin.Server;

/// <summary>Reads the start-up configuration for <see cref="ConfigManager"/>.</summary>
public sealed class WebServiceStartup() : WebServiceBase<StartupConfig>(RequestType.GET, $"/startup", Answer.Object(data => new StartupConfig(
    new(DicTools.GetValueDictionary(data, "features")), new(DicTools.GetValueDictionary(data, "messages")), new(DicTools.GetValueDictionary(data, "mobile")))));

public sealed record StartupConfig(ConfigFeatures features, ConfigMessages messages, ConfigMobile mobile);
