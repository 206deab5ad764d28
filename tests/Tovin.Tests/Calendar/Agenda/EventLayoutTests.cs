/*
 * Checks how the events of a day are spread over hours and columns. A row of text becomes calendar
 * items, EventLayout.Arrange lays them out, and the result is written back as text, so that one
 * comparison covers hours, order and columns.
 */
using Tovin.Calendar;

namespace Tovin.Tests;

public sealed class EventLayoutTests : CalendarTest
{
    /// <summary>Expected are the drawn hours, and the column of how many.</summary>
    [Theory]
    [InlineData("side by side only while they overlap", "10:00-11:00 11:00-12:00", "10:00-11:00 0/1, 11:00-12:00 0/1")]
    [InlineData("a free column is used again", "10:00-12:00 09:30-10:00 09:00-11:00", "9:00-11:00 0/2, 9:30-10:00 1/2, 10:00-12:00 1/2")]
    [InlineData("short ones do not cover each other", "10:00-10:10 10:10-10:20", "10:00-10:30 0/2, 10:10-10:40 1/2")]
    [InlineData("until midnight", "20:00-2025-03-05T00:00 21:00-22:00", "20:00-24:00 0/2, 21:00-22:00 1/2")]
    [InlineData("over midnight", "22:00-2025-03-05T02:00 23:50-23:55", "22:00-24:00 0/2, 23:30-24:00 1/2")]
    [InlineData("the hour that summer time leaves out", "2025-03-30T01:30-2025-03-30T03:30", "1:30-3:30 0/1")]
    [InlineData("the hour that comes twice", "2025-10-26T02:45+02:00-2025-10-26T02:15+01:00", "2:45-3:15 0/1")]
    [Stays("zone=Europe/Paris", "the clock changes")]
    public void Events_stand_on_their_hours_and_beside_each_other(string what, string events, string expected)
    {
        var items = events.Split(' ').Select((times, i) =>
        {
            // Dates have dashes too, so the search starts at the first colon: in
            // 2025-03-30T01:30-2025-03-30T03:30 the next dash is the one between start and end.
            var middle = times.IndexOf('-', times.IndexOf(':'));
            return new CalendarItem(Event(i + 1, times[..middle], times[(middle + 1)..]));
        });
        var layouts = EventLayout.Arrange(items).Select(layout => $"{Hour(layout.start)}-{Hour(layout.end)} {layout.col}/{layout.cols}");
        Assert.Equal((what, expected), (what, string.Join(", ", layouts)));

        // Minutes count from the start of the day, so 1440 gives 24:00 where a clock time would
        // give 0:00.
        static string Hour(int minute) => $"{minute / 60}:{minute % 60:00}";
    }
}
