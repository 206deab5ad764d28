using System.Diagnostics;
using Avalonia.Headless;

namespace Tovin.Bench;

/// <summary>
/// Measures what must stay fast, and prints it as ratios and counts that mean the same on every computer.
/// Runs everything, or the topics that are named.
/// </summary>
public static class Program
{
    /// <summary>These have the computer to themselves, one after the other. The other topics share it, each in a process of its own.</summary>
    private static readonly string[] Alone = ["start", "screens", "frames"];

    /// <summary>Each topic runs on the UI thread of a program without a screen. The longest stand first, so that none is left to run alone.</summary>
    private static readonly Dictionary<string, Func<Task>> Topics = new()
    {
        ["start"] = WindowBench.MeasureStartAsync,
        ["screens"] = WindowBench.MeasureScreensAsync,
        ["frames"] = WindowBench.MeasureFramesAsync,
        ["agenda"] = AgendaBench.RunAsync,
        ["garden"] = GardenBench.RunAsync,
        ["idle"] = WindowBench.MeasureRestAsync,
        ["memory"] = WindowBench.MeasureMemoryAsync,
        ["speech"] = SpeechBench.RunAsync,
        ["change"] = ChangeBench.RunAsync,
        ["pickers"] = PickerBench.RunAsync,
        ["chatserver"] = () => Task.Run(ChatServerBench.RunAsync),
        ["chat"] = ChatBench.RunAsync,
        ["calendar"] = CalendarBench.RunAsync,
        ["events"] = EventsBench.RunAsync,
        ["upload"] = UploadBench.RunAsync,
        ["guides"] = GuideBench.RunAsync,
        ["timer"] = SensesBench.MeasureTimerAsync,
        ["noise"] = SensesBench.MeasureNoiseAsync,
        ["ambiances"] = AmbianceBench.RunAsync,
        ["report"] = ReportBench.RunAsync,
        ["lists"] = ListBench.RunAsync,
        ["drag"] = AgendaEditBench.MeasureDragAsync,
        ["search"] = AgendaEditBench.MeasureSearchAsync,
        ["todo"] = TodoBench.RunAsync,
        ["editor"] = EditorBench.RunAsync,
    };

    /// <summary>Holds the data folders of this run.</summary>
    internal static string folder { get; } = Directory.CreateTempSubdirectory("tovin-bench-").FullName;

    public static int Run(string[] args)
    {
        try
        {
            if (args.Except(Topics.Keys).Any())
            {
                Console.Error.WriteLine($"The topics are: {string.Join(" ", Topics.Keys)}");
                return 2;
            }
            if (args is not [var topic])
                return RunApartAsync(args.Length > 0 ? args : [.. Topics.Keys]).GetAwaiter().GetResult() ? 0 : 1;
            RunHere(topic);
            return 0;
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private static void RunHere(string topic)
    {
        Environment.SetEnvironmentVariable("TOVIN_DATA", Path.Combine(folder, "own"));
        App.Program.OpenDataFolder();
        SoundService.instance = new SoundService(new SilentSoundOutput());
        Console.WriteLine($"\n{topic}");
        using var session = HeadlessUnitTestSession.StartNew(typeof(Gallery.Program.HeadlessGallery));
        session.Dispatch(
            async () =>
            {
                await Topics[topic]();
                return 0;
            },
            default).GetAwaiter().GetResult();
    }

    /// <summary>False when a topic could not be measured.</summary>
    private static async Task<bool> RunApartAsync(string[] topics)
    {
        var (whole, failed) = (Stopwatch.StartNew(), 0);
        foreach (var topic in topics.Intersect(Alone))
            await RunAsync(topic, default);
        var halfOfTheComputer = new ParallelOptions { MaxDegreeOfParallelism = Math.Max(2, Environment.ProcessorCount / 2) };
        await Parallel.ForEachAsync(topics.Except(Alone), halfOfTheComputer, RunAsync);
        Console.WriteLine($"\nAll this took {whole.Elapsed.TotalSeconds:0} s; {failed} of {topics.Length} topics could not be measured.");
        return failed == 0;

        async ValueTask RunAsync(string topic, CancellationToken cancellation)
        {
            using var process = Process.Start(new ProcessStartInfo(Environment.ProcessPath!, [topic]) { RedirectStandardOutput = true })!;
            Console.Write(await process.StandardOutput.ReadToEndAsync(cancellation));
            await process.WaitForExitAsync(cancellation);
            if (process.ExitCode != 0)
                Interlocked.Increment(ref failed);
        }
    }
}
