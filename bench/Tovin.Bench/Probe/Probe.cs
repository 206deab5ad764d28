using System.Diagnostics;
using System.Globalization;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Rendering.Composition;

namespace Tovin.Bench;

/// <summary>Measures inside the running program, and tells the bench a figure a line. Times are milliseconds.</summary>
static class Probe
{
    /// <summary>The variable that says what is to be done with the program.</summary>
    public const string ErrandName = "TOVIN_PROBE";

    /// <summary>The variable that says when the bench asked for this process.</summary>
    public const string StartName = "TOVIN_PROBE_START";

    /// <summary>On a clock that all processes share.</summary>
    public static double now => Stopwatch.GetTimestamp() * 1000.0 / Stopwatch.Frequency;

    /// <summary>In megabytes, without the files that are mapped. No garbage is collected for it: nobody does that for a user.</summary>
    public static double privateMemory => OperatingSystem.IsLinux()
        ? File.ReadLines("/proc/self/smaps_rollup").Select(line => line.Split([':', ' ', '\t'], StringSplitOptions.RemoveEmptyEntries))
            .Where(words => words[0] is "Pss_Anon" or "Pss_Shmem" or "Swap").Sum(words => long.Parse(words[1])) / 1024.0
        : Process.GetCurrentProcess().PrivateMemorySize64 / 1024.0 / 1024;

    /// <summary>How long the calling thread has worked: a busy computer hardly moves it. Elsewhere than on Linux, all threads.</summary>
    public static double work => OperatingSystem.IsLinux()
        ? long.Parse(File.ReadAllText("/proc/thread-self/schedstat").Split(' ')[0]) / 1e6
        : Environment.CpuUsage.TotalTime.TotalMilliseconds;

    public static void Attach(string errand)
    {
        Window.WindowOpenedEvent.AddClassHandler<Window>(async (window, _) =>
        {
            var walk = errand == "empty" ? Task.CompletedTask : new Walk(window).RunAsync(errand);
            Tell("frame", await DrawnAsync(window) - double.Parse(Environment.GetEnvironmentVariable(StartName)!, CultureInfo.InvariantCulture));
            await walk;
        });
        if (errand == "empty")
            Environment.Exit(AppBuilder.Configure<EmptyApp>().UsePlatformDetect().StartWithClassicDesktopLifetime([]));
    }

    public static void Tell(string name, double value) => Console.WriteLine(FormattableString.Invariant($"{name}={value}"));

    /// <summary>The moment at which the drawing thread has finished a picture with all that has changed until now.</summary>
    public static Task<double> DrawnAsync(Window window) => ElementComposition.GetElementVisual(window)!.Compositor
        .RequestCompositionBatchCommitAsync().Rendered.ContinueWith(_ => now, TaskContinuationOptions.ExecuteSynchronously);
}
