/*
 * Plays a user's steps on an EventSchedule and compares the start and end that come out. The steps
 * of a row act on one and the same schedule in turn, because a later step may depend on a length
 * that an earlier one set or cut short. Read and Write turn the short texts of the table into
 * moments and back, by the local clock, which the rows expect to be that of Paris.
 */
using System.Globalization;
using Avalonia.Headless.XUnit;
using Tovin.Calendar;

namespace Tovin.Tests;

public sealed class EventScheduleTests : ProgramTest
{
    /// <param name="steps">What the user does: "s10:00" moves the start, "e10:00" the end, "d27" the day, "all" flips the whole day.</param>
    [AvaloniaTheory]
    [InlineData("04 10:00", "04 11:00", false, "s11:30", "04 11:30", "04 12:30")]
    [InlineData("04 10:00", "04 11:00", false, "s23:30", "04 23:30", "04 23:59")]
    [InlineData("04 10:00", "04 11:00", false, "s23:30 s09:00", "04 09:00", "04 10:00")]
    [InlineData("04 10:00", "04 11:00", false, "e12:00 s14:00", "04 14:00", "04 16:00")]
    [InlineData("04 10:00", "04 11:00", false, "all", "04 00:00", "05 00:00")]
    [InlineData("04 10:00", "04 11:00", false, "all all", "04 10:00", "04 11:00")]
    [InlineData("04 22:00", "05 02:00", false, "", "04 22:00", "05 02:00")]
    [InlineData("04 22:00", "05 02:00", false, "s10:00 s23:00", "04 23:00", "05 03:00")]
    [InlineData("04 22:00", "05 02:00", false, "e23:30", "04 22:00", "04 23:30")]
    [InlineData("04 22:00", "05 02:00", false, "e23:30 e01:00", "04 22:00", "05 01:00")]
    [InlineData("04 22:00", "05 04:00", false, "d29", "29 22:00", "30 04:00")] // the night in which summer time begins
    [InlineData("04 20:00", "05 00:00", false, "all", "04 00:00", "05 00:00")]
    [InlineData("04 23:00", "05 01:00", false, "all", "04 00:00", "05 00:00")] // a night out, or a morning in France seen from Tahiti
    [InlineData("04 18:00", "07 12:00", false, "e19:00 d10", "10 18:00", "13 19:00")]
    [InlineData("04 00:00", "07 00:00", true, "d28", "28 00:00", "31 00:00")]
    [InlineData("04 00:00", "05 00:00", true, "all s10:00 e11:00", "04 10:00", "04 11:00")]
    [InlineData("04 00:00", "07 00:00", true, "all", "04 00:00", "06 23:59")] // else it would come back a day shorter
    [InlineData("04 00:00", "06 23:59", false, "all", "04 00:00", "07 00:00")]
    [InlineData("04 02:00", "04 03:00", false, "d30", "30 03:00", "30 04:00")] // an hour that the clocks leave out
    [Stays("zone=Europe/Paris", "the clocks change")]
    public void An_event_keeps_the_length_that_the_user_did_not_change(string from, string to, bool allDay, string steps, string start, string end)
    {
        // After "s23:30" the one-hour event is cut at 23:59, but "s09:00" then ends it at 10:00:
        // the schedule has to remember the hour the user chose, not the 29 minutes left.
        var schedule = new EventSchedule(Read(from), Read(to), allDay);
        // An empty text gives no steps at all, so such a row checks that a schedule hands back
        // what it was made from.
        foreach (var step in steps.Split(' ', StringSplitOptions.RemoveEmptyEntries))
        {
            // Flips the current state, so "all all" goes to the whole day and back and must find
            // the old hours again.
            if (step == "all")
                schedule.allDay = !schedule.allDay;
            else if (step[0] == 'd')
                schedule.date = Read(step[1..] + " 00:00");
            else
                (step[0] == 's' ? (Action<float>)schedule.SetStart : schedule.SetEnd)((float)TimeSpan.Parse(step[1..]).TotalSeconds);
        }
        Assert.Equal((start, end), (Write(schedule.startTimestamp), Write(schedule.endTimestamp)));
    }

    /// <summary>
    /// Puts the day into March 2025: "04 10:00" is 4 March at ten. In Paris the clocks go forward
    /// on the 30th.
    /// </summary>
    private static DateTime Read(string time) => DateTime.Parse("2025-03-" + time, CultureInfo.InvariantCulture);

    private static string Write(long time) => CalendarTime.ToLocal(time).ToString("dd HH:mm", CultureInfo.InvariantCulture);
}
