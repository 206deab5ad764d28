/*
 * Runs calendar sources from end to end: a small web server on this computer serves feeds, an
 * account adds them through the API, and the tests change the feed, refresh it and compare what
 * the API then lists. The server looks at the fields _feed, _isBroken and _answer on each request,
 * so a test steers the next fetch by setting them beforehand. Most tests use the backend that is
 * passed in; those that move the clock, block turns or break the database start one of their own
 * and put its caller in _ida, which the helpers at the end use. The main concern is that ids,
 * annotations and reminders survive whatever a feed does between two fetches.
 */
using System.Net;
using System.Text;
using System.Text.Json;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Logging;
using Microsoft.Extensions.Logging.Abstractions;

namespace Tovin.Backend.Tests;

/// <summary>Sources whose feeds come from a web server on this computer.</summary>
public sealed class SourceTests(PlainBackend plain) : IAsyncLifetime
{
    private readonly WebApplication _web = CreateWeb();
    /// <summary>
    /// Null until InitializeAsync has run. A test with its own backend must replace it before
    /// calling AddAsync, EventsAsync or the other helpers, or they would talk to the shared one.
    /// </summary>
    private TestCaller _ida = null!;
    /// <summary>
    /// One entry for each event, in the notation of FeedFileTests.Feed. It may be replaced or added
    /// to between two fetches.
    /// </summary>
    private List<string> _feed = [];
    private bool _isBroken;
    /// <summary>
    /// Writes the response for /odd.ics. It has to be set before anything asks for that address, as
    /// there is no default.
    /// </summary>
    private Func<HttpResponse, Task>? _answer;

    /// <summary>
    /// Can be used only after the server has started, because the port is not known earlier.
    /// </summary>
    private string Address => _web.Urls.First() + "/feed.ics";

    public async ValueTask InitializeAsync()
    {
        // Port 0 lets the system pick a free one, so that test classes running side by side do not
        // collide. It must be added before the start.
        _web.Urls.Add("http://127.0.0.1:0");
        // The fields are read inside the handler, at each request. Captured once instead, a
        // changed feed would never be served.
        _web.MapGet("/feed.ics", () => _isBroken ? Results.StatusCode(500) : Results.Text(FeedFileTests.Feed(_feed), "text/calendar"));
        _web.MapGet("/odd.ics", context => _answer!(context.Response));
        await _web.StartAsync(TestContext.Current.CancellationToken);
        _ida = await plain.Backend.AddAccountAsync();
    }

    public ValueTask DisposeAsync() => _web.DisposeAsync();

    [Fact]
    public async Task Refreshed_feed_keeps_ids_annotations_and_the_past_and_loses_what_was_cancelled()
    {
        // One event for each fate: "past" is over and stays although the next feed leaves it out,
        // "next" is moved and renamed under the same UID, "off" lies ahead and goes when the feed
        // drops it.
        _feed = ["UID:past|DTSTART:20250310T090000Z|SUMMARY:Passé", "UID:next|DTSTART:20250320T090000Z|SUMMARY:Cours", "UID:off|DTSTART:20250321T090000Z|SUMMARY:Annulé"];
        var source = await AddAsync();
        var cours = (await EventsAsync())[1];
        await AnnotateAsync(cours, new { extra = new { @override = new { title = "Mon cours" }, thumb = "up" }, color = "#112233", energy_planned_points = -2 });
        _feed = ["UID:next|DTSTART:20250320T130000Z|SUMMARY:Cours déplacé", "UID:new|DTSTART:20250322T090000Z|SUMMARY:Nouveau"];

        Assert.Equal(HttpStatusCode.NoContent, (await _ida.PostAsync($"/api/calendar/sources/{source}/sync")).Status);

        var events = await EventsAsync();
        Assert.Equal(["Passé", "Cours déplacé", "Nouveau"], events.Select(item => item.GetProperty("title").GetString()));
        Assert.Equal(cours.GetProperty("id").GetInt32(), events[1].GetProperty("id").GetInt32());
        // Compares the raw text, so the order of the properties counts, as does the absence of
        // fields in extra that were never set. The title of the user stays in the annotation while
        // the event itself takes the new title of the feed.
        Assert.Equal(
            """{"color":"#112233","energy_points":null,"energy_planned_points":-2,"tags":[],"extra":{"override":{"title":"Mon cours"},"thumb":"up"}}""",
            events[1].GetProperty("annotation").GetRawText());
        Assert.Equal(JsonValueKind.Null, events[2].GetProperty("annotation").ValueKind);
    }

    /// <summary>Of four Wednesdays two are over. The third has a title, a reminder of its own, and with the fourth a colour and a second reminder.</summary>
    [Theory]
    [InlineData("20250305T080000", "FREQ=WEEKLY;COUNT=4", "05/03 08 up, 12/03 08, 19/03 08 #1 Mon cours 10 30, 26/03 08 #1 30")]
    [InlineData("20250305T190000", "FREQ=WEEKLY;COUNT=4", "05/03 19 up, 12/03 19, 19/03 19 #1 Mon cours 10 30, 26/03 19 #1 30")]
    [InlineData("20250306T080000", "FREQ=WEEKLY;COUNT=4", "06/03 08 up, 12/03 10, 13/03 08, 20/03 08 #1 Mon cours 10 30, 27/03 08 #1 30")] // one stands between now and then
    [InlineData("20250319T080000", "FREQ=WEEKLY;COUNT=2", "05/03 10 up, 12/03 10, 19/03 08 #1 Mon cours 10 30, 26/03 08 #1 30")] // without the past
    public async Task Series_that_its_feed_moves_keeps_what_the_user_added(string start, string rule, string expected)
    {
        // Wednesdays at 10:00 in France: 5, 12, 19 and 26 March.
        _feed = ["UID:a|DTSTART;TZID=Europe/Paris:20250305T100000|DURATION:PT1H|RRULE:FREQ=WEEKLY;COUNT=4|SUMMARY:Cours"];
        var source = await AddAsync();
        var events = await EventsAsync();
        // The third lesson, 19 March. All scoped requests below start from it, so
        // "this_and_following" reaches the third and the fourth.
        var path = $"/api/calendar/events/{events[2].GetProperty("id")}";
        await AnnotateAsync(events[0], new { extra = new { thumb = "up" } });
        await _ida.PostAsync(path + "/annotation-scope", new { scope = "this_and_following", annotation = new { color = "#100000" } }).SucceedsAsync();
        // Sends a title only. The colour from the line before must survive it, which is why "#1"
        // and "Mon cours" are expected together.
        await AnnotateAsync(events[2], new { extra = new { @override = new { title = "Mon cours" } } });
        await _ida.PostAsync(path + "/reminders", new { offset_minutes = 10, scope = "single" }).SucceedsAsync();
        await _ida.PostAsync(path + "/reminders", new { offset_minutes = 30, scope = "this_and_following" }).SucceedsAsync();
        _feed = [$"UID:a|DTSTART;TZID=Europe/Paris:{start}|DURATION:PT1H|RRULE:{rule}|SUMMARY:Cours"];

        // In the third case the dates become Thursdays. 12 March stays at 10:00 because it is
        // over, 13 March is new and bare, and what belonged to the 19th moves to the 20th, so
        // additions follow the lesson and not the date.
        await _ida.PostAsync($"/api/calendar/sources/{source}/sync").SucceedsAsync();

        var now = await EventsAsync();
        Assert.Equal(expected, string.Join(", ", now.Select(Describe)));
        // Except leaves the old ids that are no longer listed. There must be none: a moved lesson
        // keeps its id instead of being deleted and added again.
        Assert.Empty(events.Select(Id).Except(now.Select(Id)));

        static int Id(JsonElement item) => item.GetProperty("id").GetInt32();

        static string Describe(JsonElement item)
        {
            var clock = Days.Clock(item.GetProperty("start").GetDateTime());
            var annotation = item.GetProperty("annotation").Deserialize<AnnotationAnswer>(Json.Options);
            var reminders = item.GetProperty("reminders").EnumerateArray().Select(reminder => $"{reminder.GetProperty("offset_minutes")}");
            // Missing parts are null and OfType drops them, so a bare lesson is only its day and
            // hour. Of the colour two characters are kept: "#100000" becomes "#1".
            string?[] parts = [$"{clock:dd/MM HH}", annotation?.Color?[..2], annotation?.Extra?.Thumb, annotation?.Extra?.Override?.Title, .. reminders];
            return string.Join(' ', parts.OfType<string>());
        }
    }

    [Fact]
    public async Task Feed_that_makes_up_new_names_each_time_doubles_nothing_and_loses_nothing()
    {
        // The first round adds the feed and puts a thumb on each event. The second only changes
        // the UIDs; the refresh that reads them comes after the loop.
        for (var time = 0; time < 2; time++)
        {
            _feed =
            [
                $"UID:{Guid.NewGuid()}|DTSTART:20250310T090000Z|SUMMARY:Cours",
                $"UID:{Guid.NewGuid()}|DTSTART:20250310T090000Z|SUMMARY:Sport",
                $"UID:{Guid.NewGuid()}|DTSTART:20250305T130000Z|RRULE:FREQ=WEEKLY;COUNT=4|SUMMARY:Cours",
            ];
            if (time == 0)
            {
                await AddAsync();
                foreach (var item in await EventsAsync())
                    await AnnotateAsync(item, new { extra = new { thumb = "up" } });
            }
        }

        await _ida.PostAsync($"/api/calendar/sources/{(await SourceAsync()).GetProperty("id")}/sync").SucceedsAsync();

        var events = await EventsAsync();
        // Two single events and four dates of the series. Since no UID matches, twelve would mean
        // that all were added again. The two events on 10 March start together, so only their
        // titles tell them apart.
        Assert.Equal(6, events.Count);
        Assert.All(events, item => Assert.Equal("up", item.GetProperty("annotation").GetProperty("extra").GetProperty("thumb").GetString()));
    }

    [Fact]
    public async Task Single_event_that_becomes_a_series_is_its_first_date()
    {
        // The event has no recurrence id at first, and gets a rule and another hour under the same
        // UID. Its annotation must end up on the first date, 20 March, and not on the 27th.
        _feed = ["UID:a|DTSTART:20250320T090000Z|SUMMARY:Cours"];
        var source = await AddAsync();
        await AnnotateAsync((await EventsAsync())[0], new { energy_planned_points = -2 });
        _feed = ["UID:a|DTSTART:20250320T110000Z|RRULE:FREQ=WEEKLY;COUNT=2|SUMMARY:Cours"];

        await _ida.PostAsync($"/api/calendar/sources/{source}/sync").SucceedsAsync();

        Assert.Equal([true, false], (await EventsAsync()).Select(item => item.GetProperty("annotation").ValueKind == JsonValueKind.Object));
    }

    /// <summary>
    /// Of four Mondays the second is annotated with its series, the third by itself. Expected for each: the first digit of
    /// its colour (a line for none), its energy, and the layers that the program is told (series, range, occurrence).
    /// </summary>
    [Theory]
    [InlineData("all:1", "1-3S 1-3S 1-3S 1-3S")]
    [InlineData("all:1 this_and_following:2", "1-3S 2-3SR 2-3SR 2-3SR")]
    [InlineData("all:1 this_and_following:2 reset:this_and_following", "1-3S 1-3S 1-3S 1-3S")]
    [InlineData("this_and_following:2 reset:this_and_following", "- _0 _0 _0")]
    [InlineData("this_and_following:2 all:1", "1-3S 1-3S 1-3S 1-3S")]
    [InlineData("all:1 single:3", "1-3S 1-3S 3-3S 1-3S")]
    [InlineData("all:1 this_and_following:2 energy:all", "1-5S 2-5SR 2-5SR 2-5SR")]
    [InlineData("this_and_following:2 energy:all", "_-5S 2-5SR 2-5SR 2-5SR")]
    [InlineData("title:1", "- - _0O -")]
    [InlineData("title:1 all:1", "1-3S 1-3S 1-3SO 1-3S")]
    [InlineData("title:1 reset:single", "- - _0 -")]
    public async Task Annotation_of_a_feed_series_has_three_layers(string steps, string expected)
    {
        _feed = ["UID:a|DTSTART;TZID=Europe/Paris:20250317T100000|DURATION:PT1H|RRULE:FREQ=WEEKLY;COUNT=4|SUMMARY:Cours"];
        await AddAsync();
        // Read once, before the steps. The ids are used through all of them, so no step may
        // replace an event.
        var events = await EventsAsync();

        // The part after the colon has two meanings: a scope for "reset" and "energy", otherwise
        // the first digit of the colour. For "title" it is not used.
        foreach (var (what, value) in steps.Split(' ').Select(step => (step.Split(':')[0], step.Split(':')[1])))
        {
            // Scoped requests start from the second Monday, so a range leaves the first one out.
            // Only the scope "single" goes to the third.
            var path = $"/api/calendar/events/{events[value == "single" ? 2 : 1].GetProperty("id")}/annotation-scope";
            if (what == "title")
                await AnnotateAsync(events[2], new { extra = new { @override = new { title = "Mon cours" } } });
            else if (what == "single")
                await AnnotateAsync(events[2], new { color = $"#{value}00000" });
            else if (what == "energy")
                await _ida.PostAsync(path, new { scope = value, annotation = new { energy_planned_points = -5 } });
            else if (what == "reset")
                await _ida.PostAsync(path + "/reset", new { scope = value });
            else
                await _ida.PostAsync(path, new { scope = what, annotation = new { color = $"#{value}00000", energy_planned_points = -3, extra = new { } } });
        }

        // "1-3S" reads as colour 1, energy -3, series layer; the minus is a sign, not a separator.
        // After "all:1 this_and_following:2 energy:all" the first Monday is "1-5S" and the others
        // "2-5SR": the new energy reaches into the range, whose colour stays. "_0" is an
        // annotation that is there but has no colour, "-" is none at all.
        Assert.Equal(expected, string.Join(' ', (await EventsAsync()).Select(item => item.GetProperty("annotation") is { ValueKind: JsonValueKind.Object } annotation
            ? $"{annotation.GetProperty("color").GetString()?[1] ?? '_'}{annotation.GetProperty("energy_planned_points")}{Layers(item.GetProperty("annotation_source"))}"
            : "-")));

        static string Layers(JsonElement source) => string.Concat(
            new[] { ("has_series_base", "S"), ("has_range_override", "R"), ("has_occurrence_override", "O") }.Where(layer => source.GetProperty(layer.Item1).GetBoolean()).Select(layer => layer.Item2));
    }

    [Fact]
    public async Task Event_without_a_name_is_known_again_and_a_thumb_gives_it_no_colour()
    {
        // Same start and no UID, so only the title can tell the two apart when the feed is read
        // again.
        _feed = ["DTSTART:20250310T090000Z|SUMMARY:Cours", "DTSTART:20250310T090000Z|SUMMARY:Sport"];
        var source = await AddAsync();
        await AnnotateAsync((await EventsAsync())[0], new { extra = new { thumb = "up" } });

        await _ida.PostAsync($"/api/calendar/sources/{source}/sync");

        var events = await EventsAsync();
        Assert.Equal(2, events.Count);
        // Energy that was not sent comes back in two ways: null for energy_points, 0 for
        // energy_planned_points.
        Assert.Equal(
            """{"color":null,"energy_points":null,"energy_planned_points":0,"tags":[],"extra":{"thumb":"up"}}""", events[0].GetProperty("annotation").GetRawText());
    }

    /// <summary>Each letter of the title stands for one byte.</summary>
    [Theory]
    [InlineData("\u00C9t\u00E9", "utf-8", null, "Été")]
    [InlineData("\u00C3\u0089t\u00E9", "inconnu", null, "Été")]
    [InlineData("\u00C3\r\n \u0089t\u00C3\u00A9", "iso-8859-1", null, "Été")] // folded within a letter
    [InlineData("5 \u00A4", "iso-8859-15", null, "5 €")]
    [InlineData("Cours", "utf-8", "gzip", null)]
    [InlineData("Cours", "utf-8", "br", null)]
    public async Task Bytes_are_read_whatever_their_server_says_or_refused(string bytes, string charset, string? packing, string? title)
    {
        _answer = response =>
        {
            (response.ContentType, response.Headers.ContentEncoding) = ("text/calendar; charset=" + charset, packing);
            // Latin-1 turns each character up to U+00FF into the byte of the same number, which
            // gives control over the exact bytes. In the third case the two bytes of É stand on
            // either side of a fold, so lines must be joined before the bytes are decoded. With
            // gzip or br only the header says so; the body is still plain.
            return response.Body.WriteAsync(Encoding.Latin1.GetBytes(FeedFileTests.Feed(["DTSTART:20250310T090000Z|SUMMARY:" + bytes]))).AsTask();
        };

        var answer = await _ida.PostAsync("/api/calendar/sources/ics", new { display_name = "Cours", url = Address.Replace("feed", "odd") });

        Assert.Equal(title is null ? HttpStatusCode.BadRequest : HttpStatusCode.OK, answer.Status);
        Assert.Equal(title, (await EventsAsync()).Select(item => item.GetProperty("title").GetString()).SingleOrDefault());
    }

    [Fact]
    public async Task Ten_thousand_events_are_read_and_refreshed_without_doubling()
    {
        // One event an hour for 10,000 hours runs from 1 January 2025 to 21 February 2026, so the
        // count below needs a wider range than the default of EventsAsync.
        _feed = [.. Enumerable.Range(0, 10_000).Select(number => $"UID:{number}|DTSTART:{new DateTime(2025, 1, 1).AddHours(number):yyyyMMdd'T'HHmmss}Z|DURATION:PT1H|SUMMARY:Cours {number}")];

        var source = await AddAsync();
        Assert.Equal(HttpStatusCode.NoContent, (await _ida.PostAsync($"/api/calendar/sources/{source}/sync")).Status);

        Assert.Equal(10_000, (await EventsAsync("2024-12-01", "2026-12-31")).Count);
    }

    [Fact]
    public async Task Long_feed_lets_others_write_in_between()
    {
        // The starts are half an hour apart: number 5 gives T023000Z, number 44 gives T220000Z.
        // Each event repeats daily without an end, so 45 short blocks become a great many rows.
        _feed = [.. Enumerable.Range(0, 45).Select(number => $"UID:{number}|DTSTART:20240312T{number / 2:00}{number % 2 * 3}000Z|RRULE:FREQ=DAILY|SUMMARY:Cours {number}")];
        var max = await plain.Backend.AddAccountAsync();
        // Started but not awaited, so that the loop can work while the feed is being stored.
        var (adding, counts) = (AddAsync(), new List<int>());

        while (!adding.IsCompleted)
        {
            await max.PostAsync("/api/events", new { event_type = "TEST", data = new { }, occured_at = "2025-03-12T09:00:00Z" }).SucceedsAsync();
            counts.Add(await plain.Backend.ReadAsync(db => db.CalendarEvents.CountAsync(row => row.AccountId == _ida.Id)));
        }

        await adding;
        // At least one count must lie in between. If everything were stored in a single step, the
        // loop would see nothing until the end.
        Assert.Contains(counts, count => count is > 0 and < 45 * 1000);
    }

    /// <summary>The timetable of one host hangs. Whoever has a feed elsewhere gets the new lesson all the same.</summary>
    [Fact]
    public async Task Silent_host_keeps_no_other_waiting_and_a_clock_that_was_ahead_stops_no_feed()
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { FetchPrivateAddresses = true, AccessTokenSeconds = 100 * 86400 });
        _ida = await backend.AddAccountAsync();
        var (isHanging, end) = (false, new TaskCompletionSource());
        _answer = async response =>
        {
            if (isHanging)
                await end.Task;
            await response.WriteAsync(FeedFileTests.Feed(["UID:a|DTSTART:20250310T090000Z"]));
        };
        // The query makes ten different addresses on one host. Each brings one event while the
        // server still answers.
        for (var number = 0; number < 10; number++)
            await _ida.PostAsync("/api/calendar/sources/ics", new { display_name = "Muet", url = Address.Replace("feed", "odd") + $"?{number}" }).SucceedsAsync();
        _feed = ["UID:a|DTSTART:20250320T090000Z"];
        // The same server under another host name, so that it does not count as the host that
        // hangs.
        await _ida.PostAsync("/api/calendar/sources/ics", new { display_name = "Cours", url = Address.Replace("127.0.0.1", "localhost") }).SucceedsAsync();
        isHanging = true;

        await RefreshAsync("UID:b|DTSTART:20250321T090000Z");

        // Lets the hanging requests finish before the second part, in which only the clock is at
        // issue. The refresh made a day ahead leaves times that lie in the future once the clock
        // is set back, and the feed must still be fetched an hour later.
        end.SetResult();
        backend.Time.AdjustTime(backend.Time.GetUtcNow().AddDays(1));
        await RefreshAsync("UID:c|DTSTART:20250322T090000Z");
        backend.Time.AdjustTime(backend.Time.GetUtcNow().AddDays(-1));
        await RefreshAsync("UID:d|DTSTART:20250323T090000Z");

        async Task RefreshAsync(string lesson)
        {
            _feed.Add(lesson);
            backend.Time.Advance(TimeSpan.FromHours(1));
            // The refresh runs in the background, so the result is awaited. Ten events come from
            // the silent host, one from each entry in _feed.
            await TestBackend.EventuallyAsync(async () => (await EventsAsync()).Count == 10 + _feed.Count);
        }
    }

    /// <summary>The account's other feeds may take long. That is not this one's fault.</summary>
    [Fact]
    public async Task Feed_that_waits_for_another_is_not_called_silent()
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { FetchPrivateAddresses = true });
        _ida = await backend.AddAccountAsync();
        var isSent = new TaskCompletionSource();
        _answer = async response =>
        {
            await response.WriteAsync(FeedFileTests.Feed(["UID:a|DTSTART:20250310T090000Z"]));
            // Completes the response before the signal, so that the test goes on only when the
            // whole body has been sent.
            await response.CompleteAsync();
            isSent.SetResult();
        };
        var turns = backend.Services.GetRequiredService<FeedTurns>();
        for (var silent = 0; silent < 8; silent++) // those that are refreshed by the clock hold up none that somebody waits for
            await turns.TakeAsync(_ida.Id, FeedWork.FetchByClock, TestContext.Current.CancellationToken);
        // Holds the account's turn for storing. The new source can then fetch its feed but must
        // wait before storing it, until this is disposed.
        var other = await turns.TakeAsync(_ida.Id, FeedWork.Store, TestContext.Current.CancellationToken);

        var adding = _ida.PostAsync("/api/calendar/sources/ics", new { display_name = "Cours", url = Address.Replace("feed", "odd") });
        await isSent.Task;
        await Task.Delay(500, TestContext.Current.CancellationToken); // until it has arrived
        // The order matters: the feed has arrived, then a minute passes on the clock, and only
        // then is the turn given back. If the wait counted as fetching, the request would run out
        // of time and not be answered with OK.
        backend.Time.Advance(TimeSpan.FromMinutes(1));
        other.Dispose();

        await adding.OkAsync();
    }

    /// <summary>A server that ends between the two would add the calendar once more.</summary>
    [Fact]
    public async Task Source_lasts_only_with_its_answer()
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { FetchPrivateAddresses = true, Log = NullLoggerProvider.Instance });
        _ida = await backend.AddAccountAsync();
        // The trigger makes SQLite abort each insert into KeptAnswers, which stands for a server
        // that ends after adding the source and before keeping its answer.
        await backend.ReadAsync(db => db.Database.ExecuteSqlAsync($"CREATE TRIGGER Cut BEFORE INSERT ON KeptAnswers BEGIN SELECT RAISE(ABORT, 'cut'); END"));

        // The answer is not looked at, as the request is bound to fail. It carries a key, for
        // which an answer has to be kept.
        await _ida.SendAsync(HttpMethod.Post, "/api/calendar/sources/ics", new { display_name = "Cours", url = Address }, "key");

        // No source may remain, so source and answer must be stored together or not at all.
        // Counting the whole table works because this backend belongs to the test alone.
        Assert.Equal(0, await backend.ReadAsync(db => db.CalendarSources.CountAsync()));
    }

    [Fact]
    public async Task Broken_feed_is_told_and_switched_off_after_a_week()
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { FetchPrivateAddresses = true, AccessTokenSeconds = 100 * 86400 });
        _ida = await backend.AddAccountAsync();
        _feed = ["UID:a|DTSTART:20250312T130000Z|SUMMARY:Cours"];
        var source = await AddAsync();
        _isBroken = true;
        Assert.Equal(HttpStatusCode.BadRequest, (await _ida.PostAsync($"/api/calendar/sources/{source}/sync")).Status);
        // A new address is tried at once and refused if it fails, whereas the next request, which
        // keeps the address and changes the colour, goes through although the feed is still
        // broken.
        Assert.Equal(HttpStatusCode.BadRequest, (await _ida.PatchAsync($"/api/calendar/sources/{source}", new { enabled = true, url = Address + "?new" })).Status);
        Assert.Equal(HttpStatusCode.NoContent, (await _ida.PatchAsync($"/api/calendar/sources/{source}", new { enabled = true, color = "#112233" })).Status);
        var failing = await SourceAsync();
        // The clock has not moved since the first failure, so the time can be compared to the
        // second. One failure alone does not switch the source off.
        Assert.Equal(($"{backend.Time.GetUtcNow():s}Z", true), (failing.GetProperty("first_failed_at").GetString(), failing.GetProperty("enabled").GetBoolean()));

        for (var day = 0; day < 8; day++)
            backend.Time.Advance(TimeSpan.FromDays(1));
        // The fetches run in the background and may lag behind the clock, so each try moves it on
        // by another hour until the source is off.
        await TestBackend.EventuallyAsync(async () =>
        {
            backend.Time.Advance(TimeSpan.FromHours(1));
            return !(await SourceAsync()).GetProperty("enabled").GetBoolean();
        });

        Assert.Equal("too_many_failures", (await SourceAsync()).GetProperty("disabled_reason").GetString());
        Assert.Equal("calendar_source", Assert.Single(await _ida.ItemsAsync("/api/notifications")).Word("kind"));
        Assert.Equal(HttpStatusCode.BadRequest, (await _ida.PatchAsync($"/api/calendar/sources/{source}", new { enabled = true })).Status);
        // The event is still listed. Switching off after failures hides nothing, unlike switching
        // off by the user, which empties the list in Source_takes_its_events_along.
        Assert.Single(await EventsAsync());
        _isBroken = false;
        Assert.Equal(HttpStatusCode.NoContent, (await _ida.PatchAsync($"/api/calendar/sources/{source}", new { enabled = true })).Status);
        Assert.Equal(JsonValueKind.Null, (await SourceAsync()).GetProperty("first_failed_at").ValueKind);
    }

    [Fact]
    public async Task Saving_a_failing_source_tries_it_again()
    {
        var path = $"/api/calendar/sources/{await AddAsync()}";
        _isBroken = true;
        // Fails and sets first_failed_at. The source was added with an empty feed, so the event
        // found at the end can only come from the fetch made by the PATCH.
        await _ida.PostAsync(path + "/sync");
        (_isBroken, _feed) = (false, ["UID:a|DTSTART:20250312T130000Z"]);

        await _ida.PatchAsync(path, new { enabled = true });

        Assert.Single(await EventsAsync());
        Assert.Equal(JsonValueKind.Null, (await SourceAsync()).GetProperty("first_failed_at").ValueKind);
    }

    /// <summary>
    /// Disabling and deleting take all events out of the list, archiving only those to come.
    /// Enabling brings back both, also after archiving.
    /// </summary>
    [Theory]
    [InlineData("disable", "")]
    [InlineData("archive", "Passé")]
    [InlineData("delete", "")]
    [InlineData("disable enable", "Passé Cours")]
    [InlineData("archive enable", "Passé Cours")]
    public async Task Source_takes_its_events_along(string steps, string expected)
    {
        _feed = ["UID:past|DTSTART:20250310T090000Z|SUMMARY:Passé", "UID:next|DTSTART:20250320T090000Z|SUMMARY:Cours"];
        var path = $"/api/calendar/sources/{await AddAsync()}";

        foreach (var step in steps.Split(' '))
        {
            var answer = step switch
            {
                "archive" => await _ida.PostAsync(path + "/archive"),
                "delete" => await _ida.DeleteAsync(path),
                _ => await _ida.PatchAsync(path, new { enabled = step == "enable" }),
            };
            Assert.Equal(HttpStatusCode.NoContent, answer.Status);
        }

        Assert.Equal(expected, string.Join(' ', (await EventsAsync()).Select(item => item.GetProperty("title").GetString())));
    }

    [Fact]
    public async Task Source_archived_while_its_new_address_is_fetched_stays_so()
    {
        _feed = ["UID:past|DTSTART:20250310T090000Z|SUMMARY:Passé", "UID:next|DTSTART:20250320T090000Z|SUMMARY:Cours"];
        var path = $"/api/calendar/sources/{await AddAsync()}";
        // isAsked tells that the server has the request, end lets it answer. Between the two the
        // fetch is surely under way.
        var (isAsked, end) = (new TaskCompletionSource(), new TaskCompletionSource());
        _answer = async response =>
        {
            isAsked.SetResult();
            await end.Task;
            await response.WriteAsync(FeedFileTests.Feed(_feed));
        };
        // Not awaited, since it cannot finish before end is set. Archiving must fall between the
        // request and its answer; the change still succeeds, but its "enabled" must not undo the
        // newer archiving.
        var change = _ida.PatchAsync(path, new { enabled = true, url = Address.Replace("feed", "odd") });
        await isAsked.Task;

        await _ida.PostAsync(path + "/archive").SucceedsAsync();
        end.SetResult();
        await change.SucceedsAsync();

        Assert.Equal("user_archived", (await SourceAsync()).GetProperty("disabled_reason").GetString());
        Assert.Equal("Passé", Assert.Single(await EventsAsync()).GetProperty("title").GetString());
    }

    [Theory]
    [InlineData("ftp://example.org/feed.ics")]
    [InlineData("http://example.org/feed.ics")]
    [InlineData("feed.ics")]
    [InlineData("")]
    [InlineData("http://127.0.0.1:1/feed.ics")]
    public async Task Address_without_a_feed_is_refused_and_nothing_is_kept(string url)
    {
        Assert.Equal(HttpStatusCode.BadRequest, (await _ida.PostAsync("/api/calendar/sources/ics", new { display_name = "Cours", url })).Status);

        // The account has a source with the provider "internal" that was not added here, so
        // "nothing is kept" means that this is the only one.
        Assert.Equal("internal", Assert.Single((await _ida.GetAsync("/api/calendar/sources")).Body.EnumerateArray()).GetProperty("provider").GetString());
    }

    private async Task<int> AddAsync()
    {
        var answer = await _ida.PostAsync("/api/calendar/sources/ics", new { display_name = "Cours", url = Address });
        Assert.Equal(HttpStatusCode.OK, answer.Status);
        return answer.Body.GetProperty("source").GetProperty("id").GetInt32();
    }

    /// <summary>
    /// Skips the "internal" source that is listed too, and throws if there is no feed.
    /// </summary>
    private async Task<JsonElement> SourceAsync() =>
        (await _ida.GetAsync("/api/calendar/sources")).Body.EnumerateArray().First(source => source.GetProperty("provider").GetString() == "ics");

    /// <summary>
    /// The tests pick events by index and so rely on the order of the answer. The default range
    /// covers the dates in most feeds; wider ones have to be given.
    /// </summary>
    private async Task<List<JsonElement>> EventsAsync(string from = "2025-03-01", string to = "2025-04-30") =>
        [.. (await _ida.GetAsync($"/api/calendar/events?from={from}&to={to}")).Body.EnumerateArray()];

    /// <summary>
    /// The event is named by its source, external id, recurrence id and start instead of its id.
    /// Values are copied as they are, null included, and fields missing from the annotation are not
    /// sent, so a test can set one thing alone.
    /// </summary>
    private async Task AnnotateAsync(JsonElement item, object annotation)
    {
        var body = JsonSerializer.SerializeToNode(annotation)!;
        foreach (var key in new[] { "source_id", "external_id", "recurrence_id" })
            body[key] = JsonSerializer.SerializeToNode(item.GetProperty(key));
        body["start_utc"] = item.GetProperty("start").GetString();
        Assert.Equal(HttpStatusCode.NoContent, (await _ida.PostAsync("/api/calendar/annotations/upsert", body)).Status);
    }

    private static WebApplication CreateWeb()
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        return builder.Build();
    }
}
