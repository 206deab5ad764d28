using System.Diagnostics;
using Avalonia;
using Avalonia.Headless;
using Avalonia.Input;
using Avalonia.Threading;
using Avalonia.VisualTree;
using Tovin.Calendar;
using Tovin.Gallery;
using static Tovin.Calendar.CalendarManager;

namespace Tovin.Bench;

/// <summary>Carrying an event may take 4 ms of the UI thread a frame, and a search in ten years one frame of 16 ms.</summary>
static class AgendaEditBench
{
    private const int Moves = 200;
    private const int Searches = 9;

    private static readonly DateTime Day = new(2015, 3, 4);

    public static async Task MeasureDragAsync()
    {
        var stage = Stage.Open(new Size(1280, 800));
        await stage.SignInAsync();
        AgendaBench.Add(stage.app.calendarManager, Day.AddDays(-7), 14);
        var page = new AgendaContainer { hoursAtTop = 7 };
        stage.ShowAlone(page);
        foreach (var period in new[] { Period.Day, Period.Week })
        {
            page.ShowDate(Day, period);
            await stage.SettleAsync();
            var times = await DragAsync(stage, page);
            Console.WriteLine($"  {period}, 60 events a day: {times.Median():0.00} ms a move, 19 of 20 within {times.Order().ElementAt(Moves * 19 / 20):0.00}");
        }
        stage.Close();
    }

    public static async Task MeasureSearchAsync()
    {
        var stage = Stage.Open();
        await stage.SignInAsync();
        var calendar = stage.app.calendarManager;
        AgendaBench.Add(calendar, Day.AddYears(-5), 3652, perDay: 10);
        foreach (var words in new[] { "introuvable", "\"cours 123\"", "chimie" })
        {
            var (finding, showing, count) = (new List<double>(), new List<double>(), 0);
            for (var search = 0; search < Searches; search++)
            {
                var watch = Stopwatch.StartNew();
                var found = calendar.GetItemsWithConditions(words, null);
                finding.Add(watch.Elapsed.TotalMilliseconds);
                stage.app.popupManager.OpenPopup<PopupAgendaEventGroup>().Init(found);
                showing.Add(watch.Elapsed.TotalMilliseconds);
                count = found.Count;
                await stage.ClearAsync();
            }
            Console.WriteLine($"  {words}, {count} of {calendar.allItems.Count}: found in {finding.Median():0.0} ms, listed after {showing.Median():0}");
        }
        stage.Close();
    }

    private static async Task<List<double>> DragAsync(Stage stage, AgendaContainer page)
    {
        var (window, times) = (stage.window, new List<double>());
        var bloc = page.GetVisualDescendants().OfType<AgendaBloc>().First();
        var at = bloc.TranslatePoint(new Rect(bloc.Bounds.Size).Center, window)!.Value;
        window.MouseDown(at, MouseButton.Left);
        await Task.Delay(2 * SlideableButton.LONG_CLICK_TIME, TimeProvider.System);
        for (var move = 0; move < Moves; move++)
        {
            var watch = Stopwatch.StartNew();
            page.drag.MoveTo(at + new Vector(5 * move, 3 * move)); // a simulated mouse would draw the picture on this thread
            Dispatcher.UIThread.RunJobs();
            times.Add(watch.Elapsed.TotalMilliseconds);
            AvaloniaHeadlessPlatform.ForceRenderTimerTick(); // the picture itself is drawn on a thread of its own
            Dispatcher.UIThread.RunJobs();
        }
        if (page._lifted.bloc.Bounds.Top < bloc.Bounds.Top + 2 * Moves)
            throw new InvalidOperationException("The block was not carried");
        window.KeyPressQwerty(PhysicalKey.Escape, RawInputModifiers.None);
        window.MouseUp(at, MouseButton.Left);
        return times;
    }
}
