/*
 * Opens the program on a headless stage, signs in, and prints what two features cost while they
 * run and while they should rest. The timer is first driven by hand to time single frames, then
 * left to its own countdown to see how often the dial changes. The noise detector is judged by the
 * processor time of the whole process, once with a widget served and once after that widget's
 * lifetime has ended.
 */
using System.Diagnostics;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Threading;
using Tovin.Ambiances;
using Tovin.Gallery;

namespace Tovin.Bench;

/// <summary>
/// What the timer and the noise detector cost. A running dial may take 1 ms a frame, and nothing while hidden; the detector
/// 1 % of a processor, and nothing while it is off.
/// </summary>
static class SensesBench
{
    public static async Task MeasureTimerAsync()
    {
        var stage = Stage.Open();
        await stage.SignInAsync();
        var screen = await TimerScenes.OpenAsync(stage);
        // Long enough to outlast the three counts below, which take about 13 s together.
        stage.app.countdown.Start(3000);
        var times = new List<double>();
        for (var second = 0; second < 300; second++)
        {
            var watch = Stopwatch.StartNew();
            // Each pass shows another second, from 3000 down to 2701, without waiting for the
            // clock, so there is something new to draw each time.
            screen._visualTimer.Show(3000 - second, runs: true);
            screen._timerLabel.Show(3000 - second);
            Dispatcher.UIThread.Post(watch.Stop, DispatcherPriority.Input); // its turn comes when the frame has been handed over
            Dispatcher.UIThread.RunJobs();
            times.Add(watch.Elapsed.TotalMilliseconds);
            // The tick comes after the time is noted, so its work is not part of the figure.
            AvaloniaHeadlessPlatform.ForceRenderTimerTick();
        }
        Console.WriteLine($"  dial and digits, UI thread: {times.Median():0.00} ms a frame");
        await CountChangesAsync("shown", () => { });
        await CountChangesAsync("minimised", () => stage.window.WindowState = WindowState.Minimized);
        // Restored first, or the next count would still be taken in a minimised window.
        stage.window.WindowState = WindowState.Normal;
        await CountChangesAsync("under its settings", () => stage.app.menuManager.Open<MenuTimeTimerSettings>());
        stage.app.countdown.Stop();
        stage.Close();

        // Counts the distinct values that the dial takes in 30 looks, 100 ms apart. The first
        // value is no change, hence the minus one: 2990, 2989, 2988 and 2987 make 3, and a dial at
        // rest makes 0.
        async Task CountChangesAsync(string what, Action act)
        {
            act();
            await Task.Delay(1200);
            var seen = new HashSet<double>();
            for (var look = 0; look < 30; look++, await Task.Delay(100))
                seen.Add(screen._visualTimer.remainingTime);
            Console.WriteLine($"  {what}: drawn {seen.Count - 1} times in 3 s");
        }
    }

    /// <summary>With the real sound library and its microphone that hears nothing.</summary>
    public static async Task MeasureNoiseAsync()
    {
        // SDL reads the hint when its audio starts, so it is set before anything here can open a
        // device.
        SDL.SDL3.SDL_SetHint(SDL.SDL3.SDL_HINT_AUDIO_DRIVER, "dummy"u8);
        var stage = Stage.Open();
        await stage.SignInAsync();
        AppPermissions.Set(AppPermissions.Kind.Microphone, true);
        var readings = 0;
        stage.app.noiseDetector.onChanged.Listen(stage.app.lifetime, () => readings++);
        var widget = new Lifetime();
        stage.app.noiseDetector.ServeWidget(widget);
        await Task.Delay(2000);
        var on = await MeasureAsync("on");
        widget.End();
        // The rest of the program costs the same in both figures and drops out: 1.50 on and 0.60
        // off leave 0.90.
        Console.WriteLine($"  the detector: {on - await MeasureAsync("off"):0.00} % of a processor");
        stage.Close();

        async Task<double> MeasureAsync(string what)
        {
            await Task.Delay(1000);
            readings = 0;
            var shares = new List<double>();
            while (shares.Count < 10)
            {
                // Divides by the time that really passed, since a delay may overrun. 12 ms of work
                // in 1000 ms give 1.2; several busy threads can exceed 100.
                var (before, watch) = (Environment.CpuUsage.TotalTime, Stopwatch.StartNew());
                await Task.Delay(1000);
                shares.Add(100 * (Environment.CpuUsage.TotalTime - before) / watch.Elapsed);
            }
            var share = shares.Median();
            Console.WriteLine($"  {what}: {readings} readings in 10 s, the whole program {share:0.00} % of a processor");
            return share;
        }
    }
}
