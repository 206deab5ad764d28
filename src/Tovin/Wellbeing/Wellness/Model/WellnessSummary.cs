namespace Tovin.Wellbeing;

/// <summary>The report of one period: the indicators to which the user consents, by name.</summary>
public sealed class WellnessSummary
{
    public const string KEY_INDICATORS = "indicators";

    public WellnessSummary(Dictionary<string, object?>? map)
    {
        foreach (var (key, value) in DicTools.GetValueDictionary(map, KEY_INDICATORS) ?? [])
        {
            if (value is not Dictionary<string, object?> record)
                continue;
            var indicator = new WellnessIndicator(record, key);
            indicators[indicator.name] = indicator;
        }
    }

    public Dictionary<string, WellnessIndicator> indicators { get; } = [];
}
