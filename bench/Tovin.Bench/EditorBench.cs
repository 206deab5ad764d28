using System.Diagnostics;
using Avalonia.Headless;
using Avalonia.Threading;
using Tovin.App;
using Tovin.Calendar;
using Tovin.Gallery;

namespace Tovin.Bench;

/// <summary>The time from a tap in the agenda until the editor of an event stands, filled and laid out. It should be within 50 ms.</summary>
static class EditorBench
{
    private const int Rounds = 15;

    public static async Task RunAsync()
    {
        var stage = Stage.Open();
        Array.ForEach(MenuIntro.WarmUps(stage.app), warmUp => warmUp()); // as behind the greeting of every start
        await stage.SignInAsync();
        stage.app.menuManager.SelectNavBarElem(NavBar.NavBarElemType.Agenda);
        var item = stage.app.calendarManager.allItems.First(item => item is { recurrence: not null, tags.Count: > 0 });
        await MeasureAsync(stage, "new event", editor => editor.Init(Clock.Now, 8 * 3600, 9 * 3600));
        await MeasureAsync(stage, "occurrence of a series", editor => editor.Init(item));
        stage.Close();
    }

    private static async Task MeasureAsync(Stage stage, string name, Action<PopupAgendaEvent> fill)
    {
        var times = new List<double>();
        for (var round = 0; round <= Rounds; round++)
        {
            await stage.SettleAsync();
            AvaloniaHeadlessPlatform.ForceRenderTimerTick();
            var watch = Stopwatch.StartNew();
            var editor = stage.app.popupManager.OpenPopup<PopupAgendaEvent>();
            fill(editor);
            editor.UpdateLayout();
            times.Add(watch.Elapsed.TotalMilliseconds);
            Dispatcher.UIThread.RunJobs();
            editor.ClosePopup();
        }
        Console.WriteLine($"  {name}: {times[1..].Median():0} ms, the first time {times[0]:0} ms");
    }
}
