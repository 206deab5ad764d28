/*
 * Saves an energy budget and checks that both the account and the day's report use it, or keep the
 * default of 20 points when it is refused.
 */
namespace Tovin.Backend.Tests;

public sealed class EnergyTests(PlainBackend plain)
{
    /// <summary>Yesterday an event took 8 points at noon.</summary>
    [Theory]
    [InlineData(10, 2, 204, 10, 12)]
    [InlineData(1, 30, 204, 1, 0)]
    [InlineData(0, 2, 400, 20, 24)]
    [InlineData(10, -1, 400, 20, 24)]
    public async Task Account_and_report_follow_the_saved_budget(int max, int threshold, int status, int savedMax, int hoursAbove)
    {
        var ida = await plain.Backend.AddAccountAsync();
        await ida.PlanAsync("Examen", "2025-03-11 10:00", 2, new { energy_planned_points = -8 });

        var answer = await ida.PatchAsync("/api/energy/settings", new
        {
            max_per_day = max,
            max_per_event = 8,
            threshold_per_day = threshold,
            threshold_per_week = 0,
            display_in_agenda = true,
            pause_reminders_per_day = 0,
        });

        Assert.Equal(status, (int)answer.Status);
        Assert.Equal(savedMax, (await ida.GetAsync("/api/me")).Body.GetProperty("energy_settings").GetProperty("max_per_day").GetInt32());
        // With 10 points, 8 are gone from 12:00, and the remaining 2 are not above a threshold of
        // 2, which leaves 12 hours. The default leaves 12 points, enough for all 24.
        Assert.Contains($"\"above\":{hoursAbove},", (await ida.GetAsync("/api/wellness/summary?date=2025-03-11&period=day")).Text);
    }
}
