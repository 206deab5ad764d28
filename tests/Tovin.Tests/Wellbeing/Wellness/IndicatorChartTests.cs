/*
 * Feeds small JSON answers through WellnessSummary into IndicatorChart and checks the stacks,
 * spoken texts, colours and date labels that come out. Nothing is requested from a server; each
 * test calls Open first and then builds its charts directly. The rows of the first test carry most
 * of the rules on odd values.
 */
using Avalonia.Headless.XUnit;
using Avalonia.Media;
using Tovin.Calendar;
using Tovin.Wellbeing;

namespace Tovin.Tests.Wellbeing;

/// <summary>From the server's answer to what is drawn and spoken.</summary>
public sealed class IndicatorChartTests : ProgramTest
{
    /// <summary>
    /// Heights are shares of the highest bar in the chart: with 8 on Tuesday, Monday's 1 and 3
    /// become 0.125 and 0.375. Negative and zero values are left out. For tasks the rest is due
    /// minus done, so 3 and 2.5 leave 0.5, and more done than due leaves no rest. Monday stays as
    /// an empty stack if another day holds something, but if no day does, there are no stacks at
    /// all.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("activity_quality", """{"up":3,"down":1}""", """{"up":8}""", "0.125 0.375", "lundi 10 mars : Mal passé 1, Bien passé 3")]
    [InlineData("energy", """{"above":1.5,"below":-2}""", """{"above":3}""", "0.5", "lundi 10 mars : Au-dessus de ta réserve 1,5 h")]
    [InlineData("activity_type", """{"sport_collectif":3,"myTag":1}""", "{}", "0.25 0.75", "lundi 10 mars : My Tag 1 h, Sport collectif 3 h")]
    [InlineData("usage", "{}", """{"MyEnergy":2}""", "", "lundi 10 mars : rien")]
    [InlineData("tasks_completion", """{"due_total":3,"done_in_time":2.5}""", """{"due_total":5}""", "0.5 0.1",
        "lundi 10 mars 2/3 : Faites à temps 2,5, Pas faites à temps 0,5")]
    [InlineData("tasks_completion", """{"due_total":1,"done_in_time":4}""", "{}", "1", "lundi 10 mars 4/1 : Faites à temps 4")]
    [InlineData("feelings", """{"Sad":0}""", """{"Sad":-1}""", null, null)]
    public void A_bar_is_a_share_of_the_highest_and_says_what_it_holds(string name, string monday, string tuesday, string? heights, string? spoken)
    {
        Open();
        // The entry without a readable date and the bare number are skipped, so the first stack is
        // Monday. Its date is taken as written: converted to Paris time, 23:30 at -05:00 would
        // already be Tuesday.
        var bars = $$"""[{"bucket":"?"}, 7, {"bucket":"2025-03-10T23:30:00-05:00","values":{{monday}}}, {"bucket":"2025-03-11","values":{{tuesday}}}]""";
        var json = $$"""{"indicators":{"other":3, "{{name}}":{"period":"week","series_keys":[],"bars":{{bars}} } } }""";
        var summary = new WellnessSummary((Dictionary<string, object?>)JSON.Deserialize(json)!);

        var first = new IndicatorChart(summary.indicators[name], new UserTags()).stacks.FirstOrDefault();

        Assert.Equal(heights, first == null ? null : string.Join(" ", first.segments.Select(one => FormattableString.Invariant($"{one.height:0.###}"))));
        Assert.Equal(spoken, first?.spoken.Replace('\u00a0', ' '));
    }

    [AvaloniaTheory]
    [InlineData("feelings")]
    [InlineData("usage")]
    public void A_feeling_or_tool_has_a_colour_of_its_own_in_every_period(string name)
    {
        Open();
        string[] all = [.. name == "usage" ? MenuHomeViewAssets.tools.Select(tool => $"{tool}") : SpriteLabelAssets.emotions.list.Select(emotion => emotion.name)];

        var colors = ColorsOf(all);

        Assert.Distinct(colors);
        // Each key alone in a chart gets the colour it had among all the others, so the colour
        // hangs on the key and not on its position.
        Assert.Equal(colors, all.SelectMany(key => ColorsOf(key)));
        Assert.Single(ColorsOf("25")); // of a later version

        // Builds a chart with just these keys and returns their colours in the same order. Single
        // throws if a key has been dropped from the series.
        List<Color> ColorsOf(params string[] keys)
        {
            var values = string.Join(",", keys.Select(key => $"\"{key}\":1"));
            var json = $$"""{"indicators":{"{{name}}":{"period":"week","bars":[{"bucket":"2025-03-11","values":{ {{values}} } }] } } }""";
            var chart = new IndicatorChart(new WellnessSummary((Dictionary<string, object?>)JSON.Deserialize(json)!).indicators[name], new UserTags());
            return [.. keys.Select(key => chart.series.Single(series => series.key == key).color)];
        }
    }

    [AvaloniaTheory]
    [InlineData(WellnessPeriod.Day, "2 mars 2025 | 2 mars 2025", "March 2, 2025 | Mar 2, 2025")]
    [InlineData(WellnessPeriod.Week, "24 févr. – 2 mars 2025 | dim.", "Feb 24 – Mar 2, 2025 | Sun")]
    [InlineData(WellnessPeriod.Month, "Mars 2025 | 2", "March 2025 | 2")]
    [InlineData(WellnessPeriod.SixMonths, "oct. 2024 – mars 2025 | S9", "Oct 2024 – Mar 2025 | W9")]
    [InlineData(WellnessPeriod.Year, "2025 | mars", "2025 | Mar")]
    public void Periods_and_bars_are_dated_in_the_language_of_the_program(WellnessPeriod period, string french, string english)
    {
        Open();
        // A Sunday shows where the week begins: it closes the week of 24 February, week 9, instead
        // of opening a new one.
        var sunday = new DateTime(2025, 3, 2);
        Assert.Equal(french, Labels());
        L.SetLanguage(SystemLanguage.English);
        Assert.Equal(english, Labels());

        // Evaluated at each call, so the second call formats the same date in English.
        string Labels() => $"{MenuWidgetActivityReport.FormatPeriodRange(period, sunday)} | {IndicatorTexts.FormatBucketLabel(sunday, period.ToApiString())}";
    }
}
