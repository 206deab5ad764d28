namespace Tovin.Backend;

/// <summary>What a greeting tells of the period: a short phrase for each indicator that has something to tell, by its name.</summary>
sealed record GreetingFigures(Dictionary<string, string> Phrases)
{
    public const string Paragraph = "\n\n";

    public static GreetingFigures From(IReadOnlyDictionary<string, Figures> indicators, Period period, Sentences say) => new(indicators
        .Select(one => (one.Key, Sums: one.Value.Sum(period)))
        .Where(one => one.Sums.Count > 0)
        .ToDictionary(one => one.Key, one => say.One($"figure {one.Key}", Values(one.Key, one.Sums, say))));

    /// <summary>Only those to which the user still consents.</summary>
    public GreetingFigures Of(List<string> consent) => new(consent.Where(Phrases.ContainsKey).ToDictionary(name => name, name => Phrases[name]));

    /// <summary>They stand before the question that ends a greeting, one a line.</summary>
    public string AddTo(string greeting) =>
        Phrases.Count == 0 ? greeting
            : greeting.Insert(greeting.LastIndexOf(Paragraph, StringComparison.Ordinal), Paragraph + string.Join('\n', Phrases.Values));

    private static object[] Values(string indicator, Dictionary<string, double> sums, Sentences say) => indicator switch
    {
        Indicator.ActivityQuality => [sums.GetValueOrDefault(Indicator.Up), sums.Values.Sum()],
        Indicator.Feelings => [say.One($"emotion {Indicator.Emotions.Keys.MaxBy(sums.GetValueOrDefault)}")],
        Indicator.Energy => [sums[Indicator.Above], sums.Values.Sum()],
        Indicator.Tasks => [sums[Indicator.Done], sums[Indicator.Due]],
        Indicator.ActivityType => [FrenchDates.Length(TimeSpan.FromHours(sums.Values.Sum()))],
        _ => [sums.Values.Sum()],
    };
}
