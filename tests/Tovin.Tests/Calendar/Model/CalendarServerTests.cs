/*
 * Checks what the calendar does with answers of the server: good, broken, late or refused. A test
 * scripts the answers by the beginning of the request, lets the calendar fetch or patch, and then
 * looks at the titles of a day or at the recorded calls. Time moves when a test advances it, which
 * is how the repeated request after 30 seconds is set off. Events added by hand stand for what was
 * known before the answer came.
 */
using Avalonia.Headless.XUnit;
using Tovin.Calendar;

namespace Tovin.Tests;

public class CalendarServerTests : CalendarTest
{
    /// <summary>
    /// The kind of source decides how a change is saved: events of source 1 are patched themselves,
    /// those of the feed, source 2, get an annotation.
    /// </summary>
    private const string Sources = """[{"id": 1, "provider": "internal", "enabled": true}, {"id": 2, "provider": "ics", "enabled": true}]""";

    private static readonly DateTime Day = new(2025, 3, 4);

    public CalendarServerTests() => server.Answer(SourcesCall, Sources);

    [AvaloniaTheory]
    [InlineData("a failure", null)]
    [InlineData("the log-in page of a public network", "<html>")]
    [InlineData("an object", "{}")]
    [InlineData("nothing", "")]
    [InlineData("a list of something else", "[1]")]
    [InlineData("events without id", """[{"start": "2025-03-04T09:00:00Z"}]""")]
    [InlineData("events without time", """[{"id": 5}]""")]
    [InlineData("one broken event among good ones", """[{"id": 5, "start": "2025-03-04T09:00:00Z"}, {"id": 6, "start": "2025-03-04T09:00:00Z", "annotation": {"tags": [7]}}]""")]
    public async Task What_is_known_stays_until_the_server_answers_again(string what, string? nonsense)
    {
        SetAccount(11);
        Add(Event(1, "10:00", "11:00", title: "known"));
        // The null row pairs a status of 503 with a valid empty list, so the status alone must
        // keep that list from wiping the day. The other rows come with 200 and must be refused for
        // their content.
        server.Answer("", nonsense ?? "[]", nonsense == null ? 503 : 200);

        // In the last row one tag is a number instead of a string, and that refuses the whole
        // answer, the good event included.
        Assert.False(await calendar.FetchEventsAsync(Day, Day), what);
        Assert.Equal("known", Titles("2025-03-04"));

        var refreshed = new TaskCompletionSource();
        calendar.onCalendarEventAction.Listen(new Lifetime(), () => refreshed.TrySetResult());
        // Has to be in place before the clock moves, because the repeated request is sent without
        // a further call from here.
        Answer(Event(1, "10:00", "11:00", title: "fresh"));
        time.Advance(TimeSpan.FromSeconds(30));
        await UntilAsync(() => refreshed.Task.IsCompleted && Titles("2025-03-04") == "fresh");
    }

    [AvaloniaFact]
    public async Task Days_that_always_fail_do_not_keep_the_others_from_being_asked_for_again()
    {
        server.Refuse("");
        // Two ranges have now failed, the one of 2024 first. It goes on failing below, and must
        // not hold up the request for the other.
        await calendar.FetchEventsAsync(Day.AddYears(-1), Day.AddYears(-1));
        await calendar.FetchEventsAsync(Day, Day);
        Answer(Event(1, "10:00", "11:00", title: "fresh"));
        server.Refuse("GET /api/calendar/events?from=2024");
        time.Advance(TimeSpan.FromSeconds(30));
        await UntilAsync(() => Titles("2025-03-04") == "fresh");
    }

    [AvaloniaFact]
    public async Task Only_the_days_that_the_server_has_named_are_known_the_next_time_free_ones_too()
    {
        SetAccount(13);
        Answer(Event(1, "10:00", "11:00"));
        await calendar.FetchEventsAsync(Day, Day.AddDays(1));
        // Setting the account again loads it anew, so what is known now comes from what was
        // stored.
        SetAccount(13);
        // The fetch named 4 and 5 March. The 5th has no event but counts as known, while the days
        // on either side do not.
        Assert.Equal([false, true, true, false], Enumerable.Range(-1, 4).Select(day => calendar.IsKnown(Day.AddDays(day))));
        // A week is known when its seven days are, and here two are.
        Assert.False(calendar.IsKnown(Day, CalendarManager.Period.Week));
    }

    [AvaloniaFact]
    public async Task An_older_answer_never_undoes_a_newer_change()
    {
        SetAccount(12);
        await calendar.FetchSourcesAsync();
        var (rated, deleted) = (Add(Event(1, "10:00", "11:00")), Add(Event(2, "10:00", "11:00", title: "deleted")));
        // Both fetches will bring this old state: the first event unrated, the second still there,
        // the third missing.
        Answer(rated.GetDataAsDic(), deleted.GetDataAsDic());
        server.Answer("PATCH", Saved(Event(1, "10:00", "11:00", title: "rated", more: """{"annotation": {"extra": {"thumb": "up"}}}""")));
        // Requests are held back until these are disposed, which lets the test choose the order of
        // the answers.
        var (slow, patched) = (server.Hold("GET"), server.Hold("PATCH"));

        var thumb = Parse("""{"annotation": {"extra": {"thumb": "up"}}}""");
        // One fetch starts before the patch and one while it is under way; both answers are older
        // than its result.
        var before = calendar.FetchEventsAsync(Day, Day);
        var patch = calendar.PatchEventAsync(rated, () => new(thumb, []));
        var during = calendar.FetchEventsAsync(Day, Day);
        calendar.RemoveItem(deleted, true);
        Add(Event(3, "10:00", "11:00", title: "new"));
        // The patch is let through first, so the old answers arrive after the newer state is in
        // place.
        patched.Dispose();
        Assert.True(await patch);
        slow.Dispose();
        // The fetches still succeed: their outdated parts are passed over, not treated as
        // failures.
        Assert.True(await before && await during);

        Assert.Equal("new rated", Titles("2025-03-04"));
        Assert.Equal("up", rated.annotation!.extra!.thumb);
    }

    [AvaloniaTheory]
    [InlineData("own", 1, null, "PATCH /calendar/events/5 {\"title\":\"B\"}")]
    [InlineData("own, series", 1, "all", "PATCH /calendar/events/5 {\"title\":\"B\",\"scope\":\"all\"}")]
    [InlineData("of a feed", 2, "single", "POST /calendar/annotations/upsert {\"color\":\"#000000\",\"extra\":{\"thumb\":\"up\"},WHICH}")]
    [InlineData("of a feed, series", 2, "all", "POST /calendar/annotations/upsert {\"extra\":{\"thumb\":\"up\"},WHICH}", "POST /calendar/events/5/annotation-scope {\"scope\":\"all\",\"annotation\":{\"color\":\"#000000\"}}")]
    [Stays("zone=Europe/Paris", "the request names the moment")]
    public async Task Saves_a_change_the_way_the_events_calendar_allows(string what, int source, string? scope, params string[] expected)
    {
        // Names one occurrence of a feed's event. 10:00 in Paris is 09:00 UTC in March, so the
        // row's fixed time zone is needed for this text to match.
        const string Which = "\"source_id\":2,\"external_id\":\"e\",\"recurrence_id\":\"r\",\"start_utc\":\"2025-03-04T09:00:00.0000000Z\"";
        var record = Event(5, "10:00", "11:00", energy: -3, more: $$$"""{"source_id": {{{source}}}, "external_id": "e", "recurrence_id": "r", "recurrence": {"frequency": "DAILY"}}""");
        var item = Add(record);
        server.Answer("PATCH", Saved(record));
        server.Answer("POST", Saved(record));
        server.Answer("POST /api/calendar/annotations/upsert", "", 204);

        // The callback gives the change in two forms, as fields of the event and as an annotation,
        // and the source decides which is sent. For a whole series of a feed the annotation is
        // split: the thumb stays with the one occurrence, the colour goes to all.
        var saved = await calendar.PatchEventAsync(item, () => new(Parse("""{"title": "B"}"""), Parse("""{"color": "#000000", "extra": {"thumb": "up"}}""")), scope);

        Assert.True(saved, what);
        // Reading requests are left out, as the next check but one looks at them.
        var sent = server.calls.Where(call => call.method != "GET").Select(call => call.ToString().Replace(" /api", " "));
        Assert.Equal(expected.Select(request => request.Replace("WHICH", Which)), sent);
        // A change to a whole series makes the calendar fetch the to-do lists again; a change to
        // one event does not.
        Assert.Equal(scope == "all" ? 1 : 0, server.Calls("GET /api/todo/lists").Count);
        Assert.Equal((-3, "7"), (item.plannedEnergy, item.tags![0]));
    }

    [AvaloniaFact]
    public async Task A_moved_event_of_a_feed_stays_where_it_was_put()
    {
        var item = Add(Event(5, "10:00", "11:00", more: """{"source_id": 2, "annotation_source": {"has_occurrence_override": false}}"""));
        server.Answer("POST", "", 204);

        // The new time is laid over the feed's own. The event is shown on the 6th, while its
        // startDate keeps the 4th.
        await calendar.PatchEventAsync(item, () => new([], Parse("""{"extra": {"override": {"start": "2025-03-06T09:00:00Z", "end": "2025-03-06T10:00:00Z"}}}""")));

        Assert.Equal(("", "x"), (Titles("2025-03-04"), Titles("2025-03-06")));
        Assert.Equal(4, item.startDate.Day);
    }

    [AvaloniaFact]
    public async Task A_refused_change_leaves_the_event_and_later_answers_count_again()
    {
        var item = Add(Event(1, "10:00", "11:00", title: "A"));
        server.Refuse("PATCH");

        Assert.False(await calendar.PatchEventAsync(item, () => new(Parse("""{"title": "B"}"""), [])));
        Assert.Equal("A", Titles("2025-03-04"));

        // A refused patch must not go on shielding the event, or this newer title would be passed
        // over like an outdated one.
        Answer(Event(1, "10:00", "11:00", title: "C"));
        await calendar.FetchEventsAsync(Day, Day);
        Assert.Equal("C", Titles("2025-03-04"));
    }
}
