using Avalonia.Headless;

namespace Tovin.Bench;

/// <summary>
/// Measures what must stay fast, and prints it as ratios and counts that mean the same on every computer.
/// Runs everything, or the topics that are named.
/// </summary>
public static class Program
{
    /// <summary>Each topic runs on the UI thread of a program without a screen.</summary>
    private static readonly Dictionary<string, Func<Task>> Topics = new()
    {
        ["start"] = StartBench.RunAsync,
        ["idle"] = StartBench.MeasureIdleAsync,
        ["change"] = ChangeBench.RunAsync,
        ["pickers"] = PickerBench.RunAsync,
        ["chatserver"] = () => Task.Run(ChatServerBench.RunAsync),
        ["chat"] = ChatBench.RunAsync,
        ["calendar"] = CalendarBench.RunAsync,
        ["events"] = EventsBench.RunAsync,
        ["upload"] = UploadBench.RunAsync,
        ["garden"] = GardenBench.RunAsync,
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
        ["agendaopen"] = AgendaOpenBench.RunAsync,
        ["editor"] = EditorBench.RunAsync,
    };

    [STAThread]
    public static int Main(string[] args)
    {
        if (args is [StartBench.Child, var kind])
            return StartBench.ShowFirstFrame(kind);
        Environment.SetEnvironmentVariable("TOVIN_DATA", Directory.CreateTempSubdirectory("tovin-bench-").FullName);
        App.Program.OpenDataFolder();
        SoundService.instance = new SoundService(new SilentSoundOutput());
        using var session = HeadlessUnitTestSession.StartNew(typeof(Gallery.Program.HeadlessGallery));
        foreach (var (name, run) in Topics.Where(topic => args.Length == 0 || args.Contains(topic.Key)))
        {
            Console.WriteLine($"\n{name}");
            session.Dispatch(
                async () =>
                {
                    await run();
                    return 0;
                },
                default).GetAwaiter().GetResult();
        }
        return 0;
    }
}
