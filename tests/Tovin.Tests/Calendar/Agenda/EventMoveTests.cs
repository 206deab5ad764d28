/*
 * Checks that an event dragged to a minute of the day lands on a quarter of an hour within that
 * day and keeps its length.
 */
using Avalonia.Headless.XUnit;
using Tovin.Calendar;

namespace Tovin.Tests;

public sealed class EventMoveTests : CalendarTest
{
    /// <summary>
    /// 607.5 minutes are 40.5 quarters and land on the even 40, which is 10:00. An event of 1 h 40
    /// must start by 22:20 to end within the day, so it lands at 22:15.
    /// </summary>
    [AvaloniaTheory]
    [InlineData("10:07", "11:00", 608, "10:07")] // only lifted
    [InlineData("09:00", "10:00", 622.5, "10:30")]
    [InlineData("09:00", "10:00", 607.5, "10:00")]
    [InlineData("09:00", "10:00", -50, "00:00")]
    [InlineData("09:00", "10:30", 2000, "22:30")]
    [InlineData("09:00", "10:40", 2000, "22:15")]
    [InlineData("22:00", "2025-03-05T02:00", 1320, "22:00")]
    [InlineData("22:00", "2025-03-05T02:00", 2000, "23:45")]
    public void An_event_lands_on_a_quarter_of_an_hour_of_its_day_and_keeps_its_length(string start, string end, double minute, string landed)
    {
        var move = new EventMove(new CalendarItem(Event(1, start, end))) { minute = minute };
        Assert.Equal(DateTime.Parse("2025-03-04T" + landed), move.start);
        Assert.Equal(move.item.duration, move.end - move.start);
        Assert.Equal(landed != start, move.hasMoved);
    }
}
