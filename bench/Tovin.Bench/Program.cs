using System.Diagnostics;
using Avalonia.Headless;

namespace Tovin.Bench;

/// <summary>
/// Measures what must stay fast, and prints it as ratios and counts that mean the same on every computer.
/// Runs everything, or the topics that are named.
/// </summary>
public static class Program
{
    /// <summary>The topic that only waits, and does so beside the others.</summary>
    private const string Rest = "idle";

    /// <summary>Each topic runs on the UI thread of a program without a screen.</summary>
    private static readonly Dictionary<string, Func<Task>> Topics = new()
    {
        ["start"] = WindowBench.MeasureStartAsync,
        ["screens"] = WindowBench.MeasureScreensAsync,
        ["change"] = ChangeBench.RunAsync,
        ["pickers"] = PickerBench.RunAsync,
        ["chatserver"] = () => Task.Run(ChatServerBench.RunAsync),
        ["chat"] = ChatBench.RunAsync,
        ["calendar"] = CalendarBench.RunAsync,
        ["events"] = EventsBench.RunAsync,
        ["upload"] = UploadBench.RunAsync,
        ["garden"] = GardenBench.RunAsync,
        ["guides"] = GuideBench.RunAsync,
        ["timer"] = SensesBench.MeasureTimerAsync,
        ["noise"] = SensesBench.MeasureNoiseAsync,
        ["ambiances"] = AmbianceBench.RunAsync,
        ["report"] = ReportBench.RunAsync,
        ["lists"] = ListBench.RunAsync,
        ["speech"] = SpeechBench.RunAsync,
        ["drag"] = AgendaEditBench.MeasureDragAsync,
        ["search"] = AgendaEditBench.MeasureSearchAsync,
        ["todo"] = TodoBench.RunAsync,
        ["agenda"] = AgendaBench.RunAsync,
        ["editor"] = EditorBench.RunAsync,
    };

    /// <summary>Holds the data folders of this run.</summary>
    internal static string folder { get; } = Directory.CreateTempSubdirectory("tovin-bench-").FullName;

    public static int Run(string[] args)
    {
        if (args.Except([.. Topics.Keys, Rest]).Any())
        {
            Console.Error.WriteLine($"The topics are: {string.Join(" ", Topics.Keys)} {Rest}");
            return 2;
        }
        Environment.SetEnvironmentVariable("TOVIN_DATA", Path.Combine(folder, "own"));
        App.Program.OpenDataFolder();
        SoundService.instance = new SoundService(new SilentSoundOutput());
        var whole = Stopwatch.StartNew();
        RunTopics(name => args.Length == 0 || args.Contains(name));
        Console.WriteLine($"\nAll this took {whole.Elapsed.TotalSeconds:0} s.");
        Directory.Delete(folder, recursive: true);
        return 0;
    }

    private static void RunTopics(Func<string, bool> isWanted)
    {
        using var session = HeadlessUnitTestSession.StartNew(typeof(Gallery.Program.HeadlessGallery));
        Task<string>? rest = null;
        foreach (var (name, run) in Topics)
        {
            if (run.Method.DeclaringType != typeof(WindowBench) && isWanted(Rest))
                rest ??= Task.Run(WindowBench.MeasureRestAsync); // once no other window comes to take its focus
            if (!isWanted(name))
                continue;
            Console.WriteLine($"\n{name}");
            session.Dispatch(
                async () =>
                {
                    await run();
                    return 0;
                },
                default).GetAwaiter().GetResult();
        }
        if (rest != null)
            Console.WriteLine($"\n{Rest}\n{rest.GetAwaiter().GetResult()}");
    }
}
