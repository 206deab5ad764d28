using Tovin.Foundation;
using Tovin.Toolbox.Files;

namespace Tovin.Toolbox.Network;

/// <summary>Finds out whether the internet can be reached, by asking a public site. TOVIN_PROBE_ADDRESS names another one.</summary>
public static class CheckForInternet
{
    /// <summary>What the last probe found; true before the first.</summary>
    public static bool haveInternet { get; private set; } = true;

    private static string probeAddress =>
        Environment.GetEnvironmentVariable("TOVIN_PROBE_ADDRESS") is { Length: > 0 } address ? address : "https://example.com/";

    /// <param name="timeout">In seconds.</param>
    public static async Task Run(int timeout, CancellationToken token = default)
    {
        var start = Clock.provider.GetTimestamp();
        var (data, error) = await Addresses.ReadAsync(probeAddress, TimeSpan.FromSeconds(timeout), token);
        haveInternet = data is not null;
        if (error == Addresses.TimedOut)
            AppLog.Warning($"CheckForInternet : Timeout : {Clock.provider.GetElapsedTime(start).TotalSeconds}, (timeout : {timeout}s)");
        if (!haveInternet)
            AppLog.Warning($"Check Internet connection failed. Error : {error}");
    }
}
