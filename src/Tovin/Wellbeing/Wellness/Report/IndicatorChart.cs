/*
 * Turns the raw numbers of an indicator into what can be drawn and read aloud. The constructor
 * finds the highest bar, which sets the scale, then settles the series with their order and
 * colours, and last builds a stack for each bar from those series. Completed tasks go through
 * StackTasks first, because their bars bring a total and a part instead of parts that add up. With
 * no value above 0, both lists stay empty and the card shows no chart.
 */
using Avalonia.Media;
using Tovin.Calendar;
using static Tovin.Wellbeing.WellnessIndicator;

namespace Tovin.Wellbeing;

/// <summary>What the chart of an indicator is made of: its series with their colours, and a stack for each bar.</summary>
public sealed class IndicatorChart
{
    internal const string Uncategorized = "uncategorized";
    /// <summary>
    /// The total only sets the scale and the top label; it is not a series of its own. The part not
    /// done is worked out from it in StackTasks.
    /// </summary>
    internal const string Due = "due_total";
    internal const string Done = "done_in_time";
    internal const string NotDone = "not_done";

    // A series keeps its colour in every skin and period.
    private static readonly Color[] PALETTE_CYCLIC =
    [
        Rgb(0.30, 0.55, 0.80), Rgb(0.95, 0.65, 0.30), Rgb(0.45, 0.75, 0.45), Rgb(0.85, 0.45, 0.55),
        Rgb(0.60, 0.45, 0.80), Rgb(0.85, 0.80, 0.35), Rgb(0.40, 0.70, 0.75), Rgb(0.75, 0.55, 0.40),
    ];

    /// <summary>One for each tool, by its number. The categories of tags take them too.</summary>
    private static readonly Color[] PALETTE_FIXED =
    [
        .. PALETTE_CYCLIC,
        Rgb(0.18, 0.36, 0.54), Rgb(0.65, 0.81, 0.91), Rgb(0.18, 0.49, 0.31), Rgb(0.71, 0.88, 0.63), Rgb(0.69, 0.23, 0.28),
        Rgb(0.96, 0.72, 0.76), Rgb(0.37, 0.25, 0.58), Rgb(0.80, 0.73, 0.92), Rgb(0.54, 0.43, 0.12), Rgb(0.43, 0.29, 0.20),
    ];

    private static readonly Dictionary<string, Color> EMOTIONS = new()
    {
        ["Happy"] = Rgb(0.95, 0.76, 0.31),
        ["Neutral"] = Rgb(0.73, 0.71, 0.54),
        ["Sad"] = Rgb(0.36, 0.49, 0.72),
        ["Fit"] = Rgb(0.30, 0.65, 0.43),
        ["Average"] = Rgb(0.66, 0.86, 0.66),
        ["Tired"] = Rgb(0.54, 0.44, 0.69),
        ["Relaxed"] = Rgb(0.37, 0.76, 0.75),
        ["Tense"] = Rgb(0.94, 0.58, 0.37),
        ["Stressed"] = Rgb(0.81, 0.31, 0.35),
        [SpriteLabelAssets.NONE] = Rgb(0.60, 0.64, 0.67),
    };

    private static readonly Color COLOR_POSITIVE = Rgb(0.40, 0.70, 0.45);
    private static readonly Color COLOR_NEGATIVE = Rgb(0.85, 0.40, 0.40);
    private static readonly Color COLOR_TASKS = Rgb(0.30, 0.55, 0.80);
    private static readonly Color COLOR_UNCATEGORIZED = Rgb(0.5, 0.5, 0.5);

    private readonly WellnessIndicator _indicator;

    /// <param name="tags">Activities take the colours of the tags of their name.</param>
    public IndicatorChart(WellnessIndicator indicator, UserTags tags)
    {
        // Must come first: the order, the colours and the stacks below are all worked out from
        // this field.
        _indicator = indicator;
        var isTasks = indicator.name == NAME_TASKS_COMPLETION;
        // The total due already contains the tasks done, so adding up the values would count those
        // twice. DefaultIfEmpty gives 0 when there are no bars, where Max alone would throw.
        var maxValue = indicator.bars.Select(bar => isTasks ? bar.values.GetValueOrDefault(Due) : Sum(bar.values)).DefaultIfEmpty().Max();
        if (maxValue <= 0)
            return;
        // The series must be set before the stacks, since MakeStack goes through them to choose
        // and order its segments.
        series = [.. ResolveSeriesOrder().Select((key, i) => new Series(key, IndicatorTexts.LegendLabelFor(indicator.name, key), ColorOf(key, i, tags)))];
        stacks = [.. indicator.bars.Select(bar => isTasks ? StackTasks(bar, maxValue) : MakeStack(bar.bucket, bar.values, maxValue, null))];
    }

    /// <summary>From below to above. None when there is nothing to draw.</summary>
    public IReadOnlyList<Series> series { get; } = [];

    /// <summary>None when there is nothing to draw.</summary>
    public IReadOnlyList<Stack> stacks { get; } = [];

    /// <summary>Every how many bars a label stands, at least.</summary>
    public static int XAxisLabelStride(int barCount) => barCount switch
    {
        < 13 => 1,
        < 25 => 2,
        < 49 => 4,
        _ => barCount / 12,
    };

    private static Color Rgb(double red, double green, double blue) =>
        Color.FromRgb((byte)Math.Round(red * 255), (byte)Math.Round(green * 255), (byte)Math.Round(blue * 255));

    /// <summary>
    /// A negative value counts as 0, in keeping with MakeStack, which draws no segment for it.
    /// </summary>
    private static float Sum(IReadOnlyDictionary<string, float> values) => values.Values.Sum(value => Math.Max(0, value));

    /// <summary>
    /// Indicators with two fixed sides keep their order whatever the server sends. For the others
    /// the server's order counts, and without one the keys found in the bars are sorted by the
    /// rules of the user's language.
    /// </summary>
    private IEnumerable<string> ResolveSeriesOrder() => _indicator.name switch
    {
        NAME_ACTIVITY_QUALITY => ["down", "up"],
        NAME_ENERGY => ["below", "above"],
        NAME_TASKS_COMPLETION => [Done, NotDone],
        _ => _indicator.seriesKeys ?? [.. _indicator.AllSeriesKeys.Order(StringComparer.Create(AccessibilityLabels.culture, false))],
    };

    /// <summary>
    /// The first case that fits wins, so uncategorized time is grey before tags are asked, and a
    /// tag goes before a category of the same name. TryParse also accepts a bare number as a tool,
    /// hence the question whether it is defined. A category with the number 20 takes colour 20 % 18
    /// = 2. What nothing else claims is coloured by its place: the tenth series, at position 9,
    /// gets colour 1 of the 8.
    /// </summary>
    private Color ColorOf(string key, int position, UserTags tags) => _indicator.name switch
    {
        NAME_ACTIVITY_QUALITY or NAME_ENERGY => key is "up" or "above" ? COLOR_POSITIVE : COLOR_NEGATIVE,
        NAME_TASKS_COMPLETION => key == Done ? COLOR_POSITIVE : COLOR_TASKS,
        _ when key == Uncategorized => COLOR_UNCATEGORIZED,
        NAME_FEELINGS when EMOTIONS.TryGetValue(key, out var color) => color,
        NAME_USAGE when Enum.TryParse<MenuHomeViewAssets.EViewType>(key, out var tool) && Enum.IsDefined(tool) => PALETTE_FIXED[(int)tool],
        NAME_ACTIVITY_TYPE when tags.GetTagFromName(key) is { } tag => UtilsColor.SaturateForChart(tag.color),
        NAME_ACTIVITY_TYPE when tags.GetCategoryFromName(key) is { } category => PALETTE_FIXED[(uint)ParseTools.ParseIntSafe(category.id) % PALETTE_FIXED.Length],
        _ => PALETTE_CYCLIC[position % PALETTE_CYCLIC.Length],
    };

    private Stack StackTasks(WellnessBar bar, float maxDue)
    {
        // With 3 done of 5 due, the segments are 3 and 2 and the label is 3/5. With 7 done of 5,
        // the rest is -2 and is not drawn.
        var (done, due) = (bar.values.GetValueOrDefault(Done), bar.values.GetValueOrDefault(Due));
        var values = new Dictionary<string, float> { [Done] = done, [NotDone] = due - Math.Max(0, done) };
        return MakeStack(bar.bucket, values, maxDue, due > 0 ? $"{Math.Round(done)}/{Math.Round(due)}" : "—");
    }

    private Stack MakeStack(DateTime bucket, IReadOnlyDictionary<string, float> values, float maxValue, string? topLabel)
    {
        // If 7 are done where the highest total due is 5, the stack is measured against 7 and just
        // fills the chart.
        var full = Math.Max(maxValue, Sum(values)); // no stack is higher than the chart
        // Only keys with a value above 0 pass, so the lookups by key below cannot miss.
        var shown = series.Where(one => values.GetValueOrDefault(one.key) > 0).ToList();
        var items = shown.Select(one => $"{one.label} {IndicatorTexts.SpokenValue(_indicator.name, values[one.key])}");
        var time = IndicatorTexts.SpokenBucket(bucket, _indicator.period);
        // French puts a space before the colon as well.
        var colon = AccessibilityLabels.culture.TwoLetterISOLanguageName == "fr" ? " : " : ": ";
        // TrimEnd drops the space that is left over when there is no top label.
        var spoken = shown.Count > 0
            ? $"{time} {topLabel}".TrimEnd() + colon + string.Join(", ", items)
            : time + colon + L.Get("MenuWidgetActivityReport_Nothing");
        Segment[] segments = [.. shown.Select(one => new Segment(one.color, values[one.key] / full))];
        return new Stack(bucket, segments, IndicatorTexts.FormatBucketLabel(bucket, _indicator.period), topLabel, spoken);
    }

    public sealed record Series(string key, string label, Color color);

    /// <param name="height">As a share of the chart's.</param>
    public sealed record Segment(Color color, double height);

    public sealed record Stack(DateTime bucket, IReadOnlyList<Segment> segments, string xAxisLabel, string? topLabel, string spoken);
}
