using System.Diagnostics;
using Avalonia.Headless;
using Avalonia.Threading;
using Tovin.Calendar;
using Tovin.Gallery;

namespace Tovin.Bench;

/// <summary>
/// The time from a tap on the navigation bar's agenda to the first picture with today's events, from what is stored on the
/// computer. 100 ms feel like at once. Before the first tap there was a greeting, as in every start of the program.
/// </summary>
static class AgendaOpenBench
{
    private const int Rounds = 15;

    public static async Task RunAsync()
    {
        var stage = Stage.Open();
        stage.app.menuManager.WarmUp(MenuId.MenuAgenda);
        await stage.SignInAsync();
        var first = await MeasureAsync(stage);
        var times = new List<double>();
        for (var round = 0; round < Rounds; round++)
            times.Add(await MeasureAsync(stage));
        Console.WriteLine($"  agenda: {times.Median():0} ms, the first time {first:0} ms, with {stage.app.calendarManager.allItems.Count} events known");
        stage.Close();
    }

    private static async Task<double> MeasureAsync(Stage stage)
    {
        stage.app.menuManager.SelectNavBarElem(NavBar.NavBarElemType.Home);
        await stage.SettleAsync();
        stage.window.CaptureRenderedFrame()?.Dispose();
        var watch = Stopwatch.StartNew();
        stage.app.menuManager.SelectNavBarElem(NavBar.NavBarElemType.Agenda);
        Dispatcher.UIThread.RunJobs();
        AvaloniaHeadlessPlatform.ForceRenderTimerTick();
        return watch.Elapsed.TotalMilliseconds;
    }
}
