/*
 * Tests the wellness report: which bars a period has, on which day something counts, and what each
 * indicator adds up. GetAsync fetches the indicators as the user in _ida and in the zone in _zone,
 * both of which a test may change between calls. DescribeAsync reduces one indicator to its bars
 * with values, for example "03-10 above 20 below 4". Many expectations depend on the fixed
 * present, since what lies after 10:30 on 12 March is still to come.
 */
using System.Net;
using System.Text.Json;

namespace Tovin.Backend.Tests;

/// <summary>The report. Now is Wednesday 2025-03-12 10:30.</summary>
public sealed class SummaryTests(PlainBackend plain, SampleBackend samples) : IAsyncLifetime
{
    private TestCaller _ida = null!;
    /// <summary>
    /// While this is null, no Time-Zone header is sent.
    /// </summary>
    private string? _zone;

    public async ValueTask InitializeAsync() => _ida = await plain.Backend.AddAccountAsync();

    public ValueTask DisposeAsync() => ValueTask.CompletedTask;

    /// <summary>
    /// Half-years run from October to March and from April to September, in weekly bars that belong
    /// where their Monday lies. So the one around 4 March 2025 starts on 7 October, the first
    /// Monday of that month, and its 26th week on 31 March, although that week reaches into April.
    /// </summary>
    [Theory]
    [InlineData("day", 1, "2025-03-04", "2025-03-04")]
    [InlineData("week", 7, "2025-03-03", "2025-03-09")]
    [InlineData("month", 31, "2025-03-01", "2025-03-31")]
    [InlineData("6months", 26, "2024-10-07", "2025-03-31")]
    [InlineData("year", 12, "2025-01-01", "2025-12-01")]
    public async Task Every_period_has_its_bars_and_the_samples_fill_all_six(string period, int count, string first, string last)
    {
        // Replaces the empty account from InitializeAsync, because only the sample data fills all
        // the indicators.
        _ida = await samples.Backend.SignInAsync("lea");

        var indicators = await GetAsync($"date=2025-03-04&period={period}");

        Assert.Equal(["activity_type", "activity_quality", "feelings", "energy", "usage", "tasks_completion"],
            indicators.EnumerateObject().Select(one => one.Name));
        foreach (var indicator in indicators.EnumerateObject())
        {
            var buckets = indicator.Value.GetProperty("bars").EnumerateArray().Select(bar => bar.GetProperty("bucket").GetString()).ToList();
            Assert.Equal((count, first + "T00:00:00", last + "T00:00:00"), (buckets.Count, buckets[0], buckets[^1]));
            Assert.True(indicator.Value.GetProperty("series_keys").GetArrayLength() > 0, indicator.Name);
        }
    }

    [Fact]
    public async Task Pages_of_six_months_join_without_a_gap()
    {
        var weeks = new List<DateTime>();
        // One date from each of four half-years in a row, so the last week of a page must be
        // followed directly by the first of the next.
        foreach (var date in new[] { "2023-09-30", "2024-03-01", "2024-09-15", "2025-03-31" })
            weeks.AddRange((await GetAsync($"date={date}&period=6months")).GetProperty("usage").GetProperty("bars").EnumerateArray().Select(bar => bar.GetProperty("bucket").GetDateTime()));

        Assert.All(weeks.Zip(weeks.Skip(1)), pair => Assert.Equal(7, (pair.Second - pair.First).TotalDays));
    }

    /// <summary>On Guadeloupe it is five hours earlier than in France.</summary>
    [Fact]
    public async Task Days_are_those_of_the_zone_that_the_call_names()
    {
        // At 03:00 in France it is still 22:00 on 10 March in Guadeloupe, so this entry changes
        // its day with the zone while the one at 15:00 does not.
        await _ida.FeelAsync("2025-03-11 03:00", "Sad");
        await _ida.FeelAsync("2025-03-11 15:00", "Happy");
        await _ida.PlanAsync("Night", "2025-03-11 02:00", 1, new { energy_planned_points = -16 });
        // Events for the whole day belong to their date in any zone. They give it a bar, but their
        // points lower none of its hours: otherwise 16 points would show on 10 March.
        await _ida.PlanAsync("Whole day", "2025-03-10 00:00", 24, new { energy_planned_points = -16 }, allDay: true);
        await _ida.PlanAsync("Whole day", "2025-03-11 00:00", 24, new { energy_planned_points = -1 }, allDay: true);
        Assert.Equal("03-11 Happy 1 Sad 1", await DescribeAsync("feelings"));

        _zone = "America/Guadeloupe";

        Assert.Equal("03-10 Sad 1, 03-11 Happy 1", await DescribeAsync("feelings"));
        // The night event ends at 22:00 on 10 March there, so 22 hours are above and 2 below. The
        // next day starts with a full budget again.
        Assert.Equal("03-10 above 22 below 2, 03-11 above 24 below 0", await DescribeAsync("energy"));
        // Here the same event ends at 13:00 on 11 March, which leaves 13 hours above and 11 below.
        _zone = "Pacific/Noumea";
        Assert.Equal("03-10 above 24 below 0, 03-11 above 13 below 11", await DescribeAsync("energy"));
    }

    [Fact]
    public async Task Hours_of_past_events_go_to_their_tags_or_categories()
    {
        var category = (await _ida.PostAsync("/api/tags/categories", new { name = "Études", description = "" }).SucceedsAsync()).GetProperty("id");
        var (course, revision) = (await AddTagAsync("Cours"), await AddTagAsync("Révisions"));
        // The calendar is not read before the report, so the repetitions must count without that.
        // Today's runs until 11:00 and is not over yet, so only two of them do.
        await _ida.PlanAsync("Each day, never looked at", "2025-03-10 10:00", 1, new { tags = new[] { course } }, new { frequency = "DAILY" });
        await _ida.PlanAsync("Shared", "2025-03-10 14:00", 3, new { tags = new[] { course, revision } });
        await _ida.PlanAsync("Just after midnight", "2025-03-11 00:15", 0.5);
        await _ida.PlanAsync("All day", "2025-03-10 00:00", 24, allDay: true);
        var deleted = await _ida.PlanAsync("Deleted", "2025-03-11 16:00", 1, recurrence: new { frequency = "WEEKLY" });
        await _ida.DeleteAsync($"/api/calendar/events/{deleted}?scope=single").SucceedsAsync();

        // The three shared hours are split evenly: 1 + 1.5 for Cours and 1.5 for Révisions. The
        // whole-day event and the deleted occurrence add no hours.
        Assert.Equal("03-10 Cours 2.5 Révisions 1.5, 03-11 Cours 1 uncategorized 0.5", await DescribeAsync("activity_type"));
        // The period is pasted into the query as it is, so a further parameter can ride along.
        // Both tags are in Études: two daily hours and three shared ones make 5.
        Assert.Equal("03-01 Études 5 uncategorized 0.5", await DescribeAsync("activity_type", "year&activity_grouping=category"));

        async Task<string> AddTagAsync(string label) =>
            (await _ida.PostAsync("/api/tags", new { label, color = "#336699", energy_points = 0, category_id = category }).SucceedsAsync())
                .GetProperty("id").ToString();
    }

    [Fact]
    public async Task Rating_an_event_moves_quality_and_energy()
    {
        var exam = await _ida.PlanAsync("Examen", "2025-03-10 08:00", 2.5, new { energy_planned_points = -3 });
        await _ida.PlanAsync("Sieste", "2025-03-10 14:00", 1, new { energy_planned_points = 1 });
        await _ida.PlanAsync("Without energy", "2025-03-11 14:00", 1);
        await _ida.PlanAsync("This morning", "2025-03-12 08:00", 1, new { energy_planned_points = -16 });
        await _ida.PlanAsync("Tomorrow", "2025-03-13 08:00", 1, new { energy_planned_points = -16, extra = new { thumb = "up" } });
        // This morning's event leaves 4 of 20 points from 9:00, so 9 hours are above and the 1.5
        // until now below. Tomorrow's does not count yet, and an event without energy gives no
        // bar.
        Assert.Equal("03-10 above 24 below 0, 03-12 above 9 below 1.5", await DescribeAsync("energy"));

        // The rating replaces the planned -3. From 11:00, the first full hour after the exam, 20 -
        // 15 = 5 points are left, which is not above the threshold; the nap's 1 point lifts them
        // over it at 15:00.
        await _ida.PatchAsync($"/api/calendar/events/{exam}", new { annotation = new { energy_points = -15, extra = new { thumb = "down" } } }).SucceedsAsync();

        Assert.Equal("03-10 above 20 below 4, 03-12 above 9 below 1.5", await DescribeAsync("energy")); // at the threshold from 11 to 15
        Assert.Equal("03-10 down 1", await DescribeAsync("activity_quality"));
    }

    [Fact]
    public async Task A_day_of_use_carries_the_last_emotions_on()
    {
        await _ida.FeelAsync("2025-02-20 09:00", "Tired");
        await _ida.UseAsync("2025-03-01 09:00", "WIDGET_OPENED", new { feature = "TimeTimer" });
        await _ida.FeelAsync("2025-03-03 09:00", "Sad;Tense");
        await _ida.FeelAsync("2025-03-03 18:00", "Happy;Tense");
        await _ida.UseAsync("2025-03-05 09:00", "WIDGET_OPENED", new { feature = "MyGarden" });
        await _ida.UseAsync("2025-03-05 10:00", "WIDGET_OPENED", new { feature = "MyGarden" });
        await _ida.UseAsync("2025-03-05 10:01", "WIDGET_CLOSED", new { feature = "MyGarden" });
        await _ida.FeelAsync("2025-03-07 09:00", "None");
        await _ida.UseAsync("2025-03-08 09:00", "WIDGET_OPENED", new { feature = 3 });
        await _ida.UseAsync("2025-03-09 09:00", "EMOTION", new { value = new[] { "junk" } });
        await _ida.FeelAsync("2025-03-20 09:00", "Happy");

        // On 1 March the user only opened something, so Tired is carried over from February. On 3
        // March Tense counts once although it was entered twice, and 5 March repeats only the last
        // entry, without Sad. None, the unreadable value and the future entry give no bars.
        Assert.Equal("03-01 Tired 1, 03-03 Happy 1 Sad 1 Tense 1, 03-05 Happy 1 Tense 1", await DescribeAsync("feelings", "month"));
        // Only openings count, and a feature that is not text is left out.
        Assert.Equal("03-01 MyGarden 2 TimeTimer 1", await DescribeAsync("usage", "year"));
    }

    [Fact]
    public async Task A_tick_counts_at_once_and_an_open_task_when_its_event_is_over()
    {
        await _ida.AddTasksAsync(await _ida.PlanAsync("Over", "2025-03-10 10:00", 1), tasks: 3, ticked: 1);
        await _ida.AddTasksAsync(await _ida.PlanAsync("Whole day", "2025-03-11 00:00", 24, allDay: true), tasks: 2, ticked: 1);
        await _ida.AddTasksAsync(await _ida.PlanAsync("Tonight", "2025-03-12 18:00", 1), tasks: 3, ticked: 2);
        await _ida.AddTasksAsync(await _ida.PlanAsync("Friday", "2025-03-14 18:00", 1), tasks: 2, ticked: 0);
        await _ida.AddTasksAsync(null, tasks: 1, ticked: 1);

        // The ticks are made today, too late for events that are over, so their tasks are due but
        // not done in time. Tonight's two ticks count already, while its open task and Friday's
        // are not due. The list without an event does not appear.
        Assert.Equal("03-10 due_total 3 done_in_time 0, 03-11 due_total 2 done_in_time 0, 03-12 due_total 2 done_in_time 2", await DescribeAsync("tasks_completion"));
        _zone = "Pacific/Tahiti"; // where the day before has half an hour left
        // It is 23:30 on 11 March there, so the whole-day event still runs: its tick is in time
        // and its open task not yet due. The event called Over falls on 9 March, before this week.
        Assert.Equal("03-11 due_total 1 done_in_time 1, 03-12 due_total 2 done_in_time 2", await DescribeAsync("tasks_completion"));
    }

    [Fact]
    public async Task Consent_is_merged_and_holds_for_one_user_only()
    {
        await _ida.WithdrawAsync("energy", "usage");
        await _ida.WithdrawAsync("energy", "feelings");
        await _ida.PatchAsync("/api/wellness/consent", new { usage = true }).SucceedsAsync();
        // One unknown name refuses the whole request, so energy must stay withdrawn as well.
        Assert.Equal(HttpStatusCode.BadRequest, (await _ida.PatchAsync("/api/wellness/consent", new { energy = true, sleep = false })).Status);

        var consent = await _ida.GetAsync("/api/wellness/consent").SucceedsAsync();
        Assert.Equal(["feelings", "energy"], consent.EnumerateObject().Where(one => !one.Value.GetBoolean()).Select(one => one.Name));
        // Withdrawn indicators are missing from the report altogether, not merely empty.
        Assert.Equal(["activity_type", "activity_quality", "usage", "tasks_completion"],
            (await GetAsync("date=2025-03-12&period=week")).EnumerateObject().Select(one => one.Name));
        Assert.DoesNotContain("false", (await (await plain.Backend.AddAccountAsync()).GetAsync("/api/wellness/consent")).Text);
    }

    /// <summary>
    /// Names are matched with their case, so Week is refused. The last two dates are valid
    /// themselves, but their periods would reach beyond what a DateTime can hold.
    /// </summary>
    [Theory]
    [InlineData("period=week")]
    [InlineData("date=2025-03-12&period=Week")]
    [InlineData("date=2025-03-12&period=week&activity_grouping=colour")]
    [InlineData("date=0001-01-01&period=6months")]
    [InlineData("date=9999-12-31&period=week")]
    public async Task Junk_is_refused(string query) =>
        Assert.Equal(HttpStatusCode.BadRequest, (await _ida.GetAsync("/api/wellness/summary?" + query)).Status);

    /// <summary>
    /// Builds the request by hand because of the optional Time-Zone header, and therefore has to
    /// add the user's token itself.
    /// </summary>
    private async Task<JsonElement> GetAsync(string query)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, "/api/wellness/summary?" + query);
        request.Headers.Authorization = new("Bearer", _ida.SignIn.GetProperty("token").GetString());
        if (_zone is not null)
            request.Headers.Add("Time-Zone", _zone);
        return (await _ida.SendAsync(request).SucceedsAsync()).GetProperty("indicators");
    }

    /// <summary>The bars that have values, these in the order of the series.</summary>
    private async Task<string> DescribeAsync(string name, string period = "week")
    {
        var indicator = (await GetAsync($"date=2025-03-12&period={period}")).GetProperty(name);
        var keys = indicator.GetProperty("series_keys").Deserialize<List<string>>()!;
        // The range 5..10 cuts "03-10" out of "2025-03-10T00:00:00". Values are sorted by their
        // place in series_keys, so a test checks that order too; a name missing there would get -1
        // and come first.
        return string.Join(", ", indicator.GetProperty("bars").EnumerateArray()
            .Select(bar => (Day: bar.GetProperty("bucket").GetString()![5..10],
                Values: bar.GetProperty("values").EnumerateObject().OrderBy(one => keys.IndexOf(one.Name))))
            .Where(bar => bar.Values.Any())
            .Select(bar => bar.Day + string.Concat(bar.Values.Select(one => $" {one.Name} {one.Value}"))));
    }
}
