/*
 * Checks through the HTTP API how a person's own events are created, repeated, changed, deleted,
 * annotated and refused. The cases share one backend, but each gets a new account in _ida, so a
 * calendar starts empty. Most cases follow one path: Event builds the body from Paris clock times,
 * a change is sent with a scope, and GetAsync reads the period again. The result is then written
 * as one line of text, so a single comparison covers dates, order, titles and ids. AddMondaysAsync
 * prepares the series that many of the changes start from.
 */
using System.Globalization;
using System.Net;
using System.Text.Json;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend.Tests;

/// <summary>Own events, single and repeating. Times in the cases are those that the clocks show.</summary>
public sealed class EventTests(PlainBackend plain) : IAsyncLifetime
{
    private readonly TestBackend _backend = plain.Backend;
    /// <summary>
    /// Set by InitializeAsync, which xUnit awaits before each case, on a new instance of the class.
    /// </summary>
    private TestCaller _ida = null!;

    public async ValueTask InitializeAsync() => _ida = await _backend.AddAccountAsync();

    /// <summary>
    /// Nothing to release here, since the backend belongs to the shared fixture.
    /// </summary>
    public ValueTask DisposeAsync() => ValueTask.CompletedTask;

    /// <summary>
    /// Expected is a list of "day start-end", with the end's day added if it differs. On 30 March
    /// 2025 clocks in Paris jump from 02:00 to 03:00, so a daily 02:30 shows as 03:30 that day and
    /// is back at 02:30 the next. A yearly 29 February is left out in 2025 and returns in 2028. For
    /// whole days the last one is included: 29 to 30 March ends on the 31st at 00:00, and the hours
    /// given are ignored.
    /// </summary>
    [Theory]
    [InlineData("2025-03-28 10:00", "2025-03-28 11:00", false, "DAILY", "2025-03-28", "2025-03-31", "28 10:00-11:00, 29 10:00-11:00, 30 10:00-11:00, 31 10:00-11:00")] // summer time begins
    [InlineData("2025-03-29 02:30", "2025-03-29 02:45", false, "DAILY", "2025-03-29", "2025-03-31", "29 02:30-02:45, 30 03:30-03:45, 31 02:30-02:45")] // an hour that is skipped
    [InlineData("2027-03-27 02:00", "2027-03-27 03:00", false, "DAILY", "2027-03-27", "2027-03-28", "27 02:00-03:00, 28 03:00-04:00")] // and keeps its length
    [InlineData("2025-10-25 22:00", "2025-10-26 06:00", false, "DAILY", "2025-10-25", "2025-10-26", "25 22:00-26 06:00, 26 22:00-27 06:00")] // a longer night
    [InlineData("2024-12-31 22:00", "2025-01-01 02:00", false, "YEARLY", "2025-12-30", "2026-01-01", "31 22:00-01 02:00")]
    [InlineData("2024-02-29 08:00", "2024-02-29 09:00", false, "YEARLY", "2025-02-27", "2025-03-02", "")]
    [InlineData("2024-02-29 08:00", "2024-02-29 09:00", false, "YEARLY", "2028-02-28", "2028-03-01", "29 08:00-09:00")]
    [InlineData("2025-03-29 09:15", "2025-03-30 18:00", true, null, "2025-03-29", "2025-03-29", "29 00:00-31 00:00")] // whole days, one of them short
    [InlineData("2025-03-12 00:00", "2025-03-12 00:00", true, null, "2025-03-12", "2025-03-12", "12 00:00-13 00:00")]
    [InlineData("2025-03-12 00:00", "2025-03-13 00:00", true, "MONTHLY", "2035-03-10", "2035-03-14", "12 00:00-13 00:00")]
    public async Task Event_is_on_these_days(string start, string end, bool allDay, string? frequency, string from, string to, string expected)
    {
        var answer = await _ida.PostAsync("/api/calendar/events", Event("Cours", start, end, allDay, frequency is null ? null : new { frequency }));

        Assert.Equal(HttpStatusCode.OK, answer.Status);
        var (first, last) = (DateTime.Parse(from, CultureInfo.InvariantCulture), DateTime.Parse(to, CultureInfo.InvariantCulture));
        // The answer may also hold events that start outside the period, such as one on the day
        // after, so they are dropped before comparing.
        var events = (await GetAsync(from, to)).Where(item => Clock(item, "start").Date >= first && Clock(item, "start").Date <= last);
        // Joined in the order of the answer, so wrong sorting fails as well.
        Assert.Equal(expected, string.Join(", ", events.Select(item =>
        {
            var (starts, ends) = (Clock(item, "start"), Clock(item, "end"));
            return $"{starts:dd HH:mm}-{(starts.Date == ends.Date ? "" : $"{ends:dd} ")}{ends:HH:mm}";
        })));
    }

    /// <summary>
    /// Events are found by the time they cover, not by their start alone. The last case repeats
    /// yearly from 2 May to 31 August, so the occurrence that began in May 2025 must still be found
    /// on 30 August.
    /// </summary>
    [Theory]
    [InlineData("2025-07-01 08:00", "2025-08-31 20:00", "2025-08-15", 1)]
    [InlineData("2025-07-01 08:00", "2025-08-31 20:00", "2025-09-02", 0)]
    [InlineData("2025-08-11 08:00", "2025-08-11 20:00", "2025-08-15", 0)]
    [InlineData("2023-09-01 08:00", "2026-06-30 20:00", "2026-06-15", 1)]
    [InlineData("2023-05-02 08:00", "2023-08-31 20:00", "2025-08-30", 1, "YEARLY")]
    public async Task Event_is_among_those_of_a_day_on_which_it_still_goes_on(string start, string end, string day, int count, string? frequency = null)
    {
        await _ida.PostAsync("/api/calendar/events", Event("Voyage", start, end, false, frequency is null ? null : new { frequency }));
        Assert.Equal(count, (await GetAsync(day, day)).Count);
    }

    /// <summary>The third of six Mondays (3 March to 7 April, 10:00) is edited; the second was moved to its Tuesday before and is called "Autre".</summary>
    [Theory]
    [InlineData("single", """{"title":"Neu"}""", "03 10 A, 11 10 Autre, 17 10 Neu*, 24 10 A, 31 10 A, 07 10 A")]
    [InlineData("single", """{"start":"2025-03-18T13:00:00Z","end":"2025-03-18T14:00:00Z"}""", "03 10 A, 11 10 Autre, 18 14 A*, 24 10 A, 31 10 A, 07 10 A")]
    [InlineData("this_and_following", """{"title":"Neu"}""", "03 10 A, 11 10 Autre, 17 10 Neu*, 24 10 Neu, 31 10 Neu, 07 10 Neu")]
    [InlineData("this_and_following", """{"start":"2025-03-18T13:00:00Z","end":"2025-03-18T14:00:00Z"}""", "03 10 A, 11 10 Autre, 18 14 A*, 25 14 A, 01 14 A, 08 14 A")]
    [InlineData("this_and_following", """{"recurrence":{"frequency":"WEEKLY","interval":2,"count":6}}""", "03 10 A, 11 10 Autre, 17 10 A*, 31 10 A, 14 10 A, 28 10 A")]
    [InlineData("this_and_following", """{"recurrence":null,"clear_recurrence":true}""", "03 10 A, 11 10 Autre, 17 10 A*")]
    [InlineData("all", """{"title":"Neu"}""", "03 10 Neu, 11 10 Autre, 17 10 Neu*, 24 10 Neu, 31 10 Neu, 07 10 Neu")]
    [InlineData("all", """{"start":"2025-03-16T10:00:00Z","end":"2025-03-16T11:00:00Z"}""", "02 11 A, 11 10 Autre, 16 11 A*, 23 11 A, 30 11 A, 06 11 A")]
    [InlineData("all", """{"recurrence":{"frequency":"WEEKLY","by_week_day":["WE"],"count":3}}""", "05 10 A, 12 10 A, 19 10 A*")]
    [InlineData("all", """{"clear_recurrence":true,"title":"Neu"}""", "17 10 Neu*")]
    public async Task Change_reaches_as_far_as_asked_and_the_event_keeps_its_id(string scope, string change, string expected)
    {
        // A new count includes the dates before the change: six every two weeks, with two already
        // past, leaves four, on 17 and 31 March and 14 and 28 April. Moving the whole series from
        // Monday 10:00 to Sunday 11:00 shifts the other dates too, but "Autre", which has a time
        // of its own, stays on the 11th. A new rule for all dates drops "Autre", and ending the
        // repetition for all leaves just the edited date.
        var id = await AddMondaysAsync();
        var body = JsonSerializer.Deserialize<Dictionary<string, object?>>(change)!;
        // The scope is added here so that each case lists only the change itself.
        body["scope"] = scope;

        var answer = await _ida.PatchAsync($"/api/calendar/events/{id}", body);

        // The edited occurrence must keep its id even when it moves or its series is split.
        Assert.Equal(id, answer.Body.GetProperty("event").GetProperty("id").GetInt32());
        Assert.Equal(expected, await ListAsync(id));
    }

    /// <summary>One date is moved for the whole series. The next one has a title of its own, and keeps it.</summary>
    [Theory]
    [InlineData("2025-01-30", """{"frequency":"MONTHLY","until":"2025-06-30T21:59:59Z"}""", "2025-04-30", "2025-05-02", "02/02 02/03 02/04 02/05* 02/06! 02/07")] // rent
    [InlineData("2025-01-01", """{"frequency":"MONTHLY","until":"2025-06-01T21:59:59Z"}""", "2025-05-01", "2025-04-30", "30/12 30/01 30/03 30/04* 30/05!")]
    [InlineData("2025-01-31", """{"frequency":"MONTHLY","count":4}""", "2025-05-31", "2025-05-15", "15/01 15/02 15/03 15/04 15/05* 15/06 15/07!")] // more months have that day
    [InlineData("2025-01-15", """{"frequency":"MONTHLY","count":4}""", "2025-02-15", "2025-03-31", "31/03* 31/05 31/07 31/08")] // and fewer this one
    [InlineData("2023-02-28", """{"frequency":"YEARLY","until":"2026-03-01T22:59:59Z"}""", "2025-02-28", "2025-03-01", "01/03 01/03 01/03* 01/03!")]
    [InlineData("2025-03-27", """{"frequency":"DAILY","until":"2025-03-29T22:59:59Z"}""", "2025-03-28", "2025-03-29", "28/03 29/03* 30/03!")] // over the change of time
    [InlineData("2025-03-09", """{"frequency":"WEEKLY","until":"2025-04-06T21:59:59Z"}""", "2025-03-16", "2025-03-17", "10/03 17/03* 24/03! 31/03 07/04")]
    [InlineData("2025-03-03", """{"frequency":"WEEKLY","interval":2,"by_week_day":["MO","TH"],"count":6}""", "2025-03-17", "2025-03-21", "07/03 10/03 21/03* 24/03! 04/04 07/04")] // past Sunday
    public async Task Moved_series_falls_on_the_new_date_and_keeps_its_dates(string first, string rule, string moved, string to, string expected)
    {
        // In the rent case the 30th exists in January, March, April, May and June. Moving 30 April
        // to 2 May turns the rule into the 2nd of the month, two days on, so the last date becomes
        // 2 July. February, which had no 30th, now gives 2 March, and five dates become six. In
        // the last case Monday the 17th moves to Friday the 21st, and the Thursdays, four days on,
        // land on the Monday of the week after.
        await _ida.PostAsync("/api/calendar/events", Event("A", first + " 10:00", first + " 11:00", false, JsonSerializer.Deserialize<JsonElement>(rule)));
        var events = await GetAsync("2022-12-01", "2026-12-31");
        // The date must be one of the series and have another after it, since the next line takes
        // both.
        var index = events.FindIndex(item => $"{Clock(item, "start"):yyyy-MM-dd}" == moved);
        var (id, next) = (events[index].GetProperty("id").GetInt32(), events[index + 1].GetProperty("id"));
        // Changed before the move, to show that a title of its own travels with the occurrence to
        // its new date.
        await _ida.PatchAsync($"/api/calendar/events/{next}", new { title = "Autre", scope = "single" });

        await _ida.PatchAsync($"/api/calendar/events/{id}", new { start = Moment(to + " 10:00"), end = Moment(to + " 11:00"), scope = "all" });

        // A star marks the occurrence that was moved, an exclamation mark the one with its own
        // title.
        Assert.Equal(expected, string.Join(' ', (await GetAsync("2022-12-01", "2026-12-31")).Select(item =>
            $"{Clock(item, "start"):dd/MM}{(item.GetProperty("id").GetInt32() == id ? "*" : "")}{(item.GetProperty("title").GetString() == "Autre" ? "!" : "")}")));
    }

    /// <summary>Monday at 20:00 on Guadeloupe is Tuesday in France, and its clocks know no summer time.</summary>
    [Fact]
    public async Task Series_counts_its_days_where_it_began_wherever_it_is_changed()
    {
        // The start below, 18 March 00:00 UTC, is Monday the 17th at 20:00 on the island, so the
        // rule says MO although it is already Tuesday in France.
        var rule = new { frequency = "WEEKLY", by_week_day = new[] { "MO" }, until = "2025-04-07T23:59:59.9990000-04:00" };
        await _ida.PostAsync("/api/calendar/events", new { title = "A", start = "2025-03-18T00:00:00Z", end = "2025-03-18T01:00:00Z", recurrence = rule, tzid = "America/Guadeloupe" });
        // The UTC hour stays at 00 past 30 March; counted in Paris time it would shift by one.
        Assert.Equal("18 00, 25 00, 01 00, 08 00", await ListMomentsAsync());

        var second = (await GetAsync("2025-03-25", "2025-03-25"))[0];
        // The new start is Tuesday the 25th at 19:00 on the island. The request names Paris, yet
        // the later dates stay at 23:00 UTC after the change to summer time, so the series still
        // follows its first zone.
        await _ida.PatchAsync($"/api/calendar/events/{second.GetProperty("id")}", new
        {
            start = "2025-03-25T23:00:00Z",
            end = "2025-03-25T23:30:00Z",
            tzid = "Europe/Paris",
            scope = "this_and_following",
        });

        Assert.Equal("18 00, 25 23, 01 23, 08 23", await ListMomentsAsync());
        var last = (await GetAsync("2025-04-08", "2025-04-08"))[^1];
        // The weekday in the rule has moved along from Monday to Tuesday, and the zone is
        // unchanged.
        Assert.Equal(("America/Guadeloupe", "TU"), (last.GetProperty("tzid").GetString(), last.GetProperty("recurrence").GetProperty("by_week_day")[0].GetString()));

        // Prints the times as they are sent, without turning them into Paris time as Clock does.
        async Task<string> ListMomentsAsync() =>
            string.Join(", ", (await GetAsync("2025-03-01", "2025-04-30")).Select(item => $"{item.GetProperty("start").GetDateTimeOffset():dd HH}"));
    }

    [Theory]
    [InlineData("single", "03 10 A, 11 10 Autre, 24 10 A, 31 10 A, 07 10 A")]
    [InlineData("this_and_following", "03 10 A, 11 10 Autre")]
    [InlineData("all", "")]
    public async Task Deletion_reaches_as_far_as_asked_and_can_be_repeated(string scope, string expected)
    {
        var id = await AddMondaysAsync();

        // The second round finds the event already gone and must give the same answer, so a client
        // can repeat a request whose reply it lost.
        for (var times = 0; times < 2; times++)
            Assert.Equal(HttpStatusCode.NoContent, (await _ida.DeleteAsync($"/api/calendar/events/{id}?scope={scope}")).Status);

        // The mark 0 belongs to no event, so no star appears.
        Assert.Equal(expected, await ListAsync(0));
        // A much longer period shows that no deleted date comes back and that the series does not
        // run on past its end.
        Assert.Equal(expected, await ListAsync(0, "2024-01-01", "2033-12-31"));
        // Deleting twice is accepted, but changing what was deleted is not.
        Assert.Equal(HttpStatusCode.NotFound, (await _ida.PatchAsync($"/api/calendar/events/{id}", new { title = "Neu" })).Status);
    }

    [Fact]
    public async Task Annotation_and_reminder_go_with_their_occurrence()
    {
        // The end is given as a moment on the last Monday, with the summer time offset, and not as
        // a count.
        var id = await AddMondaysAsync(new { frequency = "WEEKLY", by_week_day = new[] { "MO" }, until = "2025-04-07T23:59:59.9990000+02:00" });
        await _ida.PatchAsync($"/api/calendar/events/{id}", new { annotation = new { energy_points = -4, extra = new { thumb = "up" } } });
        // Gives the last Monday points of its own, which the change to the following dates must
        // then replace.
        await _ida.PatchAsync($"/api/calendar/events/{(await GetAsync("2025-04-07", "2025-04-07"))[0].GetProperty("id")}", new { annotation = new { energy_points = -1 } });
        // One reminder belongs to this date and one to the whole series, to tell them apart once
        // the series is split.
        await _ida.PostAsync($"/api/calendar/events/{id}/reminders", new { offset_minutes = 30, scope = "single" });
        await _ida.PostAsync($"/api/calendar/events/{id}/reminders", new { offset_minutes = 60, scope = "all" });

        var answer = await _ida.PatchAsync($"/api/calendar/events/{id}", new
        {
            scope = "this_and_following",
            start = "2025-03-19T09:00:00Z",
            end = "2025-03-19T10:00:00Z",
            annotation = new { color = "#112233", energy_planned_points = -5 },
        });

        var item = answer.Body.GetProperty("event");
        // The colour and planned points come from the change, while the points and extra data set
        // earlier on this date are kept.
        Assert.Equal("""{"color":"#112233","energy_points":-4,"energy_planned_points":-5,"tags":[],"extra":{"thumb":"up"}}""", item.GetProperty("annotation").GetRawText());
        Assert.Equal(["30 single", "60 all"], item.GetProperty("reminders").EnumerateArray().Select(one => $"{one.GetProperty("offset_minutes")} {one.GetProperty("scope")}"));
        var events = await GetAsync("2025-03-01", "2025-04-30");
        // Pairs of planned and actual points. The two dates before the change keep -3, the four
        // from it on have -5, and only the edited one still has its -4. There are still six, so
        // the end has moved along with the dates.
        Assert.Equal(["-3 ", "-3 ", "-5 -4", "-5 ", "-5 ", "-5 "], events.Select(one => one.GetProperty("annotation")).Select(one => $"{one.GetProperty("energy_planned_points")} {one.GetProperty("energy_points")}"));
        // The reminder for all dates must reach both halves of the split series.
        Assert.All(events, one => Assert.Contains(one.GetProperty("reminders").EnumerateArray(), reminder => reminder.GetProperty("offset_minutes").GetInt32() == 60));
    }

    /// <summary>The reminder is set at the third of six Mondays; expected are the days that it reaches after a change there.</summary>
    [Theory]
    [InlineData("this_and_following", """{"scope":"all","start":"2025-03-17T08:00:00Z","end":"2025-03-17T09:00:00Z"}""", "17 24 31 07")]
    [InlineData("this_and_following", """{"scope":"this_and_following","start":"2025-03-16T09:00:00Z","end":"2025-03-16T10:00:00Z"}""", "16 23 30 06")]
    [InlineData("all", """{"scope":"this_and_following","clear_recurrence":true}""", "03 11 17")]
    public async Task Reminder_of_a_series_reaches_the_same_occurrences_after_a_change(string scope, string change, string expected)
    {
        // A reminder follows the occurrences, not their dates: set from the 17th on, it is found
        // on the 16th, 23rd, 30th and 6th once these have moved back a day. Set for all, it stays
        // on the 3rd and 11th when the series is cut at the 17th.
        var id = await AddMondaysAsync();
        await _ida.PostAsync($"/api/calendar/events/{id}/reminders", new { offset_minutes = 30, scope });

        await _ida.PatchAsync($"/api/calendar/events/{id}", JsonSerializer.Deserialize<JsonElement>(change));

        // The one reminder that was added is the only one, so having any shows that it reaches the
        // date.
        var reached = (await GetAsync("2025-03-01", "2025-04-30")).Where(item => item.GetProperty("reminders").GetArrayLength() > 0);
        Assert.Equal(expected, string.Join(' ', reached.Select(item => $"{Clock(item, "start"):dd}")));
    }

    /// <summary>
    /// In order: an end before the start, no end, years at both limits of the calendar, an unknown
    /// frequency, a repetition that ends before it begins, a colour given by name and an unknown
    /// time zone.
    /// </summary>
    [Theory]
    [InlineData("""{"start":"2025-03-12T10:00:00Z","end":"2025-03-12T09:00:00Z"}""")]
    [InlineData("""{"start":"2025-03-12T10:00:00Z"}""")]
    [InlineData("""{"start":"0001-01-01T00:00:00Z","end":"2025-03-12T09:00:00Z"}""")]
    [InlineData("""{"start":"2025-03-12T10:00:00Z","end":"9999-12-31T23:59:59Z"}""")]
    [InlineData("""{"start":"2025-03-12T10:00:00Z","end":"2025-03-12T11:00:00Z","recurrence":{"frequency":"HOURLY"}}""")]
    [InlineData("""{"start":"2025-03-12T10:00:00Z","end":"2025-03-12T11:00:00Z","recurrence":{"frequency":"DAILY","until":"2025-03-01T11:00:00Z"}}""")]
    [InlineData("""{"start":"2025-03-12T10:00:00Z","end":"2025-03-12T11:00:00Z","annotation":{"color":"red"}}""")]
    [InlineData("""{"start":"2025-03-12T10:00:00Z","end":"2025-03-12T11:00:00Z","recurrence":{"frequency":"DAILY"},"tzid":"Europe/Nulle-Part"}""")]
    public async Task Event_that_cannot_be_is_refused(string body)
    {
        Assert.Equal(HttpStatusCode.BadRequest, (await _ida.PostAsync("/api/calendar/events", JsonSerializer.Deserialize<JsonElement>(body))).Status);

        // A refusal must leave nothing behind. Counting by account is needed because other tests
        // write to the same database.
        Assert.Equal(0, await _backend.ReadAsync(db => db.CalendarEvents.CountAsync(row => row.AccountId == _ida.Id)));
    }

    /// <summary>
    /// The first period is just over ten years; the others lie at the very ends of what a date can
    /// hold.
    /// </summary>
    [Theory]
    [InlineData("2015-01-01", "2025-01-02")]
    [InlineData("0001-01-01", "0001-01-02")]
    [InlineData("9999-12-31", "9999-12-31")]
    public async Task Period_that_is_too_long_or_far_is_refused(string from, string to) =>
        Assert.Equal(HttpStatusCode.BadRequest, (await _ida.GetAsync($"/api/calendar/events?from={from}&to={to}")).Status);

    [Fact]
    public async Task Nobody_reaches_the_calendar_of_another()
    {
        var id = await AddMondaysAsync();
        var reminder = (await _ida.PostAsync($"/api/calendar/events/{id}/reminders", new { offset_minutes = 30 })).Body.GetProperty("id").GetInt32();
        var source = (await _ida.GetAsync("/api/calendar/sources")).Body[0].GetProperty("id").GetInt32();
        var category = (await _ida.PostAsync("/api/tags/categories", new { name = "Études", slug = "", description = "" })).Body.GetProperty("id").GetInt32();
        var tag = (await _ida.PostAsync("/api/tags", new { category_id = category, label = "Cours", color = "#112233", energy_points = -2 })).Body.GetProperty("id").GetInt32();
        // Kept as raw text, so that the last comparison notices any change to Ida's events, their
        // annotations or reminders.
        var before = (await _ida.GetAsync("/api/calendar/events?from=2025-03-01&to=2025-04-30")).Text;
        var max = await _backend.AddAccountAsync();

        // Max uses ids that exist but are Ida's. The answer must be 404, which does not tell him
        // that they exist.
        HttpStatusCode[] answers =
        [
            (await max.PatchAsync($"/api/calendar/events/{id}", new { title = "Neu" })).Status,
            (await max.PostAsync($"/api/calendar/events/{id}/reminders", new { offset_minutes = 30 })).Status,
            (await max.PostAsync($"/api/calendar/events/{id}/annotation-scope", new { scope = "all", annotation = new { color = "#000000" } })).Status,
            (await max.PostAsync($"/api/calendar/events/{id}/annotation-scope/reset", new { scope = "single" })).Status,
            (await max.PostAsync("/api/calendar/events/tags/bulk/patch", new { add_tag_ids = new[] { tag }, remove_tag_ids = new int[0], event_ids = new[] { id } })).Status,
            (await max.PatchAsync($"/api/calendar/sources/{source}", new { display_name = "Neu" })).Status,
            (await max.PostAsync($"/api/calendar/sources/{source}/sync")).Status,
            (await max.PostAsync($"/api/calendar/sources/{source}/archive")).Status,
            (await max.DeleteAsync($"/api/calendar/sources/{source}")).Status,
            (await max.PostAsync("/api/tags", new { category_id = category, label = "Cours", color = "#112233", energy_points = -2 })).Status,
            (await max.DeleteAsync($"/api/tags/{tag}")).Status,
            (await max.DeleteAsync($"/api/tags/categories/{category}")).Status,
        ];
        // The status of these two is not compared; that Ida's calendar reads the same afterwards
        // shows that they did nothing.
        await max.DeleteAsync($"/api/calendar/events/{id}?scope=all");
        await max.DeleteAsync($"/api/calendar/events/{id}/reminders/{reminder}");

        Assert.All(answers, status => Assert.Equal(HttpStatusCode.NotFound, status));
        Assert.Equal("[]", (await max.GetAsync("/api/calendar/events?from=2025-03-01&to=2025-04-30")).Text);
        Assert.Equal(before, (await _ida.GetAsync("/api/calendar/events?from=2025-03-01&to=2025-04-30")).Text);
    }

    [Fact]
    public async Task Ten_years_come_at_once_and_keep_their_ids()
    {
        for (var hour = 8; hour < 18; hour++)
            await _ida.PostAsync("/api/calendar/events", Event("Cours", $"2025-01-01 {hour:00}:00", $"2025-01-01 {hour:00}:30", false, new { frequency = "DAILY" }));
        // Read before the long period, so these occurrences have their ids before the other years
        // are asked for.
        var week = (await GetAsync("2030-01-01", "2030-01-07")).ConvertAll(item => item.GetProperty("id").GetInt32());

        var years = await GetAsync("2025-01-01", "2034-12-31");

        // Ten daily series over ten years with two leap days (2028 and 2032) make 3652 dates each,
        // and one more for the day after the period, which comes along.
        Assert.Equal(10 * (3652 + 1), years.Count);
        // Series and recurrence id together name one occurrence, so no pair may appear twice.
        Assert.Equal(years.Count, years.Select(item => (item.GetProperty("series_id").GetString(), item.GetProperty("recurrence_id").GetString())).Distinct().Count());
        Assert.Empty(week.Except(years.Select(item => item.GetProperty("id").GetInt32())));

        // Four more series bring the same period from 36,530 to 51,142 occurrences, which is
        // refused instead of being cut short.
        for (var hour = 18; hour < 22; hour++)
            await _ida.PostAsync("/api/calendar/events", Event("Trop", $"2025-01-01 {hour:00}:00", $"2025-01-01 {hour:00}:30", false, new { frequency = "DAILY" }));
        Assert.Equal(HttpStatusCode.BadRequest, (await _ida.GetAsync("/api/calendar/events?from=2025-01-01&to=2034-12-31")).Status);
    }

    /// <summary>
    /// Prepares six Mondays from 3 March, moves the second to Tuesday the 11th as "Autre" and
    /// returns the id of the third, 17 March. A rule passed in must also fall on 10 and 17 March,
    /// because the two events are taken by their place in the answer.
    /// </summary>
    private async Task<int> AddMondaysAsync(object? rule = null)
    {
        await _ida.PostAsync("/api/calendar/events", Event("A", "2025-03-03 10:00", "2025-03-03 11:00", false, rule ?? new { frequency = "WEEKLY", count = 6 }));
        var events = await GetAsync("2025-03-10", "2025-03-17");
        await _ida.PatchAsync(
            $"/api/calendar/events/{events[0].GetProperty("id")}", new { title = "Autre", start = "2025-03-11T09:00:00Z", end = "2025-03-11T10:00:00Z", scope = "single" });
        return events[1].GetProperty("id").GetInt32();
    }

    /// <summary>
    /// Writes each event as day, hour and title, with a star at the marked id. Ids are compared
    /// here because several dates can share a title.
    /// </summary>
    private async Task<string> ListAsync(int marked, string from = "2025-02-25", string to = "2025-05-31") => string.Join(", ", (await GetAsync(from, to)).Select(item =>
        $"{Clock(item, "start"):dd HH} {item.GetProperty("title")}{(item.GetProperty("id").GetInt32() == marked ? "*" : "")}"));

    /// <summary>
    /// Returns what the service sends, unfiltered and in its order; callers that need exact days
    /// filter it themselves.
    /// </summary>
    private async Task<List<JsonElement>> GetAsync(string from, string to) =>
        [.. (await _ida.GetAsync($"/api/calendar/events?from={from}&to={to}")).Body.EnumerateArray()];

    /// <summary>
    /// Start and end are Paris clock times and are sent as UTC moments, with the zone named beside
    /// them so that repetitions can follow the clock. The planned points of -3 are what the
    /// annotation test expects on unchanged dates.
    /// </summary>
    private static object Event(string title, string start, string end, bool allDay, object? recurrence) => new
    {
        all_day = allDay,
        title,
        description = "",
        location = "",
        start = Moment(start),
        end = Moment(end),
        annotation = new { color = "#6F8FAF", energy_planned_points = -3, energy_points = (int?)null, tags = Array.Empty<string>() },
        recurrence,
        mode = "internal",
        tzid = "Europe/Paris",
    };

    private static readonly TimeZoneInfo Paris = TimeZoneInfo.FindSystemTimeZoneById("Europe/Paris");

    /// <summary>
    /// Parsing text without an offset gives a time of no particular kind, which the conversion
    /// needs to accept Paris as its zone. An hour skipped in spring would throw, so cases must
    /// start from times that exist.
    /// </summary>
    private static DateTime Moment(string clock) => TimeZoneInfo.ConvertTimeToUtc(DateTime.Parse(clock, CultureInfo.InvariantCulture), Paris);

    /// <summary>
    /// The reverse of Moment: it turns a time sent by the service into what a clock in Paris shows.
    /// </summary>
    private static DateTime Clock(JsonElement item, string key) => TimeZoneInfo.ConvertTime(item.GetProperty(key).GetDateTimeOffset(), Paris).DateTime;
}
