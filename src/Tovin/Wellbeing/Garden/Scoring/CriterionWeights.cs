namespace Tovin.Wellbeing;

/// <summary>A criterion as it is being set.</summary>
public sealed class CriterionWeight(string key, bool isEnabled, int priority)
{
    public string Key { get; } = key;

    public bool IsEnabled { get; set; } = isEnabled;

    /// <summary>Percent. A criterion that is switched off keeps it for the day it comes back.</summary>
    public int Priority { get; set; } = priority;
}

/// <summary>The weights of the criteria. Those that are switched on always make 100, in whole numbers.</summary>
public sealed class CriterionWeights
{
    public const int DEFAULT_PRIORITY = 50;

    /// <summary>What is not known makes the garden neither better nor worse.</summary>
    public const float NEUTRAL_SCORE = 50;

    private const int Total = 100;

    /// <param name="settings">None: all criteria are on, and weigh the same.</param>
    public CriterionWeights(IEnumerable<string> keys, GardenSettings? settings)
    {
        all = [.. keys.Select(key => (settings == null ? DEFAULT_PRIORITY : settings.CriteriaWeights.GetValueOrDefault(key)) is > 0 and var weight
            ? new CriterionWeight(key, true, Math.Min(weight, Total))
            : new CriterionWeight(key, false, DEFAULT_PRIORITY))];
        NormalizeEnabledTo100();
    }

    public IReadOnlyList<CriterionWeight> all { get; }

    public List<CriterionWeight> enabled => [.. all.Where(one => one.IsEnabled)];

    /// <summary>Whole numbers with the given sum: what rounding down leaves over goes to the largest fractions, of equal ones to the first.</summary>
    public static int[] LargestRemainder(double[] raw, int total)
    {
        var whole = Array.ConvertAll(raw, value => (int)Math.Floor(value));
        foreach (var index in Enumerable.Range(0, raw.Length).OrderByDescending(i => raw[i] - Math.Floor(raw[i])).Take(total - whole.Sum()))
            whole[index]++;
        return whole;
    }

    /// <summary>The moved one keeps its weight; the others share the rest as they did before.</summary>
    public void RebalanceAfterSlider(CriterionWeight changed)
    {
        var others = enabled;
        if (!others.Remove(changed))
            return;
        if (others.Count == 0)
            changed.Priority = Total;
        var rest = Total - changed.Priority;
        Share(others, rest, (priority, sum) => priority / sum * rest);
    }

    /// <summary>A criterion that is on but weighs nothing gets a fair part first.</summary>
    public void RebalanceAfterToggle()
    {
        var on = enabled;
        foreach (var one in on.Where(one => one.Priority <= 0))
            one.Priority = Math.Max(1, (int)MathF.Round((float)Total / on.Count));
        NormalizeEnabledTo100();
    }

    /// <summary>Every known key is named, with 0 unless it is switched on here. None when nothing is.</summary>
    public OrderedDictionary<string, int>? ComputeWeightsForSave(IEnumerable<string?> knownKeys)
    {
        if (enabled.Count == 0)
            return null;
        var weights = new OrderedDictionary<string, int>();
        foreach (var key in knownKeys.Where(key => !string.IsNullOrEmpty(key)))
            weights[key!] = 0;
        foreach (var one in all)
            weights[one.Key] = one.IsEnabled ? one.Priority : 0;
        return weights;
    }

    /// <summary>In single precision, step for step as the server does it: a score near a half must round the same way.</summary>
    public int ComputeLocalScore(GardenState state) => GardenState.ClampPercent(enabled is [_, ..] on
        ? on.Aggregate(0f, (total, one) => total + (state.GetCriterionScore(one.Key) ?? NEUTRAL_SCORE) * (one.Priority / 100f))
        : NEUTRAL_SCORE);

    /// <summary>What counts as a change: the switches, and the weights of those that are on.</summary>
    public int?[] Snapshot() => [.. all.Select(one => one.IsEnabled ? one.Priority : (int?)null)];

    private void NormalizeEnabledTo100() => Share(enabled, Total, (priority, sum) => priority * Total / sum);

    /// <param name="part">The exact part for a weight and the sum of the weights. The order of its steps decides ties.</param>
    private static void Share(List<CriterionWeight> among, int total, Func<double, double, double> part)
    {
        var sum = among.Sum(one => one.Priority);
        var shares = LargestRemainder([.. among.Select(one => sum > 0 ? part(one.Priority, sum) : (double)total / among.Count)], total);
        foreach (var (one, share) in among.Zip(shares))
            one.Priority = share;
    }
}
