namespace Tovin.Backend;

/// <summary>A criterion's part in the score.</summary>
sealed record GardenShare(string CriterionKey, double? Score, int WeightPercent)
{
    /// <summary>What is not known makes the garden neither better nor worse.</summary>
    private const double Unknown = 50;

    /// <summary>In single precision, step for step as the settings screen previews it: a score near a half must round the same way.</summary>
    public double Contribution => (float)(Score ?? Unknown) * (WeightPercent / 100f);
}

/// <summary>The weighted criteria over the days up to one day.</summary>
sealed record GardenScore(List<GardenShare> Shares)
{
    private const double AlmostHalf = 0.499;

    /// <summary>The whole number that the user sees.</summary>
    public int Percent => (int)MathF.Round(Total);

    /// <summary>Kept off the halves, so that it still rounds to <see cref="Percent"/> when it has travelled with three decimals.</summary>
    public double Note => Math.Clamp(Total, Percent - AlmostHalf, Percent + AlmostHalf);

    private float Total => Shares.Aggregate(0f, (total, share) => total + (float)share.Contribution);

    public static GardenScore On(DateOnly day, GardenSettings settings, IReadOnlyDictionary<string, Figures> indicators)
    {
        var window = new Period(day.AddDays(1 - settings.ScoringWindowDays), day);
        return new([.. Criterion.All.Select(one => new GardenShare(one.Key, one.Score(indicators, window), settings.CriteriaWeights[one.Key]))]);
    }
}
