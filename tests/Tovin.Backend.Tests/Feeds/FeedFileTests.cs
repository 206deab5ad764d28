namespace Tovin.Backend.Tests;

public class FeedFileTests
{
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
    [InlineData("DTSTART:20250312T090000Z|RRULE:FREQ=YEARLY;BYMONTH=2;BYMONTHDAY=31", "")]
    [InlineData("DTSTART:20250312T090000Z||DTSTART:20250313T090000Z", "12/03 10:00-10:00, 13/03 10:00-10:00")] // one name for two events
    public void Events_are_read_as_they_are_meant(string events, string expected)
    {
        var file = Read(Feed(events.Split("||").Select(lines => "UID:a|" + lines)));

        Assert.Equal(expected, string.Join(", ", file.Events.Select(item => $"{Days.Clock(item.Times.Start):dd/MM HH:mm}-{Days.Clock(item.Times.End):HH:mm}")));
    }

    [Theory]
    [InlineData("")]
    [InlineData("<html><body>Connexion</body></html>")]
    public void What_is_no_calendar_is_refused(string text) => Assert.Throws<FormatException>(() => Read(text));

    [Fact]
    public void Broken_event_costs_no_other()
    {
        var file = Read(Feed(["UID:a|DTSTART:x", "DTSTART;VALUE=DATE:20250312", "UID:b|DTSTART:20250312T090000Z|SUMMARY:Été\\, salle B"]));

        Assert.Equal("Été, salle B", file.Events[^1].Title);
    }

    [Fact]
    public void Written_calendar_reads_back()
    {
        FeedEvent[] events =
        [
            new("a", null, EventTimes.At(new(2025, 3, 30), TimeSpan.FromDays(2), allDay: true), "Week-end", "", "Sable;\nsoleil, mer"),
            new("b", null, EventTimes.At(new(2025, 3, 30, 23, 0, 0), TimeSpan.FromHours(3), allDay: false), new string('é', 200), "Ici", ""),
        ];

        Assert.Equal(events, Read(FeedFile.Write("Tovin", events)).Events);
    }

    private static FeedFile Read(string text) => FeedFile.Read(text, Now, TestContext.Current.CancellationToken);

    public static string Feed(IEnumerable<string> events) =>
        "BEGIN:VCALENDAR\r\nVERSION:2.0\r\n" + string.Concat(events.Select(lines => $"BEGIN:VEVENT\r\n{lines.Replace("|", "\r\n")}\r\nEND:VEVENT\r\n")) + "END:VCALENDAR\r\n";
}
