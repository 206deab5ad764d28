using System.Diagnostics;
using System.Globalization;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.ApplicationLifetimes;
using Avalonia.Themes.Fluent;
using Tovin.App;
using Tovin.Gallery;

namespace Tovin.Bench;

/// <summary>The time to the program's first picture, beside that of an empty window of the same build. Needs a screen.</summary>
static class StartBench
{
    internal const string Child = "--first-frame";

    private const int Rounds = 10;
    private static readonly TimeSpan IdleTime = TimeSpan.FromSeconds(20);

    public static async Task RunAsync()
    {
        await SignInAsync();
        var (bare, program) = (new List<double>(), new List<double>());
        for (var round = -1; round < Rounds; round++) // the first round warms the files up
        {
            var (empty, full) = (await MeasureAsync("bare"), await MeasureAsync("tovin"));
            if (round < 0)
                continue;
            bare.Add(empty);
            program.Add(full);
        }
        Console.WriteLine($"  first frame: {program.Median() / bare.Median():0.00} times an empty window ({program.Median():0} ms and {bare.Median():0} ms)");
    }

    /// <summary>Runs in a process of its own: prints the milliseconds since its start once the first frame is drawn.</summary>
    public static int ShowFirstFrame(string kind) =>
        kind == "tovin"
            ? App.Program.Run<MeasuredApp>([])
            : AppBuilder.Configure<BareApp>().UsePlatformDetect().StartWithClassicDesktopLifetime([]);

    /// <summary>How much the home screen works while nobody touches it.</summary>
    public static async Task MeasureIdleAsync()
    {
        await SignInAsync();
        var (process, _) = await StartAsync("tovin");
        await Task.Delay(TimeSpan.FromSeconds(30)); // greeting, sign-in, first answers, and the compiler after them
        var before = process.TotalProcessorTime;
        await Task.Delay(IdleTime);
        process.Refresh();
        var used = process.TotalProcessorTime - before;
        process.Kill();
        Console.WriteLine($"  home screen at rest: {used / IdleTime:0.0 %} of a processor");
    }

    /// <summary>A usual start: the data is there, and the user is signed in.</summary>
    private static async Task SignInAsync()
    {
        var stage = Stage.Open();
        await stage.SignInAsync();
        stage.Close();
    }

    private static async Task<double> MeasureAsync(string kind)
    {
        var (process, time) = await StartAsync(kind);
        process.Kill();
        return time;
    }

    private static async Task<(Process Process, double FirstFrame)> StartAsync(string kind)
    {
        var start = new ProcessStartInfo(Environment.ProcessPath!, [Child, kind]) { RedirectStandardOutput = true, RedirectStandardError = true };
        var process = Process.Start(start)!;
        _ = process.StandardError.ReadToEndAsync();
        var line = await process.StandardOutput.ReadLineAsync();
        return double.TryParse(line, CultureInfo.InvariantCulture, out var time)
            ? (process, time)
            : throw new InvalidOperationException("No window could be opened: is there a screen?");
    }

    private static void Report(TopLevel window) => window.RequestAnimationFrame(_ => window.RequestAnimationFrame(_ =>
    {
        var time = DateTime.Now - Process.GetCurrentProcess().StartTime;
        Console.WriteLine(time.TotalMilliseconds.ToString("0", CultureInfo.InvariantCulture));
    }));

    private sealed class MeasuredApp : TovinApp
    {
        protected override void Start(IClassicDesktopStyleApplicationLifetime desktop)
        {
            base.Start(desktop);
            Report(desktop.MainWindow!);
        }
    }

    private sealed class BareApp : Application
    {
        public override void Initialize() => Styles.Add(new FluentTheme());

        public override void OnFrameworkInitializationCompleted()
        {
            var window = new Window { Width = 430, Height = 900 };
            ((IClassicDesktopStyleApplicationLifetime)ApplicationLifetime!).MainWindow = window;
            Report(window);
        }
    }
}
