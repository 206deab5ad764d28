namespace Tovin.Backend;

/// <summary>What a greeting tells of the period: a short phrase for each indicator that has something to tell, by its name.</summary>
sealed record GreetingFigures(Dictionary<string, string> Phrases)
{
    public const string Paragraph = "\n\n";

    private const int MostLeading = 3;

    public static GreetingFigures From(IReadOnlyDictionary<string, Figures> indicators, Period period, Sentences say) => new(indicators
        .Select(one => (one.Key, Sums: one.Value.Sum(period)))
        .Where(one => one.Sums.Count > 0)
        .Select(one => (one.Key, Phrase: one.Key == Indicator.Feelings ? Leading(one.Sums, say) : say.One($"figure {one.Key}", Values(one.Key, one.Sums))))
        .Where(one => one.Phrase is not null)
        .ToDictionary(one => one.Key, one => one.Phrase!));

    /// <summary>Only those to which the user still consents.</summary>
    public GreetingFigures Of(List<string> consent) => new(consent.Where(Phrases.ContainsKey).ToDictionary(name => name, name => Phrases[name]));

    /// <summary>They stand before the question that ends a greeting, one a line.</summary>
    public string AddTo(string greeting) =>
        Phrases.Count == 0 ? greeting
            : greeting.Insert(greeting.LastIndexOf(Paragraph, StringComparison.Ordinal), Paragraph + string.Join('\n', Phrases.Values));

    /// <summary>All feelings that share the first place: none of them is the most frequent one. More than a few say nothing.</summary>
    private static string? Leading(Dictionary<string, double> days, Sentences say)
    {
        var leading = Indicator.Emotions.Keys.Where(emotion => days.GetValueOrDefault(emotion) == days.Values.Max())
            .Select(emotion => say.One($"emotion {emotion}")).ToList();
        return leading switch
        {
            [var one] => say.One("figure feelings", one),
            { Count: <= MostLeading } => say.One("figure feelings together", string.Join(", ", leading.SkipLast(1)), leading[^1]),
            _ => null,
        };
    }

    private static object[] Values(string indicator, Dictionary<string, double> sums) => indicator switch
    {
        Indicator.ActivityQuality => [sums.GetValueOrDefault(Indicator.Up), sums.Values.Sum()],
        Indicator.Energy => [sums[Indicator.Above], sums.Values.Sum()],
        Indicator.Tasks => [sums[Indicator.Done], sums[Indicator.Due]],
        Indicator.ActivityType => [FrenchDates.Length(TimeSpan.FromHours(sums.Values.Sum()))],
        _ => [sums.Values.Sum()],
    };
}
