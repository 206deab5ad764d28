/*
 * Checks how calendar records become items, rules and sources, and how these are shown and stored
 * again. The tests build a record as JSON, often with the Event helper, read it through Parse and
 * compare texts or times with a table; those that need the calendar hand the record to Add.
 * Expected times are those of Paris unless a test sets another zone, an hour ahead of UTC in
 * winter and two in summer. Tests that compare displayed text load the packaged texts first.
 */
using Avalonia.Headless.XUnit;
using Tovin.Calendar;

namespace Tovin.Tests;

[Stays("zone=Europe/Paris", "the tables tell moments by the clock there")]
public class CalendarItemTests : CalendarTest
{
    /// <summary>
    /// The table walks through the places where clock and calendar slip. For "another offset",
    /// 09:30 at +05:30 is 04:00 UTC and so 05:00 in Paris; a time without offset is taken as local,
    /// and one that the clocks leave out moves an hour on, from 02:30 to 03:30.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("an ordinary day", "2025-03-04T09:30:00Z", "2025-03-04 10:30")]
    [InlineData("before the clocks go forward", "2025-03-30T00:59:00Z", "2025-03-30 01:59")]
    [InlineData("after it", "2025-03-30T01:00:00Z", "2025-03-30 03:00")]
    [InlineData("the hour that comes twice", "2025-10-26T00:30:00Z", "2025-10-26 02:30")]
    [InlineData("its second time", "2025-10-26T01:30:00Z", "2025-10-26 02:30")]
    [InlineData("a leap day", "2028-02-28T23:00:00Z", "2028-02-29 00:00")]
    [InlineData("New Year", "2024-12-31T23:00:00Z", "2025-01-01 00:00")]
    [InlineData("another offset", "2025-03-04T09:30:00+05:30", "2025-03-04 05:00")]
    [InlineData("no offset", "2025-03-04T09:30:00", "2025-03-04 09:30")]
    [InlineData("an hour that does not exist", "2025-03-30T02:30:00", "2025-03-30 03:30")]
    public void Shows_local_times(string what, string start, string expected)
    {
        var item = new CalendarItem(Parse($$"""{"id": 1, "start": "{{start}}"}"""));

        // Compares by hand so that a failure can name the case.
        Assert.True(expected == item.startDate.ToString("yyyy-MM-dd HH:mm"), $"{what}: {item.startDate}");
        // Sends the item through its own stored form before it is added, so a shift that only
        // storing brings about shows up as another day.
        Assert.Equal(DateOnly.Parse(expected[..10]), DateOnly.FromDateTime(Add(item.GetDataAsDic()).startDate));
        Assert.Same(calendar.GetItemFromId("1"), Assert.Single(calendar.GetItemsForDay(DateTime.Parse(expected))!));
    }

    /// <summary>
    /// The record holds midnight in Paris, 23:00 UTC the evening before. By the local clock that
    /// would be 19:00 on the 4th in Martinique, yet a whole day has to stay on the 5th in whatever
    /// zone it is looked at.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("America/Martinique")]
    [InlineData("UTC")]
    [InlineData("Indian/Reunion")]
    public void Whole_days_are_the_same_all_over_the_world(string zone)
    {
        L.LoadPackagedTexts();
        time.SetLocalTimeZone(TimeZoneInfo.FindSystemTimeZoneById(zone));
        var item = Add(Event(1, "2025-03-04T23:00:00Z", "2025-03-05T23:00:00Z", energy: -8, title: "Loyer", more: """{"all_day": true}"""));
        var rule = new CalendarRecurrence(CalendarRecurrence.CreateNewDataDic());
        rule.SetUntil(new DateTime(2025, 3, 31, 23, 59, 59));

        Assert.Equal("Loyer", Titles("2025-03-05"));
        // The end of the rule keeps the offset of Paris in summer time, +02:00, though the local
        // zone is another one.
        Assert.Equal("2025-03-31T23:59:59.0000000+02:00", rule.until);
        Assert.EndsWith("31/03/2025", rule.GetDisplayText());
        // The cost of 8 is spread over the day: nothing is gone at midnight, half at noon (10 - 4
        // = 6), nearly all at the last moment (2). The day is not over before the next midnight.
        foreach (var (now, energy) in new[] { ("2025-03-05T00:00", 10), ("2025-03-05T12:00", 6), ("2025-03-05T23:59:59.9", 2) })
        {
            SetNow(now);
            Assert.Equal((energy, false), (Math.Round(calendar.GetEnergyNow(new(Parse("""{"max_per_day": 10}"""))), 2), item.isOver));
        }
        SetNow("2025-03-06T00:00");
        Assert.True(item.isOver);
    }

    [AvaloniaFact]
    public void Is_the_same_after_it_was_stored()
    {
        // The id is 2^53 + 1, which a double can't hold, so reading it as a floating-point number
        // would change its last digit.
        const string Record = """
            {"id":9007199254740993,"source_id":3,"external_id":"e","recurrence_id":"20250304T093000Z","series_id":"s",
            "start":"2025-03-04T09:30:00.0000000Z","end":"2025-03-04T10:30:00.0000000Z","location":"B12","title":"Chimie","description":"d","all_day":false,
            "annotation":{"color":"#7F3FFF","energy_points":null,"energy_planned_points":-3,"tags":["1","2"],
            "extra":{"override":{"start":"2025-03-05T09:30:00.0000000Z","title":"Physique"},"thumb":"up"}},
            "recurrence":{"frequency":"WEEKLY","by_week_day":["TU"],"count":4,"interval":2},
            "annotation_source":{"has_series_base":true,"has_range_override":false,"has_occurrence_override":true,"range_effective_from_utc":null},
            "reminders":[{"id":"5","offset_minutes":15,"scope":"all"}],"has_todo_lists":true,"tzid":"Asia/Tokyo"}
            """;
        // The record is broken into lines for reading only; the stored text has none, and the
        // comparison is to the letter, order of the keys included.
        var text = Record.ReplaceLineEndings("");

        Assert.Equal(text, JSON.Serialize(new CalendarItem(Parse(text)).GetDataAsDic()));
    }

    /// <summary>
    /// An override counts only if it has a value, differs from the feed's and is confirmed by the
    /// server's flag. When only the start is moved, past the feed's end, the end is drawn along:
    /// 12:00 UTC is 13:00 in Paris, so the event shows 13:00-13:00.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("all changed", """{"title": "B", "location": "L", "start": "2025-03-05T09:00:00Z", "end": "2025-03-05T10:00:00Z", "all_day": true}""", "true", "B L 05 10:00-11:00 True, changed")]
    [InlineData("empty values", """{"title": "", "location": ""}""", "true", "A K 04 10:00-12:00 False, as it was")]
    [InlineData("equal values", """{"title": "A", "all_day": false}""", "true", "A K 04 10:00-12:00 False, as it was")]
    [InlineData("a start after the feed's end", """{"start": "2025-03-04T12:00:00Z"}""", "true", "A K 04 13:00-13:00 False, changed")]
    [InlineData("the server knows of no change", """{"title": "B"}""", "false", "A K 04 10:00-12:00 False, as it was")]
    public void Shows_the_users_changes_first(string what, string changed, string isChanged, string expected)
    {
        var item = new CalendarItem(Event(1, "10:00", "12:00", title: "A", more: $$$"""
            {"location": "K", "annotation": {"extra": {"override": {{{changed}}}}}, "annotation_source": {"has_occurrence_override": {{{isChanged}}}}}
            """));

        var shown = $"{item.titleWithOverride} {item.locationWithOverride} {item.startDateWithOverride:dd HH:mm}-{item.endDateWithOverride:HH:mm} {item.allDayWithOverride}";
        Assert.True(expected == $"{shown}, {(item.hasOverride ? "changed" : "as it was")}", $"{what}: {shown}");
    }

    /// <summary>
    /// Taking away a tag worth -2 turns a planned -3 into -1, and an actual -5 into -3. An event
    /// that has begun without an actual value must not be given one; before the start, the planned
    /// value stands for it.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("to come", "11:00", null, -1, -1)]
    [InlineData("begun, with an actual value", "09:00", -5, -1, -3)]
    [InlineData("begun, without", "09:00", null, -1, null)]
    public void Loses_the_energy_of_a_deleted_tag(string what, string start, int? actual, int planned, int? left)
    {
        var item = new CalendarItem(Event(1, start, "12:00", energy: -3));
        if (actual != null)
            item.annotation!.SetActualEnergy(actual.Value);

        // Has to change nothing: if it counted, the planned energy would end at +1 and not at -1.
        item.RemoveTagAndAdjustEnergy("8", -2); // not one of its tags
        item.RemoveTagAndAdjustEnergy("7", -2);

        Assert.True(planned == item.plannedEnergy && left == (item.hasActualEnergy ? item.actualEnergy : null), what);
        Assert.Empty(item.tags!);
    }

    /// <summary>
    /// Case and spaces in the frequency don't matter, unknown weekdays are passed over, and a count
    /// wins over an end date. A frequency that the texts don't know gives an empty text, not an
    /// error.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("""{"frequency": "DAILY"}""", "Chaque jour")]
    [InlineData("""{"frequency": "weekly ", "interval": 1, "by_week_day": ["TH"]}""", "Chaque semaine le jeudi")]
    [InlineData("""{"frequency": "WEEKLY", "interval": 2, "by_week_day": ["MO", "", "XX", "TH"], "count": 10}""", "Toutes les 2 semaines le lundi et le jeudi, 10 fois")]
    [InlineData("""{"frequency": "WEEKLY", "by_week_day": ["MO", "TU", "SU"], "until": "2025-06-30T21:59:59Z"}""", "Chaque semaine les lundi, mardi et dimanche, jusqu’au 30/06/2025")]
    [InlineData("""{"frequency": "YEARLY", "interval": 3, "count": 1, "until": "2025-06-30T21:59:59Z"}""", "Tous les 3 ans, une seule fois")]
    [InlineData("""{"frequency": "HOURLY", "count": 3}""", "")]
    public void Says_how_it_repeats(string rule, string expected)
    {
        L.LoadPackagedTexts();
        // The language is Russian but the expected texts are French, so the rule has to be told in
        // French here as well.
        L.SetLanguage(SystemLanguage.Russian);

        Assert.Equal(expected, new CalendarRecurrence(Parse(rule)).GetDisplayText());
    }

    /// <summary>A choir in Paris on Mondays at one in the morning.</summary>
    [AvaloniaTheory]
    [InlineData("Europe/Paris", "Chaque semaine le lundi, jusqu’au 30/06/2025")]
    [InlineData("America/Guadeloupe", "Chaque semaine le dimanche, jusqu’au 29/06/2025")]
    [InlineData("Asia/Tokyo", "Chaque semaine le lundi, jusqu’au 30/06/2025")]
    public void A_rule_is_shown_by_the_users_calendar_and_served_by_the_clocks_of_its_series(string here, string expected)
    {
        L.LoadPackagedTexts();
        L.SetLanguage(SystemLanguage.French);
        time.SetLocalTimeZone(TimeZoneInfo.FindSystemTimeZoneById(here));
        // Midnight UTC is Monday 01:00 in Paris and 09:00 in Tokyo, but Sunday 20:00 in
        // Guadeloupe. There the weekday of the rule and its last day both move back by one.
        var item = new CalendarItem(Event(1, "2025-03-10T00:00:00Z", "2025-03-10T01:00:00Z", more: """
            {"tzid": "Europe/Paris", "recurrence": {"frequency": "WEEKLY", "by_week_day": ["MO"], "until": "2025-06-30T21:59:59Z"}}
            """));

        Assert.Equal(expected, item.shownRecurrence!.GetDisplayText());
        // The way back: from whatever zone the rule was shown in, the server must get Monday and
        // the end of 30 June in Paris again, or saving would shift the series.
        var served = new SeriesClocks(item.zoneId, item.startTimestamp, false).ToServed(item.shownRecurrence);
        Assert.Equal(("MO", "2025-06-30T23:59:59.0000000+02:00"), (Assert.Single(served.byWeekDay!), served.until));
    }

    /// <summary>
    /// The end of a whole day is the midnight after it, so an event stored up to 8 April is said to
    /// last until the 7th, and one of a single day names no end.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("2025-04-05T08:00", "2025-04-05T09:30", false, "05/04/2025 - 08:00 - 09:30 - x")]
    [InlineData("2025-04-05T00:00", "2025-04-06T00:00", true, "05/04/2025 - Toute la journée - x")]
    [InlineData("2025-04-05T00:00", "2025-04-08T00:00", true, "05/04/2025 - 07/04/2025 - x")]
    [InlineData("2025-04-05T18:00", "2025-04-07T12:00", false, "05/04/2025 18:00 - 07/04/2025 12:00 - x")]
    public void Says_in_a_line_when_it_is(string start, string end, bool allDay, string expected)
    {
        L.LoadPackagedTexts();
        L.SetLanguage(SystemLanguage.French);
        Assert.Equal(expected, new CalendarItem(Event(1, start, end, more: allDay ? """{"all_day": true}""" : null)).GetEventSummaryLine());
    }

    /// <summary>
    /// Four hours across midnight read as one evening, so no second day is named. From ten to ten
    /// the hours alone would mislead, so both days are said.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("03-04 22:00", "03-05 02:00", false, "mardi 4 mars, de 22 h à 2 h")]
    [InlineData("03-04 10:00", "03-05 10:00", false, "du mardi 4 mars à 10 h au mercredi 5 mars à 10 h")]
    [InlineData("03-04 00:00", "03-05 00:00", true, "mardi 4 mars, toute la journée")]
    [InlineData("03-04 00:00", "03-07 00:00", true, "du mardi 4 mars au jeudi 6 mars, toute la journée")]
    public void Says_its_last_day_where_the_times_do_not(string start, string end, bool allDay, string expected)
    {
        L.LoadPackagedTexts();
        L.SetLanguage(SystemLanguage.French);

        Assert.Equal(expected, AccessibilityLabels.SpokenRange(DateTime.Parse("2025-" + start), DateTime.Parse("2025-" + end), allDay));
    }

    [AvaloniaFact]
    public void A_calendar_is_read_again_from_its_own_record()
    {
        // The two moments have different offsets on purpose: 08:00+01:00 has to come out as 08:00
        // on the clock in Paris.
        var served = new CalendarSource(Parse("""
            {"id": 2, "provider": "ics", "url": "https://a.example/b", "enabled": true,
             "last_synced_at": "2025-03-01T08:00:00+01:00", "first_failed_at": "2025-03-02T08:00:00Z"}
            """));

        // Reads the source from what it writes itself, so a field lost or renamed on the way shows
        // up in the comparison. A next synchronisation that was never given stays null.
        var read = new CalendarSource(Parse(JSON.Serialize(served.GetDataAsDic())));

        Assert.Equal(
            ("2", "https://a.example/b", CalendarSource.Health.FAILING, 2, new DateTime(2025, 3, 1, 8, 0, 0), null),
            (read.id, read.url, read.health, read.brokenDays, read.lastSyncedAt, read.nextSyncedAt));
    }
}
