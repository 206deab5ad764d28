/*
 * Checks how the calendar keeps, finds and sums events in memory, without a server answer of its
 * own. Each test puts events in with Add and then asks the calendar by day, week, words, tags or
 * energy. A time without a date, such as "10:00", falls on Tuesday 4 March 2025, the day on which
 * the test clock stands. Results are compared as joined titles, day numbers or curve steps, so one
 * string shows what is present, what is missing and in which order.
 */
using Avalonia.Headless.XUnit;
using Tovin.Accounts;
using Tovin.Calendar;

namespace Tovin.Tests;

public class CalendarManagerTests : CalendarTest
{
    /// <summary>
    /// A day starts with 10 points, so a day's curve begins at 10 and a week's at 7 × 10 = 70.
    /// </summary>
    private static readonly UserEnergySettings Settings = new(Parse("""{"max_per_day": 10, "threshold_per_day": 6}"""));

    [AvaloniaFact]
    public void A_week_goes_from_Monday_to_Sunday_over_the_end_of_a_year()
    {
        Add(Event(1, "2024-12-29T10:00", "2024-12-29T11:00", title: "before"));
        Add(Event(2, "2024-12-30T00:00", "2024-12-30T01:00", title: "monday"));
        Add(Event(3, "2024-12-31T23:00", "2025-01-01T01:00", title: "night"));
        Add(Event(4, "2025-01-05T23:59", "2025-01-06T02:00", title: "sunday"));
        Add(Event(5, "2025-01-06T00:00", "2025-01-06T02:00", title: "after"));

        // 5 January 2025 is a Sunday, so its week has to reach back to Monday 30 December and
        // across the year.
        var days = calendar.GetItems(new DateTime(2025, 1, 5, 23, 0, 0), CalendarManager.Period.Week)!;

        // There is one entry for each day, empty when the day is free. The event over New Year's
        // night is listed under 31 December alone, as this query goes by the day of the start.
        Assert.Equal(["monday", "night", "", "", "", "", "sunday"], days.Select(Titles));
    }

    /// <summary>Its first day alone counts for the energy.</summary>
    [AvaloniaTheory]
    [InlineData("a weekend away", "2025-03-07T18:00", "2025-03-09T16:00", false, "7 8 9")]
    [InlineData("whole days", "2025-03-07T00:00", "2025-03-09T00:00", true, "7 8")]
    [InlineData("a day and a night out", "2025-03-07T10:00", "2025-03-08T04:00", false, "7")]
    [InlineData("a night train", "2025-03-07T22:00", "2025-03-08T09:00", false, "7 8")]
    [InlineData("until midnight", "2025-03-07T20:00", "2025-03-08T00:00", false, "7")]
    public void An_event_shows_on_each_day_that_it_fills(string what, string start, string end, bool allDay, string expected)
    {
        // The end is exclusive: whole days from the 7th to the 9th fill the 7th and 8th, and an
        // event until midnight stays on one day. A last night that ends at 04:00 adds no day,
        // while one that ends at 09:00 does.
        var item = Add(Event(1, start, end, more: allDay ? """{"all_day": true}""" : null));
        // The name of the case is compared along with the days so that a failure tells which row
        // broke.
        Assert.Equal((what, expected), (what, Days(calendar.GetShownItems)));
        Assert.Equal(expected, Days(day => calendar.GetItemsWithConditions(null, null, day, day)));
        // Unlike the two queries above, this one goes by the start, so even the weekend is found
        // on the 7th alone. It may give null for a day, hence the empty list.
        Assert.Equal("7", Days(day => calendar.GetItemsForDay(day) ?? []));
        calendar.RemoveItem(item, false);
        Assert.Equal("", Days(calendar.GetShownItems));

        // Asks for each day from 1 to 20 March and joins the numbers of those with a hit, as in "7
        // 8 9".
        static string Days(Func<DateTime, IEnumerable<CalendarItem>> find) =>
            string.Join(' ', Enumerable.Range(1, 20).Where(day => find(new DateTime(2025, 3, day)).Any()));
    }

    [AvaloniaFact]
    public void A_merge_updates_adds_moves_and_removes_within_its_days_only()
    {
        var moved = Add(Event(1, "2025-03-10T10:00", "2025-03-10T11:00", title: "moved"));
        Add(Event(2, "2025-03-31T23:30", "2025-04-01T01:00", title: "gone"));
        Add(Event(3, "2025-04-01T00:00", "2025-04-01T01:00", title: "outside"));
        Add(Event(5, "2025-02-26T10:00", "2025-03-02T18:00", title: "away")); // until the first of these days
        Add(Event(6, "2025-02-26T10:00", "2025-02-28T18:00", title: "before"));

        // The served list replaces what is known from 1 to 31 March. The time of day of the last
        // date must not matter: the event at 23:30 on the 31st goes although the range ends at
        // 15:00. Event 5 begins in February but reaches into March, so its absence from the answer
        // removes it too, while event 6 ends before the range and stays.
        calendar.InitItems(
            [ServedEvent.Read(Event(1, "2025-03-12T10:00", "2025-03-12T11:00", title: "moved")), ServedEvent.Read(Event(4, "2025-03-10T10:00", "2025-03-10T11:00", title: "new"))],
            new DateTime(2025, 3, 1), new DateTime(2025, 3, 31, 15, 0, 0), long.MaxValue - 1);

        // The gap between two bars is 31 March, left empty by the merge.
        Assert.Equal("before | new | moved |  | outside", string.Join(" | ", new[] { "2025-02-26", "2025-03-10", "2025-03-12", "2025-03-31", "2025-04-01" }.Select(Titles)));
        // The known object is updated in place, so whoever holds it sees the new time.
        Assert.Same(moved, calendar.GetItemFromId("1"));
    }

    [AvaloniaTheory]
    [InlineData(null, "", "Examen Sport Zumba")]
    [InlineData("  ", "", "Examen Sport Zumba")]
    [InlineData("EXAM", "", "Examen")]
    [InlineData("exam \"salle 4\"", "", "Examen Zumba")]
    [InlineData("4 zzz", "", "Sport Zumba")]
    [InlineData("\"\"", "", "Examen Sport Zumba")]
    [InlineData("zumba", "", "Zumba")]
    [InlineData("eps", "", "Zumba")]
    [InlineData("", "8,9", "Sport")]
    [InlineData("exam", "8", "")]
    public void Finds_events_by_words_and_tags(string? words, string tags, string expected)
    {
        // The words of a search are alternatives, while quotes make a phrase: "salle 4" in quotes
        // finds the place of event 3 but not the "4 tours" of event 2. Tags are alternatives too,
        // yet words and tags must both match, so "exam" with tag 8 finds nothing.
        Add(Event(1, "10:00", "11:00", title: "Examen", more: """{"annotation": null}"""));
        Add(Event(2, "10:00", "11:00", title: "Sport", more: """{"description": "4 tours", "annotation": {"tags": ["9"]}}"""));
        // Found by its own title as well as by the one laid over it, but shown under the latter.
        Add(Event(3, "10:00", "11:00", title: "EPS", more: """{"location": "Salle 4", "annotation": {"extra": {"override": {"title": "Zumba"}}}}"""));

        var ids = tags.Split(',', StringSplitOptions.RemoveEmptyEntries);
        Assert.Equal(expected, Titles(calendar.GetItemsWithConditions(words, ids)));
        Assert.Equal(expected, Titles(calendar.GetItemsWithConditions(words, ids, Clock.Now.Date, Clock.Now)));
    }

    [AvaloniaTheory]
    [InlineData("nothing", "", 10, "0:10")]
    [InlineData("one", "09:00-10:30-3", 7, "0:10 11:7")]
    [InlineData("two in one hour", "09:00-10:10-3 10:00-10:50-2", 5, "0:10 11:5")]
    [InlineData("a rest gives back", "08:00-09:00-4 12:00-13:00+6", 12, "0:10 9:6 13:12")]
    [InlineData("until midnight", "22:00-24:00-3", 7, "0:10 24:7")]
    [InlineData("over midnight", "22:00-26:00-4", 6, "0:10 26:6")]
    public void Total_curve_and_present_energy_agree(string what, string events, int total, string steps)
    {
        // Cuts "09:00-10:30-3" at fixed places into start, end and signed energy, so hours need
        // two digits.
        foreach (var (text, id) in events.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select((text, id) => (text, id)))
            Add(Event(id + 1, Hour(text[..5]), Hour(text[6..11]), int.Parse(text[11..])));

        var curve = calendar.GetValuesForGraphicFromItems(Clock.Now, CalendarManager.Period.Day, Settings);
        // Keeps the first point and those where the value changes. An event counts from the first
        // full hour at or after its end: one that ends at 10:30 gives "11:7".
        var changes = curve.Where((point, i) => i == 0 || point.Y != curve[i - 1].Y).Select(point => $"{point.X}:{point.Y}");

        Assert.True(steps == string.Join(" ", changes), $"{what}: {string.Join(" ", changes)}");
        // The points lie one hour apart without a gap, also when an event after midnight draws the
        // curve out to hour 26.
        Assert.Equal(Enumerable.Range(0, curve.Count).Select(hour => (float)hour), curve.Select(point => point.X));
        Assert.Equal(total, calendar.GetTotalEnergy(Clock.Now, CalendarManager.Period.Day, Settings));
        Assert.Equal(total, curve[^1].Y);
        SetNow("2025-03-04 23:59:59.9");
        // A tenth of a second before midnight, 2 of the 4 hours from 22:00 to 26:00 have passed,
        // so half of -4 counts and 8 is left. The tolerance covers the missing tenth.
        Assert.Equal(what == "over midnight" ? 8 : total, calendar.GetEnergyNow(Settings), 0.01);

        // Turns hours from 24 on into the next day: "26:00" becomes 02:00 on 5 March.
        static string Hour(string time) => int.Parse(time[..2]) is >= 24 and var hour ? $"2025-03-05T{hour - 24:00}{time[2..]}" : time;
    }

    [AvaloniaTheory]
    [InlineData("before it", "2025-03-04 09:00", "2025-03-04T10:00", "2025-03-04T12:00", 10)]
    [InlineData("a quarter of it", "2025-03-04 10:30", "2025-03-04T10:00", "2025-03-04T12:00", 8)]
    [InlineData("a night of 25 hours: half of its 4 hours", "2025-10-26 03:00", "2025-10-26T01:00:00+02:00", "2025-10-26T04:00:00+01:00", 4)]
    [InlineData("a night of 23 hours: half of its 2 hours", "2025-03-30 03:00", "2025-03-30T01:00:00+01:00", "2025-03-30T04:00:00+02:00", 6)]
    [Stays("zone=Europe/Paris", "the clock changes")]
    public void An_event_counts_by_the_part_of_it_that_has_passed(string what, string now, string start, string end, float expected)
    {
        // Elapsed time has to be real time, not the difference of clock faces. In October 3 of 4
        // hours have passed at 03:00, which leaves 10 - 6 = 4; in March it is 1 of 2 hours, which
        // leaves 10 - 4 = 6.
        Add(Event(1, start, end, energy: -8));
        SetNow(now);

        Assert.True(expected == calendar.GetEnergyNow(Settings), $"{what}: {calendar.GetEnergyNow(Settings)}");
    }

    [AvaloniaFact]
    public void A_week_shows_its_energy_by_quarters_of_days_and_marks_what_goes_below_the_threshold()
    {
        var monday = Add(Event(1, "2025-03-03T05:00", "2025-03-03T07:00", energy: -60));
        // Added before the earlier event of the same day, so the sums must follow the time and not
        // the order of adding.
        var late = Add(Event(2, "2025-03-04T13:00", "2025-03-04T14:00", energy: -6));
        var early = Add(Event(3, "2025-03-04T08:00", "2025-03-04T09:00", energy: +2));

        var curve = calendar.GetValuesForGraphicFromItems(Clock.Now, CalendarManager.Period.Week, Settings);

        // Seven days of four quarters, and the starting point.
        Assert.Equal(29, curve.Count);
        // X counts hours from Monday, and a step stands at the quarter in which the event ends:
        // Tuesday 09:00 is hour 33 and shows at 30, 14:00 is hour 38 and shows at 36.
        Assert.Equal([(0, 70), (6, 10), (30, 12), (36, 6)], curve.Where((point, i) => i == 0 || point.Y != curve[i - 1].Y).Select(point => ((int)point.X, (int)point.Y)));
        Assert.Equal(6, calendar.GetTotalEnergy(Clock.Now, CalendarManager.Period.Week, Settings));
        // Called for the marks that it leaves on the items, not for its result. Tuesday goes from
        // 10 to 12 and then to 6, which is below 7, so the later event gets the alert.
        calendar.GetTotalEnergy(Clock.Now, CalendarManager.Period.Day, new(Parse("""{"max_per_day": 10, "threshold_per_day": 7}""")));
        Assert.Equal([false, false, true], new[] { monday, early, late }.Select(item => item.energyAlert));
    }
}
