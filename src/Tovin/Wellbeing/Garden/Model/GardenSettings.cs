using static Tovin.Foundation.DicTools;

namespace Tovin.Wellbeing;

/// <summary>How the user wants the garden scored.</summary>
public sealed class GardenSettings(Dictionary<string, object?>? dic)
{
    public const string KEY_ENABLED = "enabled";
    public const string KEY_CRITERIA_WEIGHTS = "criteria_weights";
    public const string KEY_SCORING_WINDOW_DAYS = "scoring_window_days";

    public const int DefaultWindowDays = 7;
    public const int MaxWindowDays = 14;

    public bool Enabled { get; init; } = GetValueBool(dic, KEY_ENABLED, true);

    /// <summary>Percents. A criterion with 0, or without an entry, is switched off.</summary>
    public OrderedDictionary<string, int> CriteriaWeights { get; init; } =
        new((GetValueDictionary(dic, KEY_CRITERIA_WEIGHTS) ?? []).Select(one => KeyValuePair.Create(one.Key, ConvertTools.ToInt32(one.Value))));

    /// <summary>The number of past days that count.</summary>
    public int ScoringWindowDays { get; init; } = Math.Clamp(GetValueInt32(dic, KEY_SCORING_WINDOW_DAYS, DefaultWindowDays), 1, MaxWindowDays);

    public int Sum() => CriteriaWeights.Values.Sum();

    public Dictionary<string, object?> ToApiDict() => new()
    {
        [KEY_ENABLED] = Enabled,
        [KEY_CRITERIA_WEIGHTS] = CriteriaWeights.ToDictionary(one => one.Key, object? (one) => one.Value),
        [KEY_SCORING_WINDOW_DAYS] = ScoringWindowDays,
    };
}

/// <summary>Something by which the server can score the garden.</summary>
public sealed class Criterion(Dictionary<string, object?>? dic)
{
    public const string KEY_KEY = "key";
    public const string KEY_DESCRIPTION = "description";

    public string? Key { get; } = GetValueString(dic, KEY_KEY);

    /// <summary>The server's own name for it.</summary>
    public string? Description { get; } = GetValueString(dic, KEY_DESCRIPTION);
}

/// <summary>The criteria that the server knows, in its order.</summary>
public sealed class CriterionCatalog(List<object?>? list)
{
    public const string KEY_ITEMS = "items";

    public CriterionCatalog(Dictionary<string, object?>? dic)
        : this(GetValueList(dic, KEY_ITEMS))
    {
    }

    public List<Criterion> Criteria { get; } = [.. (list ?? []).OfType<Dictionary<string, object?>>().Select(one => new Criterion(one))];
}
