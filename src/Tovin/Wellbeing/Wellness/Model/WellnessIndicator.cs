namespace Tovin.Wellbeing;

/// <summary>One thing that the report counts, as a row of bars.</summary>
public sealed class WellnessIndicator
{
    public const string NAME_ACTIVITY_TYPE = "activity_type";
    public const string NAME_ACTIVITY_QUALITY = "activity_quality";
    public const string NAME_FEELINGS = "feelings";
    public const string NAME_ENERGY = "energy";
    public const string NAME_USAGE = "usage";
    public const string NAME_TASKS_COMPLETION = "tasks_completion";

    public const string KEY_NAME = "name";
    public const string KEY_PERIOD = "period";
    public const string KEY_ANCHOR = "anchor";
    public const string KEY_BARS = "bars";
    public const string KEY_SERIES_KEYS = "series_keys";

    /// <param name="key">Its name when it brings none.</param>
    public WellnessIndicator(Dictionary<string, object?>? map, string key = "")
    {
        name = DicTools.GetValueString(map, KEY_NAME) is { Length: > 0 } given ? given : key;
        period = DicTools.GetValueString(map, KEY_PERIOD);
        anchor = WellnessBar.TryParseWallClock(DicTools.GetValueString(map, KEY_ANCHOR), out var time) ? time : default;
        var records = (DicTools.GetValueList(map, KEY_BARS) ?? []).OfType<Dictionary<string, object?>>();
        bars = [.. records.Select(record => new WellnessBar(record)).Where(bar => bar.isValid)];
        seriesKeys = DicTools.GetValueList(map, KEY_SERIES_KEYS)?.OfType<string>().Distinct().ToList() is { Count: > 0 } keys ? keys : null;
    }

    /// <summary>In the order in which they are shown.</summary>
    public static IReadOnlyList<string> AllNames { get; } =
        [NAME_ACTIVITY_TYPE, NAME_ACTIVITY_QUALITY, NAME_FEELINGS, NAME_ENERGY, NAME_USAGE, NAME_TASKS_COMPLETION];

    public string name { get; }

    /// <summary>In the server's words, see <see cref="WellnessPeriodExtensions.ToApiString"/>.</summary>
    public string? period { get; }

    public DateTime anchor { get; }

    public List<WellnessBar> bars { get; }

    /// <summary>The order of the series, when the server gives one.</summary>
    public List<string>? seriesKeys { get; }

    public bool IsEmpty => bars.All(bar => bar.values.Count == 0);

    public IEnumerable<string> AllSeriesKeys => bars.SelectMany(bar => bar.values.Keys).Distinct();
}
