namespace Tovin.Wellbeing;

/// <summary>Which indicators the server may work out. One that is not named is consented to.</summary>
public sealed class WellnessConsent(Dictionary<string, object?>? map = null)
{
    public static IReadOnlyList<string> AllNames => WellnessIndicator.AllNames;

    public Dictionary<string, bool> Indicators { get; } = ReadFlags(map);

    /// <summary>The server's answer must say yes or no to every indicator: its silence is no consent.</summary>
    public static WellnessConsent Read(Dictionary<string, object?> record) =>
        new(AllNames.ToDictionary(name => name, object? (name) => record.NeedBool(name)));

    public bool IsEnabled(string name) => Indicators.GetValueOrDefault(name, true);

    public void SetEnabled(string name, bool isEnabled) => Indicators[name] = isEnabled;

    /// <summary>What must be sent to make this consent of another one.</summary>
    public Dictionary<string, bool> DiffAgainst(WellnessConsent? reference) =>
        AllNames.Where(name => IsEnabled(name) != (reference?.IsEnabled(name) ?? true)).ToDictionary(name => name, IsEnabled);

    internal static Dictionary<string, bool> ReadFlags(Dictionary<string, object?>? map) =>
        (map ?? []).ToDictionary(flag => flag.Key, flag => ConvertTools.ToBool(flag.Value));
}

/// <summary>Which indicators are shown. One that is not named is.</summary>
public sealed class WellnessDisplayPrefs(Dictionary<string, object?>? map)
{
    public Dictionary<string, bool> enabled { get; } = WellnessConsent.ReadFlags(map);

    public static WellnessDisplayPrefs AllEnabled() => new(WellnessIndicator.AllNames.ToDictionary(name => name, object? (_) => true));

    public bool IsEnabled(string name) => enabled.GetValueOrDefault(name, true);
}
