/*
 * Tests how the garden turns energy, emotions and finished tasks into a weighted score, and how
 * that score drives its look, animals and fountain. The tests create a user's doings with the
 * helpers in Doings, save weights and window through SaveAsync, and compare the state as one line
 * from DescribeAsync. One test needs no backend: it sets GardenScore against the arithmetic of the
 * settings screen.
 */
using System.Net;
using System.Text.Json;

namespace Tovin.Backend.Tests;

/// <summary>The garden's score and settings. Now is Wednesday 2025-03-12 10:30.</summary>
public sealed class GardenTests(PlainBackend plain) : IAsyncLifetime
{
    private const string Settings = "/api/wellness/garden/settings";

    private TestCaller _ida = null!;

    public async ValueTask InitializeAsync() => _ida = await plain.Backend.AddAccountAsync();

    public ValueTask DisposeAsync() => ValueTask.CompletedTask;

    [Fact]
    public async Task Score_follows_doings_weights_window_and_consent()
    {
        Assert.Equal("50 normal, of - - -, 0 animals, flow 0", await DescribeAsync());

        await _ida.PlanAsync("Examen", "2025-03-11 10:00", 2, new { energy_planned_points = -16 });
        await _ida.FeelAsync("2025-03-05 09:00", "Sad"); // one day too early
        await _ida.FeelAsync("2025-03-06 09:00", "Happy;Tired;Stressed");
        await _ida.FeelAsync("2025-03-12 09:00", "Happy");
        await _ida.AddTasksAsync(await _ida.PlanAsync("Over", "2025-03-10 10:00", 1), tasks: 1, ticked: 0);
        await _ida.AddTasksAsync(await _ida.PlanAsync("Tonight", "2025-03-12 18:00", 1), tasks: 3, ticked: 3);
        // Energy is 50 because yesterday was above the threshold for 12 of 24 hours, and tasks are
        // 75 because 3 of 4 are done. With the default weights this makes 0.34 * 50 + 0.33 *
        // 66.667 + 0.33 * 75 = 63.75.
        Assert.Equal("63.75 normal, of 50 66.667 75, 0 animals, flow 3", await DescribeAsync());

        // A window of one day leaves only today, with its one happy entry and three ticked tasks.
        // Energy has weight 0 and therefore shows no score.
        await SaveAsync(0, 80, 20, days: 1).SucceedsAsync();
        Assert.Equal("100 lush, of - 100 100, 1 animals, flow 4", await DescribeAsync());

        // With these two withdrawn and energy weighing nothing, no criterion is left, and the
        // garden returns to the 50 of a new account.
        await _ida.WithdrawAsync("feelings", "tasks_completion");
        Assert.Equal("50 normal, of - - -, 0 animals, flow 0", await DescribeAsync());
    }

    [Theory]
    [InlineData(3, 3, 72)]
    [InlineData(20, 8, 14 * 24)]
    public async Task Animals_come_with_good_days_in_a_row(int days, int animals, int hours)
    {
        // All weight on emotions and a window of one day let each day be judged by its own entry
        // alone.
        await SaveAsync(0, 100, 0, days: 1).SucceedsAsync();
        // The one neutral day ends the row, and the days before it are good again, so counting
        // must stop there. Three good days give 3 animals and 72 hours, but twenty give only 8
        // animals and 336 hours.
        for (var back = 0; back <= 21; back++)
            await _ida.FeelAsync($"{new DateOnly(2025, 3, 12).AddDays(-back):yyyy-MM-dd} 09:00", back == days ? "Neutral" : "Happy;Average");

        var state = await _ida.GetAsync("/api/wellness/garden/state").SucceedsAsync();

        Assert.Equal((animals, hours), (state.GetProperty("animals").GetInt32(), state.GetProperty("stage4_hours").GetInt32()));
    }

    /// <summary>The settings screen adds in single precision, the garden rounds the number that has travelled.</summary>
    [Fact]
    public void Score_is_the_previewed_one_whatever_the_weights()
    {
        double[] scores = [100, 25, 66.667];
        for (var first = 0; first <= 100; first++)
        {
            for (var second = 0; first + second <= 100; second++)
            {
                int[] weights = [first, second, 100 - first - second];
                // Casts and order of operations are part of the test, since regrouping them can
                // change the last bits and tip a half the other way. Weights of 50, 50 and 0 give
                // 62.5, which MathF.Round takes to the even 62.
                var preview = scores.Zip(weights).Aggregate(0f, (total, one) => total + ((float)one.First * (one.Second / 100f)));

                // The note goes through the same JSON options as an answer and is read back as a
                // float, so loss on the way is included.
                var sent = JsonSerializer.Serialize(
                    new GardenScore([.. scores.Zip(weights, (score, weight) => new GardenShare("", score, weight))]).Note, Json.Options);

                Assert.Equal(MathF.Round(preview), MathF.Round(JsonSerializer.Deserialize<float>(sent)));
            }
        }
    }

    /// <summary>
    /// Each case breaks one rule: a sum of 99, a weight outside 0 to 100, a window of 0 or 15 days,
    /// an unknown criterion. The two int.MaxValue and 102 add up to exactly 100 when a 32-bit sum
    /// overflows, so the sum alone must not decide.
    /// </summary>
    [Theory]
    [InlineData(50, 30, 19, 7)]
    [InlineData(110, -10, 0, 7)]
    [InlineData(int.MaxValue, int.MaxValue, 102, 7)]
    [InlineData(50, 50, 0, 0)]
    [InlineData(50, 50, 0, 15)]
    [InlineData(50, 30, 20, 7, "sleep.hours")]
    public async Task Settings_that_do_not_add_up_change_nothing(int energy, int emotions, int third, int days, string thirdKey = "tasks.completion_ratio")
    {
        Assert.Equal(HttpStatusCode.BadRequest, (await SaveAsync(energy, emotions, third, days, thirdKey)).Status);

        Assert.Equal(
            """{"enabled":true,"criteria_weights":{"energy.time_above_threshold":34,"emotions.average":33,"tasks.completion_ratio":33},"scoring_window_days":7}""",
            (await _ida.GetAsync(Settings)).Text);
    }

    /// <summary>
    /// Returns the answer unchecked, so that a caller can either chain SucceedsAsync or look at a
    /// refusal. thirdKey replaces the tasks criterion instead of adding a fourth.
    /// </summary>
    private Task<TestAnswer> SaveAsync(int energy, int emotions, int third, int days, string thirdKey = "tasks.completion_ratio") =>
        _ida.PutAsync(Settings, new
        {
            enabled = true,
            criteria_weights = new Dictionary<string, int> { ["emotions.average"] = emotions, ["energy.time_above_threshold"] = energy, [thirdKey] = third },
            scoring_window_days = days,
        });

    private async Task<string> DescribeAsync()
    {
        var state = await _ida.GetAsync("/api/wellness/garden/state").SucceedsAsync();
        // The raw text is needed because a JSON null would otherwise print as nothing; here it
        // becomes a dash.
        var scores = state.GetProperty("breakdown").EnumerateArray().Select(share => share.GetProperty("score").GetRawText().Replace("null", "-"));
        return $"{state.GetProperty("score_note")} {state.GetProperty("visual_state")}, of {string.Join(' ', scores)}, "
            + $"{state.GetProperty("animals")} animals, flow {state.GetProperty("fountain_flow")}";
    }
}
