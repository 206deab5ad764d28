/*
 * Chooses the words for a chart from its indicator name, series keys and period. Names and keys
 * that the code knows lead to translations; others, such as the tags a user has made up, are
 * turned into readable words by PrettifySlug. Dates come in two forms, a short one for under the
 * bar and a full one for the spoken text, both in the user's language.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using static Tovin.Wellbeing.WellnessIndicator;

namespace Tovin.Wellbeing;

/// <summary>The words of a chart: its title, the names of its series and of its bars.</summary>
public static partial class IndicatorTexts
{
    private const string Id = "MenuWidgetActivityReport_";

    /// <summary>
    /// Gives the key and not the text, because the tabs are built from keys. An unknown name comes
    /// back unchanged.
    /// </summary>
    public static string IndicatorLocKey(string name) => name switch
    {
        NAME_ACTIVITY_TYPE => Id + "Indicator_ActivityType",
        NAME_ACTIVITY_QUALITY => Id + "Indicator_ActivityQuality",
        NAME_FEELINGS => Id + "Indicator_Feelings",
        NAME_ENERGY => Id + "Indicator_Energy",
        NAME_USAGE => Id + "Indicator_Usage",
        NAME_TASKS_COMPLETION => Id + "Indicator_TasksCompletion",
        _ => name,
    };

    /// <summary>
    /// An unknown name is not looked up but shown as it is, so the empty name that the report
    /// passes when nothing is selected gives an empty title.
    /// </summary>
    public static string TitleFor(string name) => AllNames.Contains(name) ? L.Get(IndicatorLocKey(name)) : name;

    /// <summary>
    /// The order matters: the uncategorized series is named alike in every indicator, even where a
    /// later case takes all keys. Activities and unexpected keys fall through to the last case.
    /// </summary>
    public static string LegendLabelFor(string indicatorName, string seriesKey) => (indicatorName, seriesKey) switch
    {
        (_, IndicatorChart.Uncategorized) => L.Get(Id + "Series_Uncategorized"),
        (NAME_FEELINGS, _) => LocOrPrettify("Emotion_" + seriesKey, seriesKey),
        (NAME_ACTIVITY_QUALITY, "up") => L.Get(Id + "Series_Quality_Up"),
        (NAME_ACTIVITY_QUALITY, "down") => L.Get(Id + "Series_Quality_Down"),
        (NAME_ENERGY, "above") => L.Get(Id + "Series_Energy_Above"),
        (NAME_ENERGY, "below") => L.Get(Id + "Series_Energy_Below"),
        (NAME_TASKS_COMPLETION, IndicatorChart.Due) => L.Get(Id + "Series_Tasks_DueTotal"),
        (NAME_TASKS_COMPLETION, IndicatorChart.Done) => L.Get(Id + "Series_Tasks_DoneInTime"),
        (NAME_TASKS_COMPLETION, IndicatorChart.NotDone) => L.Get(Id + "Series_Tasks_NotDone"),
        (NAME_USAGE, _) => LocOrPrettify("Widget_" + seriesKey, seriesKey),
        _ => PrettifySlug(seriesKey),
    };

    /// <summary>Makes words of a key: "sport_collectif" and "myTag" become "Sport collectif" and "My Tag".</summary>
    public static string PrettifySlug(string text) =>
        text == "" ? text : AccessibilityLabels.Capitalize(InnerCapital().Replace(text, " $1").Replace('_', ' '));

    /// <summary>What stands under a bar.</summary>
    public static string FormatBucketLabel(DateTime bucket, string? period) => bucket == default ? "" : period switch
    {
        "day" => AccessibilityLabels.MediumDate(bucket),
        "week" => bucket.ToString("ddd", AccessibilityLabels.culture),
        "month" => $"{bucket.Day}",
        "6months" => string.Format(L.Get(Id + "WeekNumber"), ISOWeek.GetWeekOfYear(bucket)),
        "year" => bucket.ToString("MMM", AccessibilityLabels.culture),
        _ => UtilsDateFormat.GetLocalizedDateTime(UtilsDateFormat.DatePattern.SHORTDATE_WITHOUT_YEAR, bucket),
    };

    /// <summary>The time of a bar in whole words, which also those bars have that are too close for a label.</summary>
    public static string SpokenBucket(DateTime bucket, string? period) => period switch
    {
        "6months" => string.Format(L.Get(Id + "WeekOf"), AccessibilityLabels.LongDate(bucket)),
        "year" => bucket.ToString("MMMM yyyy", AccessibilityLabels.culture),
        _ => AccessibilityLabels.SpokenDay(bucket),
    };

    /// <summary>
    /// At most one decimal is spoken: 2 stays 2, and 1.5 is written with the decimal sign of the
    /// language. The two indicators measured in hours get their unit after a space that does not
    /// break.
    /// </summary>
    public static string SpokenValue(string indicatorName, float value) =>
        value.ToString("0.#", AccessibilityLabels.culture) + (indicatorName is NAME_ACTIVITY_TYPE or NAME_ENERGY ? "\u00a0h" : "");

    /// <summary>
    /// Asks for the key first, so that a feeling or tool without a translation is still named by
    /// words made from its own key.
    /// </summary>
    private static string LocOrPrettify(string locKey, string slugFallback) => L.HasKey(locKey) ? L.Get(locKey) : PrettifySlug(slugFallback);

    /// <summary>
    /// The look-behind takes up no letter and wants a small one before the capital, so "myTV"
    /// becomes "my TV" and not "my T V". After an underscore nothing is added, which avoids a
    /// double space.
    /// </summary>
    [GeneratedRegex("(?<=[a-z])([A-Z])")]
    private static partial Regex InnerCapital();
}
