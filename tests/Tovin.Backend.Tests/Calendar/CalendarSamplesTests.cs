/*
 * Checks the calendar that the sample data fills, the personal feed that other calendar programs
 * read, and a timetable added as a source. Each test starts its own backend, because it needs its
 * own settings, clock or sample data. Dates are compared as distances from today, so the same
 * expectations hold for any day of first start.
 */
using System.Globalization;
using System.Net;
using System.Text.Json;
using Microsoft.Extensions.Time.Testing;

namespace Tovin.Backend.Tests;

public class CalendarSamplesTests
{
    /// <summary>The sample data counts from the day of the first start, whatever day that is.</summary>
    [Theory]
    [InlineData("2025-03-12T09:30:00Z")]
    [InlineData("2028-02-29T12:00:00Z")]
    [InlineData("2026-12-31T23:30:00Z")] // already the new year in France
    [InlineData("2025-03-30T01:30:00Z")]
    [InlineData("2025-10-26T00:30:00Z")]
    public async Task Calendar_of_Lea_is_full_on_any_day(string now)
    {
        var time = new FakeTimeProvider(DateTimeOffset.Parse(now, CultureInfo.InvariantCulture));
        // Today is the day by the backend's own reckoning, which near midnight can differ from the
        // UTC date.
        var today = Days.Of(time.GetUtcNow().UtcDateTime);
        await using var backend = await TestBackend.StartAsync(settings => settings with { SampleData = true, Time = time });
        var lea = await backend.SignInAsync("lea");

        var events = (await lea.GetAsync($"/api/calendar/events?from={today.AddDays(-14):yyyy-MM-dd}&to={today.AddDays(14):yyyy-MM-dd}")).Body.EnumerateArray().ToList();

        // Maps each title to its distances in days from today: 0 is today, 1 tomorrow.
        var titles = events.ToLookup(item => item.GetProperty("title").GetString()!, DayOf);
        Assert.Equal([0], titles["Déjeuner avec Hugo"]);
        Assert.Equal([1], titles["Rendez-vous médecin"]);
        Assert.Equal([9], titles["Examen de statistiques"]);
        // These are ranges because about four weeks hold a given weekday four or five times,
        // depending on today.
        Assert.InRange(titles["Promenade"].Count(), 19, 23);
        Assert.InRange(titles["CM Neurosciences"].Count() + titles["CM Neurosciences (avec Hugo)"].Count(), 4, 5);
        Assert.InRange(events.Count(item => item.GetProperty("annotation").ToString().Contains("\"thumb\"")), 10, 40);
        Assert.Single(events, item => item.GetProperty("annotation").ToString().Contains("avec Hugo"));
        // Grouping keeps the order of the sorted events, so each day is walked from morning to
        // evening.
        foreach (var day in events.OrderBy(StartOf).GroupBy(DayOf))
        {
            // A running total that starts anew each day and may not rise above zero: -3 then +2
            // passes at -1, but +2 as the first event of a day fails.
            var spent = 0;
            Assert.All(day, item => Assert.True((spent += EnergyOf(item)) <= 0, $"More energy than a day has, after {item.GetProperty("title")}"));
        }

        // Day numbers run on across the ends of months and years, so 1 January is one day after 31
        // December.
        int DayOf(JsonElement item) => Days.Of(StartOf(item)).DayNumber - today.DayNumber;
        static DateTime StartOf(JsonElement item) => item.GetProperty("start").GetDateTime();
        // An event without an annotation has JSON null there and counts as zero.
        static int EnergyOf(JsonElement item) =>
            item.GetProperty("annotation") is { ValueKind: JsonValueKind.Object } annotation ? annotation.GetProperty("energy_planned_points").GetInt32() : 0;
    }

    [Fact]
    public async Task Personal_feed_shows_what_its_owner_sees_until_its_address_changes()
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { SampleData = true });
        var lea = await backend.SignInAsync("lea");
        var address = (await lea.GetAsync("/api/calendar/feed")).Body;
        var url = address.GetProperty("url").GetString()!;
        // Asking twice gives the same address, so subscriptions keep working. Cutting four
        // characters removes "http" and leaves "://" and the rest to follow "webcal".
        Assert.Equal((url, "webcal" + url[4..]), ((await lea.GetAsync("/api/calendar/feed")).Body.GetProperty("url").GetString(), address.GetProperty("webcal_url").GetString()));

        // Fetched without Lea's sign-in, as a calendar program would do it: the address alone
        // opens the feed.
        var feed = FeedFile.Read((await backend.Anybody.GetAsync(url)).Text, Days.Zone, backend.Time.GetUtcNow().UtcDateTime, TestContext.Current.CancellationToken);

        Assert.Single(feed.Events, item => item.Words.Title!.EndsWith(" (avec Hugo)"));
        Assert.Single(feed.Events, item => item.Words.Title == "Anniversaire d’Inès" && item.Times.AllDay);
        Assert.NotEqual(url, (await lea.PostAsync("/api/calendar/feed/rotate", new { })).Body.GetProperty("url").GetString());
        Assert.Equal(HttpStatusCode.NotFound, (await backend.Anybody.GetAsync(url)).Status);
    }

    /// <summary>Two are served at a time, and these two take nothing.</summary>
    [Fact]
    public async Task Stuck_readers_of_a_personal_feed_give_way_to_the_next()
    {
        await using var backend = await TestBackend.StartAsync();
        var ida = await backend.AddAccountAsync();
        // Two endless daily series with 20,000 characters in each description make a feed too long
        // to be sent off while nobody reads it.
        var (start, description) = (backend.Time.GetUtcNow(), new string('a', 20_000));
        for (var number = 0; number < 2; number++)
            await ida.PostAsync("/api/calendar/events", new { title = "Cours", description, start, end = start, recurrence = new { frequency = "DAILY" } }).OkAsync();
        var url = (await ida.GetAsync("/api/calendar/feed").OkAsync()).Word("url")!;
        using var client = new HttpClient();
        // Returning once the headers are in leaves the body unread, so this reader and the next
        // keep their places occupied.
        using var first = await client.GetAsync(url, HttpCompletionOption.ResponseHeadersRead, TestContext.Current.CancellationToken);
        using var second = await client.GetAsync(url, HttpCompletionOption.ResponseHeadersRead, TestContext.Current.CancellationToken);

        // Not awaited yet, because it can finish only after the clock has moved.
        var next = backend.Anybody.GetAsync(url);
        backend.Time.Advance(TimeSpan.FromMinutes(1));

        // The closing line proves that the third reader got the whole calendar and not a part of
        // it.
        Assert.EndsWith("END:VCALENDAR\r\n", (await next.WaitAsync(TestBackend.Patience, TestContext.Current.CancellationToken)).Text);
        // The first stuck reader was cut off, so reading on fails instead of giving a short
        // calendar that looks complete.
        await Assert.ThrowsAsync<HttpRequestException>(() => first.Content.ReadAsStringAsync(TestContext.Current.CancellationToken));
    }

    [Fact]
    public async Task Timetable_of_a_student_number_is_a_source_like_any_other()
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { SampleData = true });
        var hugo = await backend.SignInAsync("hugo");
        var template = (await backend.Anybody.GetAsync("/startup")).Body.GetProperty("mobile").GetProperty("ade_project_id").GetString()!;
        // The first date must be filled in together with its name, as the last replacement puts
        // the end date into every placeholder that remains.
        var url = template.Replace("<RESOURCE_ID>", "21900001").Replace("firstDate=<YYYY-MM-DD>", "firstDate=2024-08-01").Replace("<YYYY-MM-DD>", "2025-09-01");
        Assert.Contains("CM Neurosciences", (await backend.Anybody.GetAsync(url)).Text);

        var answer = await hugo.PostAsync("/api/calendar/sources/ics", new { display_name = "Emploi du temps", url });

        Assert.Equal(HttpStatusCode.OK, answer.Status);
        Assert.Equal(5, (await hugo.GetAsync("/api/calendar/events?from=2025-03-11&to=2025-03-16")).Body.GetArrayLength() - 1); // the Monday after comes along
    }
}
