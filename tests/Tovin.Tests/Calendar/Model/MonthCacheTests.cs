/*
 * Checks the files in which events are kept, one for each month in a folder for each user. Setting
 * an account loads its events, and setting 0 empties the calendar after writing what is pending,
 * so tests use this pair to go through the disk. Between the two steps they can damage files or
 * change the time zone.
 */
using Avalonia.Headless.XUnit;
using Avalonia.Threading;
using Tovin.Calendar;

namespace Tovin.Tests;

public class MonthCacheTests : CalendarTest
{
    private static string Folder => Path.Combine(AppPaths.data, "CalendarCache");

    [AvaloniaFact]
    public void Each_user_finds_the_own_events_and_nobody_elses()
    {
        SetAccount(42);
        Add(Event(1, "10:00", "11:00", title: "of 42"));
        SetAccount(7);
        Assert.Empty(calendar.allItems);
        // The same id as in the other account, so a mix-up of the two would show in the title.
        Add(Event(1, "10:00", "11:00", title: "of 7"));
        SetAccount(0);
        Assert.Empty(calendar.allItems);

        SetAccount(42);
        Assert.Equal("of 42", Titles("2025-03-04"));
        Assert.Equal(["7"], calendar.GetItemFromId("1")!.tags!);
    }

    [AvaloniaFact]
    public void A_crash_in_the_middle_of_a_write_costs_nothing_but_that_write()
    {
        SetAccount(43);
        var moved = Add(Event(1, "2025-03-31T10:00", "2025-03-31T11:00", title: "moved"));
        Add(Event(2, "2025-05-02T10:00", "2025-05-02T11:00", title: "may"));
        // Writes the months now, so that the files below replace finished ones.
        SetAccount(0);
        // April is written already and March not yet; May is half written beside its file, June was cut off by a full disk.
        var april = new CalendarItem(Event(1, "2025-04-01T10:00", "2025-04-01T11:00", title: "moved"));
        File.WriteAllText(Path.Combine(Folder, "u43/2025-04.json"), JSON.Serialize(new[] { april.GetDataAsDic() }));
        File.WriteAllText(Path.Combine(Folder, "u43/2025-05.json.new"), """[{"id": 3, "title": "hal""");
        File.WriteAllText(Path.Combine(Folder, "u43/2025-06.json"), """[{"id": 4, "title": "\u00""");

        SetAccount(43);

        // Event 1 lies in two months but is loaded once. The half-written file beside May is not
        // read, and the broken June adds nothing and does not stop the loading.
        Assert.Equal(["may", "moved"], calendar.allItems.Select(item => item.title).Order());
        // Asks for both days, since either copy of the moved event may win.
        Assert.Equal("moved", Titles(calendar.GetItems(new DateTime(2025, 3, 31), new DateTime(2025, 4, 1))));
    }

    [AvaloniaFact]
    public void An_event_deleted_on_a_journey_does_not_come_back_from_the_month_that_it_had_at_home()
    {
        SetAccount(45);
        Add(Event(1, "2025-03-31T23:30:00Z", "2025-04-01T00:30:00Z"));
        Add(Event(2, "2025-03-31T23:30:00Z", "2025-04-01T00:30:00Z", title: "kept"));
        SetAccount(0);
        // In Guadeloupe, four hours behind UTC, 23:30 UTC is 19:30 on 31 March. East of UTC the
        // same event belongs to April, so its file and its present month can differ.
        time.SetLocalTimeZone(TimeZoneInfo.FindSystemTimeZoneById("America/Guadeloupe"));
        SetAccount(45);
        calendar.RemoveItem(calendar.GetItemFromId("1")!, false);
        // Writes and loads again, which would bring the event back if its old file still held it.
        SetAccount(45);
        Assert.Equal("kept", Titles("2025-03-31"));
        Assert.Single(calendar.allItems);
    }

    [AvaloniaFact]
    public void Changed_months_are_written_once_the_changes_have_come_to_rest()
    {
        SetAccount(44);
        var item = Add(Event(1, "2025-03-31T10:00", "2025-03-31T11:00"));
        Wait(1.5);
        // This second change starts the waiting anew: 3 seconds after the first one there is still
        // no file, and half a second later, 2 seconds after this one, the month is due.
        Add(Event(2, "2025-03-31T10:00", "2025-03-31T11:00"));
        Wait(1.5);
        Assert.Empty(Files());
        Wait(0.5);
        SpinWait.SpinUntil(() => Files().Length > 0, Gallery.Stage.Patience); // a worker writes them
        Assert.Equal(["2025-03.json"], Files());

        calendar.UpdateItem(item, Event(1, "2025-04-01T10:00", "2025-04-01T11:00"), true);
        calendar.RemoveItem(calendar.GetItemFromId("2")!, true);
        // Leaving the account writes without waiting. March has no events left, so its file has to
        // go.
        SetAccount(0);
        Assert.Equal(["2025-04.json"], Files());

        void Wait(double seconds)
        {
            time.Advance(TimeSpan.FromSeconds(seconds));
            Dispatcher.UIThread.RunJobs();
            // Gives the worker up to 200 ms of real time, so that a write that comes too early is
            // noticed.
            SpinWait.SpinUntil(() => Files().Length > 0, 200);
        }

        static string[] Files() => Directory.Exists(Path.Combine(Folder, "u44"))
            ? [.. Directory.GetFiles(Path.Combine(Folder, "u44"), "*.json").Select(file => Path.GetFileName(file)).Order()]
            : [];
    }
}
