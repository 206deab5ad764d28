using System.Diagnostics;
using System.Globalization;
using Tovin.Accounts;
using Tovin.Calendar;

namespace Tovin.Bench;

/// <summary>What ten years of events cost where the agenda needs one day or one week, beside one month of them.</summary>
static class CalendarBench
{
    private const int EventsPerDay = 10;
    private const int Rounds = 15;
    private const double Frame = 1000 / 60.0;

    private static readonly DateTime Today = new(2025, 3, 4);

    public static Task RunAsync()
    {
        var (newcomer, veteran) = (Open(1), Open(2));
        var (month, years) = (new CalendarManager(newcomer), new CalendarManager(veteran));
        Merge(month, Today.AddDays(-15), 30)();
        var feed = Time(Merge(years, Today.AddYears(-3), 1000), 1);
        Merge(years, Today.AddYears(-5), 3652)();

        Compare("look up a day", calendar => () => calendar.GetItemsForDay(Today), 100_000);
        Compare("look up a week", calendar => () => calendar.GetItems(Today, CalendarManager.Period.Week), 10_000);
        Compare("energy of a day", calendar => () => calendar.GetValuesForGraphicFromItems(Today, CalendarManager.Period.Day, new UserEnergySettings()), 1_000);
        Compare("merge a week's answer", calendar => Merge(calendar, Today, 7), 10);
        var search = Time(() => years.GetItemsWithConditions("zzz", null), 1);
        veteran.lifetime.End();
        var start = Time(() =>
        {
            var again = Open(2);
            _ = new CalendarManager(again);
            again.lifetime.End();
        }, 1);
        newcomer.lifetime.End();
        Console.WriteLine($"  ten years: {start / Frame:0.0} frames to read them at the start, {search / Frame:0.0} to search them");
        Console.WriteLine($"  a feed of 10,000 events: {feed / Frame:0.0} frames to merge it");
        return Task.CompletedTask;

        void Compare(string what, Func<CalendarManager, Action> work, int times)
        {
            var (few, many) = (work(month), work(years));
            Time(many, times); // warms up
            var ratio = Time(many, times) / Time(few, times);
            Console.WriteLine($"  {what}: {ratio:0.00} times as long with ten years as with one month");
        }
    }

    private static Account Open(int userId) => new(userId, new Dictionary<Type, Func<Account, IAccountData>>());

    /// <summary>Taking a server's answer with the same events every day.</summary>
    private static Action Merge(CalendarManager calendar, DateTime from, int days)
    {
        List<Dictionary<string, object?>> events =
            [.. Enumerable.Range(0, days * EventsPerDay).Select(i => Create(from.AddDays(i / EventsPerDay).AddHours(8 + i % EventsPerDay)))];
        return () => calendar.InitItems(events.ConvertAll(ServedEvent.Read), from, from.AddDays(days - 1), long.MaxValue - 1);
    }

    private static Dictionary<string, object?> Create(DateTime start) => new()
    {
        ["id"] = start.Ticks / TimeSpan.TicksPerHour,
        ["source_id"] = 1L,
        ["title"] = "Cours de chimie",
        ["location"] = "Salle B12",
        ["description"] = "Apporter la blouse et le cahier",
        ["start"] = start.ToString("yyyy-MM-ddTHH:mm:ssZ", CultureInfo.InvariantCulture),
        ["end"] = start.AddHours(1).ToString("yyyy-MM-ddTHH:mm:ssZ", CultureInfo.InvariantCulture),
        ["all_day"] = false,
        ["annotation"] = JSON.Deserialize("""{"color": "#6F8FAF", "energy_points": null, "energy_planned_points": -2, "tags": ["1", "2"], "extra": null}"""),
    };

    /// <summary>Milliseconds of the quickest round: the others also measure what else the computer did.</summary>
    private static double Time(Action work, int times)
    {
        var quickest = double.MaxValue;
        for (var round = 0; round < Rounds; round++)
        {
            var watch = Stopwatch.StartNew();
            for (var i = 0; i < times; i++)
                work();
            quickest = Math.Min(quickest, watch.Elapsed.TotalMilliseconds);
        }
        return quickest;
    }
}
