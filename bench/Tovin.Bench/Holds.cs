using System.Diagnostics;
using Avalonia.Headless;
using Avalonia.Threading;

namespace Tovin.Bench;

/// <summary>For how long some work keeps the UI thread from drawing a frame.</summary>
static class Holds
{
    /// <summary>
    /// In milliseconds: the jobs that have gathered at one look, and the collector's pauses since the look before.
    /// The thread sleeps in between, as it does in the program; one that spun would measure the system's scheduler.
    /// </summary>
    public static double MeasureLongest(Func<Task> work)
    {
        AvaloniaHeadlessPlatform.ForceRenderTimerTick();
        Dispatcher.UIThread.RunJobs();
        var (longest, paused, watch) = (TimeSpan.Zero, TimeSpan.Zero, Stopwatch.StartNew());
        var running = work();
        do
        {
            Dispatcher.UIThread.RunJobs();
            var (held, pausedBefore) = (paused + watch.Elapsed, GC.GetTotalPauseDuration());
            longest = held > longest ? held : longest;
            Thread.Sleep(1);
            paused = GC.GetTotalPauseDuration() - pausedBefore;
            watch.Restart();
        }
        while (!running.IsCompleted);
        running.GetAwaiter().GetResult();
        return longest.TotalMilliseconds;
    }
}
