namespace Tovin.Backend;

/// <summary>One thing that makes the garden grow: the figures of an indicator, turned into a score from 0 to 100.</summary>
sealed record Criterion(string Key, string Description, string Source, Func<Figures, Period, double?> Measure)
{
    public static readonly Criterion Energy =
        new("energy.time_above_threshold", "Temps passé au-dessus de la réserve d’énergie", Indicator.Energy, ShareOfHours);
    public static readonly Criterion Emotions = new("emotions.average", "Moyenne des émotions choisies", Indicator.Feelings, MeanRating);
    public static readonly Criterion Tasks = new("tasks.completion_ratio", "Part des tâches faites à temps", Indicator.Tasks, ShareOfTasks);

    public static readonly Criterion[] All = [Energy, Emotions, Tasks];

    /// <summary>Null without data or consent. With the three decimals that travel, so that the program reckons with the same number.</summary>
    public double? Score(IReadOnlyDictionary<string, Figures> indicators, Period window) =>
        indicators.TryGetValue(Source, out var figures) && Measure(figures, window) is { } score ? Math.Round(score, 3) : null;

    private static double? ShareOfHours(Figures figures, Period window)
    {
        var hours = figures.Sum(window);
        return Percent(hours.GetValueOrDefault(Indicator.Above), hours.Values.Sum());
    }

    private static double? MeanRating(Figures figures, Period window) =>
        figures.DaysOf(window).Average(day => (double?)day.Keys.Average(emotion => Indicator.Emotions[emotion]));

    private static double? ShareOfTasks(Figures figures, Period window)
    {
        var tasks = figures.Sum(window);
        return Percent(tasks.GetValueOrDefault(Indicator.Done), tasks.GetValueOrDefault(Indicator.Due));
    }

    private static double? Percent(double part, double whole) => whole > 0 ? 100 * part / whole : null;
}
