/*
 * Checks how server answers for the garden are read and how three criterion weights are kept at a
 * total of 100. Answers go through Read into the record constructors. Weights go through Load into
 * a CriterionWeights, which Change then alters as a user would, by slider or by switch. The tests
 * hold fixed examples against the outcome, and one long random run checks only the rules that must
 * hold after any step.
 */
using Tovin.Wellbeing;

namespace Tovin.Tests.Wellbeing;

/// <summary>The garden's records and the arithmetic of its weights.</summary>
public class GardenScoringTests
{
    private static readonly string[] Keys = ["a", "b", "c"];

    /// <summary>
    /// Halves go to the even neighbour: 72.5 gives 72, but 73.5 gives 74. The stage is taken from
    /// the rounded percent, so 49.5 becomes 50 and already reaches stage 3, while 49.4 stays in
    /// stage 2.
    /// </summary>
    [Theory]
    [InlineData(72.5f, 72, 3)]
    [InlineData(73.5f, 74, 3)]
    [InlineData(74.6f, 75, 4)]
    [InlineData(49.5f, 50, 3)]
    [InlineData(49.4f, 49, 2)]
    [InlineData(25f, 25, 2)]
    [InlineData(24f, 24, 1)]
    [InlineData(120f, 100, 4)]
    [InlineData(-4f, 0, 1)]
    public void TheScoreIsRoundedAndChoosesTheStage(float note, int percent, int stage) =>
        Assert.Equal((percent, stage), (GardenState.ClampPercent(note), GardenStage.OfScore(GardenState.ClampPercent(note))));

    [Fact]
    public void OddAnswersAreReadWithinBounds()
    {
        var state = new GardenState(Read("""
            {"fountain_flow": 7, "elements": ["a", "", null, "b"], "breakdown": [3, {"criterion_key": "a"},
             {"criterion_key": "a", "score": 10}, {"criterion_key": "b", "score": 150}, {"criterion_key": "c", "score": -20}]}
            """));
        Assert.Equal(4, state.FountainFlow);
        Assert.Equal(["a", "b"], state.Elements);
        // The first entry for "a" has no score and wins over the later one with 10, hence null.
        // 150 and -20 are cut to the ends of the range, 1 and 0.
        Assert.Equal([null, 1, 0], Keys.Select(state.GetCriterionScoreRatio));

        var settings = new GardenSettings(Read("""{"scoring_window_days": 30, "criteria_weights": {"c": null, "a": 32.5, "b": 33.5}}"""));
        Assert.Equal((true, 14), (settings.Enabled, settings.ScoringWindowDays));
        // The values stand in the order of the JSON (c, a, b): null reads as 0, and 32.5 and 33.5
        // round to even numbers.
        Assert.Equal([0, 32, 34], settings.CriteriaWeights.Values);
        Assert.Equal("a", new CriterionCatalog(Read("""{"items": [1, {"key": "a"}]}""")).Criteria.Single().Key);
    }

    /// <summary>A step moves a slider ("a=80") or flips a switch ("a"). What is switched off stands in brackets.</summary>
    [Theory]
    [InlineData("50 50 50", "", "34 33 33")]
    [InlineData("70 0 0", "", "100 (50) (50)")]
    [InlineData("60 25 15", "a=80", "80 13 7")]
    [InlineData("60 25 15", "a=80 a=60", "60 26 14")]
    [InlineData("50 50 0", "a=100 a=40", "40 60 (50)")]
    [InlineData("100 0 0", "a=30", "100 (50) (50)")]
    [InlineData("100 0 0", "b", "67 33 (50)")]
    [InlineData("50 50 0", "a=100 b b", "67 33 (50)")]
    [InlineData("60 25 15", "a", "(60) 63 37")]
    public void WeightsAreShared(string loaded, string steps, string expected)
    {
        // A weight loaded as 0 is switched off and shows 50, the value it starts from when
        // switched on: "100 0 0" with b on shares 100:50, giving 67 and 33. A slider leaves its
        // rest to the others in their present proportion, so after a=80 left 13 and 7, a=60 shares
        // 40 as 26 and 14.
        var weights = Load(loaded);
        foreach (var step in steps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
            Change(weights, step[0] - 'a', step.Length > 1 ? int.Parse(step[2..]) : null);
        Assert.Equal(expected, string.Join(' ', weights.all.Select(one => one.IsEnabled ? $"{one.Priority}" : $"({one.Priority})")));
    }

    [Fact]
    public void WhateverIsDoneTheWeightsThatAreSentMake100()
    {
        var (weights, luck) = (Load("34 33 33"), new Random(1));
        for (var i = 0; i < 20_000; i++)
        {
            Change(weights, luck.Next(3), luck.Next(4) == 0 ? null : luck.Next(101));
            // A key without a weight of its own is sent as 0 and a null key is passed over. With
            // everything switched off, null is sent instead of a set of zeros.
            var sent = weights.ComputeWeightsForSave(["other", null, "b"]);
            Assert.Equal(weights.enabled.Count == 0 ? null : 100, sent?.Values.Sum());
            Assert.True(sent == null || sent["other"] == 0 && sent.Values.Min() >= 0);
        }
    }

    /// <summary>
    /// 70 % of 80 is 56, and b without a score adds 30 % of 50, which is 15. The switched-off c
    /// adds nothing.
    /// </summary>
    [Fact]
    public void ACriterionWithoutScoreCountsHalf() =>
        Assert.Equal(71, Load("70 30 0").ComputeLocalScore(new GardenState(Read("""{"breakdown": [{"criterion_key": "a", "score": 80}]}"""))));

    [Theory]
    [InlineData("Humeur (7 Jours) (dernier jour) ", "Humeur")]
    [InlineData("Humeur (7 jours) en moyenne", "Humeur (7 jours) en moyenne")]
    [InlineData("Humeur (moyenne)", "Humeur (moyenne)")]
    public void TheDaysThatAServerNamesAreLeftOut(string text, string expected) => Assert.Equal(expected, CriterionLabels.StripDurationSuffix(text));

    private static Dictionary<string, object?> Read(string json) => (Dictionary<string, object?>)JSON.Deserialize(json)!;

    private static CriterionWeights Load(string weights) =>
        new(Keys, new GardenSettings(null) { CriteriaWeights = new(Keys.Zip(weights.Split(' ').Select(int.Parse), KeyValuePair.Create)) });

    /// <summary>
    /// The new value must be set before the rebalancing call, which works from the state it finds.
    /// A null percent means the switch.
    /// </summary>
    private static void Change(CriterionWeights weights, int index, int? percent)
    {
        var one = weights.all[index];
        if (percent == null)
        {
            one.IsEnabled = !one.IsEnabled;
            weights.RebalanceAfterToggle();
        }
        else
        {
            one.Priority = percent.Value;
            weights.RebalanceAfterSlider(one);
        }
    }
}
