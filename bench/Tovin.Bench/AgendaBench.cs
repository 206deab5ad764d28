using System.Diagnostics;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Threading;
using Tovin.Calendar;
using Tovin.Gallery;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Bench;

/// <summary>
/// How long the UI thread is busy when a page of the agenda is turned, with 60 events a day, each with a title of its own.
/// One frame of 60 a second, 16 ms, is the most that may be, however many years the calendar holds.
/// </summary>
static class AgendaBench
{
    private const int EventsPerDay = 60;
    private const int Turns = 40;
    private const int Rounds = 3;

    private static readonly DateTime Today = new(2025, 3, 4);

    public static async Task RunAsync()
    {
        var stage = Stage.Open();
        await stage.SignInAsync();
        var calendar = stage.app.calendarManager;
        Add(calendar, Today.AddDays(-15), 30);
        await MeasureAsync(stage, "one month", turn => turn % 3 - 1);
        Add(calendar, Today.AddYears(-5), 3652);
        await MeasureAsync(stage, "ten years", turn => turn % 3 - 1);
        await MeasureAsync(stage, "ten years, always another page", turn => turn - Turns / 2);
        stage.Close();
    }

    /// <param name="choose">Which page comes with a turn, counted from today's.</param>
    private static async Task MeasureAsync(Stage stage, string store, Func<int, int> choose)
    {
        foreach (var (width, height) in new[] { (430, 900), (1280, 800) })
        {
            (stage.window.Width, stage.window.Height) = (width, height);
            var page = new AgendaContainer();
            stage.ShowAlone(page);
            await stage.SettleAsync();
            var times = Enum.GetValues<Period>().Select(period => $"{period} {Measure(page, period, choose)}");
            Console.WriteLine($"  {store}, {width} x {height}: {string.Join(", ", times)}");
            ((Panel)page.Parent!).Children.Clear();
        }
    }

    /// <summary>Of several rounds each turn's shortest time counts: the rest is what else the computer does meanwhile.</summary>
    private static string Measure(AgendaContainer page, Period period, Func<int, int> choose)
    {
        var times = Enumerable.Repeat(double.MaxValue, Turns).ToArray();
        for (var round = 0; round < Rounds; round++)
        {
            for (var turn = 0; turn < Turns; turn++)
            {
                var watch = Stopwatch.StartNew();
                page.ShowDate(AgendaPages.Move(Today, period, choose(turn)), period);
                Dispatcher.UIThread.RunJobs();
                times[turn] = Math.Min(times[turn], watch.Elapsed.TotalMilliseconds);
                AvaloniaHeadlessPlatform.ForceRenderTimerTick(); // the picture itself is drawn on a thread of its own
                Dispatcher.UIThread.RunJobs();
            }
        }
        return $"{times.Median():0.0} ms, at most {times.Max():0.0}";
    }

    internal static void Add(CalendarManager calendar, DateTime from, int days, int perDay = EventsPerDay)
    {
        var annotation = JSON.Deserialize("""{"color": "#6F8FAF", "energy_planned_points": -2, "tags": []}""");
        for (var i = 0; i < days * perDay; i++)
        {
            var start = from.AddDays(i / perDay).AddMinutes(7 * 60 + i % perDay * 15);
            calendar.AddItem(new CalendarItem(new()
            {
                ["id"] = start.Ticks / TimeSpan.TicksPerMinute,
                ["title"] = $"Cours {i} de chimie",
                ["location"] = "Salle B12",
                ["start"] = CalendarTime.ToText(start),
                ["end"] = CalendarTime.ToText(start.AddMinutes(45)),
                ["annotation"] = annotation,
            }), false);
        }
    }
}
