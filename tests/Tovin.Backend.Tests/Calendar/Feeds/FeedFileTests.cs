/*
 * Checks how FeedFile.Read turns the text of an iCalendar feed into events, and that what
 * FeedAnswer writes reads back the same. Feed builds a calendar from short blocks in which a bar
 * stands for a line break, and Read hands the text over with the zone of Days, a fixed moment and
 * the token of the running test. The cases go from times, zones and repeats to damaged lines,
 * limits on size and time, and texts that must be refused with a FormatException. They share no
 * state that changes.
 */
namespace Tovin.Backend.Tests;

public class FeedFileTests
{
    /// <summary>
    /// Given to the reader and the writer in place of the real time, so that what is expected below
    /// does not depend on the day the tests run.
    /// </summary>
    private static readonly DateTime Now = new(2025, 3, 12, 9, 30, 0, DateTimeKind.Utc);

    /// <summary>Each event is a block of lines; what is read is written with the times of the clocks in France.</summary>
    [Theory]
    [InlineData("DTSTART:20250312T090000Z|DTEND:20250312T100000Z", "12/03 10:00-11:00")]
    [InlineData("DTSTART;TZID=America/New_York:20250312T090000|DURATION:PT30M", "12/03 14:00-14:30")]
    [InlineData("DTSTART:20250312T090000|DTEND:20250312T100000", "12/03 09:00-10:00")]
    [InlineData("DTSTART;TZID=Mon fuseau:20250312T090000|DTEND;TZID=Mon fuseau:20250312T100000", "12/03 09:00-10:00")]
    [InlineData("DTSTART;VALUE=DATE:20250330", "30/03 00:00-00:00")]
    [InlineData("DTSTART:hier", "")]
    [InlineData("DTSTART:20250312T090000Z|STATUS:CANCELLED", "")]
    [InlineData("DTSTART;TZID=Europe/Paris:20250325T100000|DURATION:PT1H|RRULE:FREQ=WEEKLY;COUNT=3|EXDATE;TZID=Europe/Paris:20250401T100000", "25/03 10:00-11:00, 08/04 10:00-11:00")]
    [InlineData("DTSTART;TZID=Europe/Paris:20250325T100000|DURATION:PT1H|RRULE:FREQ=WEEKLY;COUNT=3||RECURRENCE-ID:20250401T080000Z|DTSTART:20250402T120000Z|DURATION:PT1H", "25/03 10:00-11:00, 08/04 10:00-11:00, 02/04 14:00-15:00")]
    [InlineData("DTSTART:20000101T000000Z|DURATION:PT1M|RRULE:FREQ=SECONDLY", "01/01 01:00-01:01")] // would take minutes to count through
    [InlineData("DTSTART:20000101T000000Z|DURATION:PT1M|RRULE:FREQ=DAILY;BYSECOND=1,2,3,4,5,6,7,8,9;BYMINUTE=1,2,3,4,5,6,7,8,9;COUNT=999999999", "01/01 01:00-01:01")]
    [InlineData("DTSTART;VALUE=DATE:17890714|RRULE:FREQ=YEARLY", "14/07 00:00-00:00, 14/07 00:00-00:00, 14/07 00:00-00:00")]
    [InlineData("DTSTART:20250312T090000Z|RRULE:FREQ=YEARLY;BYMONTH=2;BYMONTHDAY=31", "12/03 10:00-10:00")]
    [InlineData("DTSTART:20250312T090000Z||DTSTART:20250313T090000Z", "12/03 10:00-10:00, 13/03 10:00-10:00")] // one name for two events
    [InlineData("DTSTART;TZID=/example.org/1/America/New_York:20250312T090000", "12/03 14:00-14:00")]
    [InlineData("DTSTART;TZID=america/st_johns:20250312T090000", "12/03 12:30-12:30")]
    [InlineData("DTSTART;TZID=Europe:20250312T090000|DTEND;TZID=../zone.tab:20250312T100000", "12/03 09:00-10:00")]
    [InlineData("DTSTART:20250312T090000Z|DTEND:20250312T100000Z|DURATION:PT0S", "12/03 10:00-11:00")]
    [InlineData("DTSTART:20250312T090000Z|DTEND:20250312T080000Z", "12/03 10:00-10:00")]
    [InlineData("DTSTART:20250312T090000Z|CREATED:00001231T000000Z|RRULE:|du bruit|BEGIN:VALARM|DURATION:PT5M|TRIGGER;VALUE=TIME:x|END:VALARM", "12/03 10:00-10:00")]
    [InlineData("DTSTART:20250312T090000Z|RRULE:FREQ=DAILY;BYDAY=XX|RRULE:FREQ=DAILY;INTERVAL=99999999999|RRULE:FREQ=PARFOIS", "12/03 10:00-10:00")]
    [InlineData("DTSTART:20250312T090000Z|RRULE:FREQ=DAILY;COUNT=5;UNTIL=20250313T090000Z;", "12/03 10:00-10:00, 13/03 10:00-10:00")]
    [InlineData("DTSTART:20250312T090000Z|RRULE:FREQ=DAILY;UNTIL=20250315|EXDATE;VALUE=DATE:20250313,", "12/03 10:00-10:00, 14/03 10:00-10:00")]
    [InlineData("DTSTART:20250314T090000Z|RRULE:FREQ=DAILY;COUNT=4|EXRULE:FREQ=WEEKLY;BYDAY=SA,SU|EXRULE:FREQ=SECONDLY", "14/03 10:00-10:00, 17/03 10:00-10:00")]
    [InlineData("DTSTART:20250312T090000Z|DURATION:PT1H|RDATE:20250313T090000Z|RDATE;VALUE=PERIOD:20250314T090000Z/PT2H", "13/03 10:00-11:00, 14/03 10:00-12:00, 12/03 10:00-11:00")]
    [InlineData("DTSTART;VALUE=DATE:20250312|RRULE:FREQ=WEEKLY;COUNT=2||RECURRENCE-ID;TZID=Europe/London:20250319T000000|DTSTART;VALUE=DATE:20250320", "12/03 00:00-00:00, 20/03 00:00-00:00")]
    [InlineData("DTSTART:20250312T090000Z|RRULE:FREQ=DAILY;COUNT=3||RECURRENCE-ID;RANGE=THISANDFUTURE:20250313T090000Z|DTSTART:20250313T120000Z|DURATION:PT1H", "12/03 10:00-10:00, 14/03 13:00-14:00, 13/03 13:00-14:00")]
    [InlineData("DTSTART:20250312T090000Z|RRULE:FREQ=DAILY;COUNT=3||SEQUENCE:1|DTSTART:20250312T100000Z|RRULE:FREQ=DAILY;COUNT=1", "12/03 11:00-11:00")]
    [InlineData("DTSTART:20250312T090000Z|RRULE:FREQ=DAILY;COUNT=4|EXDATE:20250313T090000Z|SEQUENCE:2||RECURRENCE-ID:20250313T090000Z|DTSTART:20250313T120000Z|SEQUENCE:1||RECURRENCE-ID:20250314T090000Z|DTSTART:20250314T120000Z|SEQUENCE:1||RECURRENCE-ID:20250316T090000Z|DTSTART:20250316T120000Z|SEQUENCE:1", "12/03 10:00-10:00, 15/03 10:00-10:00, 14/03 13:00-13:00")] // the newer series has only one of the older changes
    public void Events_are_read_as_they_are_meant(string events, string expected)
    {
        // Double bars must be split before Feed turns single ones into line breaks. All blocks
        // share one UID, so a block with a RECURRENCE-ID changes one date of the series. In the
        // last case the series gives 12 to 15 March without the 13th; the older changes to the
        // 13th and 16th are dropped, the one to the 14th applies, and 12, 15 and 14 March remain.
        var file = Read(Feed(events.Split("||").Select(lines => "UID:a|" + lines)));

        // The order is the reader's own, not by date: a date changed by its own block comes after
        // the rest of its series. 09:00 UTC on 12 March shows as 10:00, but 12:00 UTC on 2 April
        // as 14:00, since summer time starts on 30 March. Year and end date are not shown, so
        // 14/07 three times means three years.
        Assert.Equal(expected, string.Join(", ", file.Events.Select(item => $"{Days.Clock(item.Times.Start):dd/MM HH:mm}-{Days.Clock(item.Times.End):HH:mm}")));
    }

    /// <summary>
    /// In all of these the closing line of the calendar is missing. A feed that broke off has to
    /// fail as a whole, because events missing from it would otherwise look cancelled. The fifth
    /// text ends neatly after an event and is refused all the same.
    /// </summary>
    [Theory]
    [InlineData("")]
    [InlineData("<html><body>Connexion</body></html>")]
    [InlineData("BEGIN:VCALENDAR\nX-WR-CALNAME:CALENDAR")]
    [InlineData("BEGIN:VCALENDAR\nBEGIN:VEVENT\nDTSTART:20250312T090000Z\nEND:VEVENT\nBEGIN:VEV")] // cut off
    [InlineData("BEGIN:VCALENDAR\nBEGIN:VEVENT\nDTSTART:20250312T090000Z\nEND:VEVENT\n")]
    [InlineData("BEGIN:VCALENDAR\nBEGIN:VEVENT\nDTSTART:20250312T090000Z\nEND")]
    public void What_is_no_calendar_is_refused(string text) => Assert.Throws<FormatException>(() => Read(text));

    /// <summary>
    /// Replace changes every match, so DTSTART: and END:VEVENT are spoilt in both events, UID:a in
    /// only one. A line that starts with a space continues the one before it even across a blank
    /// line: the start is still found, and the tab does not become part of the UID. A misspelt last
    /// line is accepted here, unlike a missing one.
    /// </summary>
    [Theory]
    [InlineData("END:VCALENDAR", "END:VCALENDER\r\n \r\n")]
    [InlineData("END:VCALENDAR", "EDN:VCALENDAR")]
    [InlineData("UID:a", "UID:a\r\n\r\n \t")]
    [InlineData("DTSTART:", "DTSTART:\r\n\r\n ")]
    [InlineData("END:VEVENT", "END:VEVNT")]
    public void Odd_line_costs_no_event(string line, string odd)
    {
        var text = Feed(["UID:a|DTSTART:20250312T090000Z", "UID:b|DTSTART:20250313T090000Z"]);

        Assert.Equal(["a", "b"], Read(text.Replace(line, odd)).Events.Select(item => item.Uid));
    }

    [Fact]
    public void Broken_event_costs_no_other()
    {
        // The first event has no readable start, the second no UID. Only the last is compared, so
        // the test leaves open what becomes of the second. The backslash before the comma is an
        // escape of the format and must be gone from the title.
        var file = Read(Feed(["UID:a|DTSTART:x", "DTSTART;VALUE=DATE:20250312", "UID:b|DTSTART:20250312T090000Z|SUMMARY:Été\\, salle B"]));

        Assert.Equal("Été, salle B", file.Events[^1].Words.Title);
    }

    [Theory]
    [InlineData("Chez nous")]
    [InlineData("Europe/lisbon")]
    public void Unknown_zone_is_read_from_the_file(string name)
    {
        Assert.True(TimeZoneInfo.TryFindSystemTimeZoneById("Europe/Lisbon", out _)); // once found, it is found in small letters too
        // Standard time is UTC-5 here, and UTC-4 applies from the third Sunday of March, the 16th
        // in 2025. So 09:00 is 14:00 UTC on the 15th and 13:00 UTC on the 16th. The real Lisbon
        // would give 9, which shows that the definition in the file was used.
        var zone = $"BEGIN:VTIMEZONE|TZID:{name}|"
            + "BEGIN:STANDARD|DTSTART:16010101T030000|TZOFFSETFROM:-0400|TZOFFSETTO:-0500|RRULE:FREQ=YEARLY;BYMONTH=10;BYDAY=-1SU|END:STANDARD|"
            + "BEGIN:DAYLIGHT|DTSTART:16010101T020000|TZOFFSETFROM:-0500|TZOFFSETTO:-0400|RRULE:FREQ=YEARLY;BYMONTH=3;BYDAY=3SU|END:DAYLIGHT|END:VTIMEZONE|";
        // The name is quoted here but not in the zone's own block, so the quotes must not count as
        // part of it.
        var text = Feed([$"UID:a|DTSTART;TZID=\"{name}\":20250315T090000|RRULE:FREQ=DAILY;COUNT=2"]);

        // The zone comes after the event that uses it, so times cannot be settled before the whole
        // file has been gone through.
        var file = Read(text.Replace("END:VCALENDAR", zone.Replace('|', '\n') + "END:VCALENDAR"));

        Assert.Equal([14, 13], file.Events.Select(item => item.Times.Start.Hour));
    }

    [Theory]
    [InlineData("X-WR-TIMEZONE:America/Guadeloupe", "Europe/Paris")]
    [InlineData("X-WR-CALNAME:Cours", "America/Guadeloupe")]
    public void Times_without_a_zone_are_those_of_their_calendar_else_of_the_user(string line, string home)
    {
        // 08:00 in Guadeloupe is 12:00 UTC, whether the zone comes from the calendar or from the
        // user. UNTIL is read in the same zone; taken as UTC it would shut out the 13th. The
        // whole-day event follows neither and starts at midnight in France, 23:00 UTC on the 11th.
        var text = Feed(["UID:a|DTSTART:20250312T080000|DTEND:20250312T090000|RRULE:FREQ=DAILY;UNTIL=20250313T080000", "UID:b|DTSTART;VALUE=DATE:20250312"])
            .Replace("VERSION:2.0", "VERSION:2.0\r\n" + line);

        var file = FeedFile.Read(text, TimeZoneInfo.FindSystemTimeZoneById(home), Now, TestContext.Current.CancellationToken);

        Assert.Equal(["12 12-13", "13 12-13", "11 23-23"], file.Events.Select(item => $"{item.Times.Start:dd HH}-{item.Times.End:HH}"));
    }

    [Fact]
    public void Long_texts_of_many_occurrences_are_cut_and_too_many_occurrences_refused()
    {
        string Daily(int count) => Feed(Enumerable.Range(0, count).Select(number =>
            $"UID:{number}|DTSTART:20240101T090000Z|RRULE:FREQ=DAILY|SUMMARY:Cours|DESCRIPTION:{new string('a', 20_000)}"));

        var events = Read(Daily(10)).Events;

        // Uncut, 10,950 descriptions of 20,000 characters would make 219 million. They must be
        // shortened but not dropped, as a null would break the sum, and the lower bound catches a
        // cut that is far too harsh.
        Assert.InRange(events.Sum(item => item.Words.Description!.Length), FeedFile.MaxCharacters / 3, FeedFile.MaxCharacters);
        Assert.Equal(10 * 1095, events.Count(item => item.Words.Title == "Cours"));
        Assert.Throws<FormatException>(() => Read(Daily(50)));
    }

    [Fact]
    public void Reading_stops_when_its_time_is_over_also_among_rules_that_never_find_a_day()
    {
        // No month has more than 23 of these weekdays, so a 366th never turns up. A token checked
        // only at each occurrence found would therefore never be looked at.
        var text = Feed(Enumerable.Range(0, 10_000).Select(number =>
            $"UID:{number}|DTSTART:20000101T090000Z|RRULE:FREQ=MONTHLY;BYDAY=MO,TU,WE,TH,FR;BYSETPOS=366"));
        using var limit = new CancellationTokenSource(TimeSpan.FromSeconds(1));

        // Assert.Throws accepts this exact type only; a derived TaskCanceledException would fail
        // the test.
        Assert.Throws<OperationCanceledException>(() => FeedFile.Read(text, Days.Zone, Now, limit.Token));
    }

    [Fact]
    public void Written_calendar_reads_back()
    {
        // The texts hold what the format has to escape, and a backslash followed by an n that must
        // not come back as a line break. 200 times é is 400 bytes, too long for one unfolded line.
        // The two whole days include the change to summer time, so in France they last 47 hours.
        FeedEvent[] events =
        [
            new("a", null, EventTimes.At(new(2025, 3, 30), TimeSpan.FromDays(2), allDay: true), new("Week-end", "", "Sable;\nsoleil, mer, C:\\nuages")),
            new("b", null, EventTimes.At(new(2025, 3, 30, 23, 0, 0), TimeSpan.FromHours(3), allDay: false), new(new string('é', 200), "Ici", "")),
        ];

        Assert.Equal(events, Read(string.Concat(new FeedAnswer("Tovin", events).Write(Now).Select(piece => $"{piece}"))).Events);
    }

    private static FeedFile Read(string text) => FeedFile.Read(text, Days.Zone, Now, TestContext.Current.CancellationToken);

    /// <summary>
    /// Also used by SourceTests for what its web server sends. Nothing is escaped and each bar
    /// becomes a line break, so a text cannot contain a bar of its own.
    /// </summary>
    public static string Feed(IEnumerable<string> events) =>
        "BEGIN:VCALENDAR\r\nVERSION:2.0\r\n" + string.Concat(events.Select(lines => $"BEGIN:VEVENT\r\n{lines.Replace("|", "\r\n")}\r\nEND:VEVENT\r\n")) + "END:VCALENDAR\r\n";
}
