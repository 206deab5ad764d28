using System.Diagnostics;
using System.Globalization;

namespace Tovin.Bench;

/// <summary>The published program in a real window, signed in as the sample user, with the probe inside it. Needs a screen.</summary>
static class WindowBench
{
    private const int FrameRounds = 11;
    private const int HomeRounds = 3;
    private const int SlowestTold = 5;

    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(3);

    public static async Task MeasureStartAsync()
    {
        var data = await SignInAsync();
        var (empty, full, home) = (new List<double>(), new List<double>(), new List<double>());
        for (var round = 0; round < FrameRounds; round++)
        {
            empty.Add((await RunAsync("empty", data, until: "frame"))["frame"]);
            full.Add((await RunAsync("start", data, until: "frame"))["frame"]);
        }
        for (var round = 0; round < HomeRounds; round++)
            home.Add((await RunAsync("start", data))["home"]);
        var ratio = full.Zip(empty, (program, window) => program / window).ToList().Median();
        Console.WriteLine($"  first frame: {ratio:0.00} times an empty window ({full.Median():0} ms and {empty.Median():0} ms); at most 1.3 are meant");
        Console.WriteLine($"  home screen usable: {home.Median():0} ms after the greeting's end; at most 300 are meant");
    }

    /// <summary>Only processor time counts here, so other topics may run meanwhile.</summary>
    public static async Task MeasureRestAsync()
    {
        var figures = await RunAsync("rest", await SignInAsync());
        Console.WriteLine($"  home screen at rest: {figures["rest"]:0.00 %} of a processor; at most 0.2 % are meant");
    }

    /// <summary>Straight after a round the figure holds whatever garbage happens to be there; this is what stays.</summary>
    public static async Task MeasureMemoryAsync()
    {
        var figures = await RunAsync("memory", await SignInAsync());
        Console.WriteLine($"  private memory at rest after every screen: {figures["kept first"]:0} MB, {figures["kept second"]:0} MB after a second round");
    }

    public static async Task MeasureFramesAsync()
    {
        var figures = await RunAsync("frames", await SignInAsync());
        Console.WriteLine($"  the fullest garden in a real window: {figures["frames"]:0.0} frames a second; 60 are meant");
    }

    public static async Task MeasureScreensAsync()
    {
        var figures = await RunAsync("screens", await SignInAsync());
        TellScreens(figures, "drawn first ", "from the tap to the first picture, the first time");
        TellScreens(figures, "drawn second ", "the second time");
        TellScreens(figures, "work first ", "of that, work of the UI thread, the first time");
        TellScreens(figures, "work second ", "the second time");
        TellScreens(figures, "filled first ", "to the picture with the server's answers, the first time");
        TellScreens(figures, "filled second ", "the second time");
        Console.WriteLine($"  private memory: {figures["memory first"]:0} MB, {figures["memory second"]:0} MB after a second round; at most 200 are meant");
    }

    private static void TellScreens(Dictionary<string, double> figures, string kind, string what)
    {
        var times = figures.Where(figure => figure.Key.StartsWith(kind)).ToDictionary(figure => figure.Key[kind.Length..], figure => figure.Value);
        var slowest = times.OrderByDescending(time => time.Value).Take(SlowestTold).Select(time => $"{time.Key} {time.Value:0}");
        Console.WriteLine($"  {what}: typically {times.Values.Median():0} ms; {times.Values.Count(time => time <= 100)} of {times.Count} within 100 ms");
        Console.WriteLine($"    slowest: {string.Join(", ", slowest)}");
    }

    /// <summary>Makes the data folder of a usual start.</summary>
    private static async Task<string> SignInAsync()
    {
        var data = Directory.CreateDirectory(Path.Combine(Program.folder, Path.GetRandomFileName())).FullName;
        await RunAsync("signin", data);
        return data;
    }

    /// <param name="until">The figure after which the program is of no more use; without one it ends by itself.</param>
    private static async Task<Dictionary<string, double>> RunAsync(string errand, string data, string? until = null)
    {
        using var process = Start(errand, data);
        using var patience = new CancellationTokenSource(Patience);
        using var stop = patience.Token.Register(process.Kill);
        var log = process.StandardError.ReadToEndAsync();
        var figures = new Dictionary<string, double>();
        while (await process.StandardOutput.ReadLineAsync() is { } line)
        {
            if (line.Split('=') is not [var name, var value])
                continue;
            figures.TryAdd(name, double.Parse(value, CultureInfo.InvariantCulture));
            if (name == until)
                process.Kill();
        }
        await process.WaitForExitAsync();
        var hasFailed = (until == null ? process.ExitCode != 0 : !figures.ContainsKey(until)) || (await log).Contains(" ERROR ");
        return hasFailed ? throw new InvalidOperationException($"The program failed at \"{errand}\":\n{await log}") : figures;
    }

    private static Process Start(string errand, string data) => Process.Start(new ProcessStartInfo(Environment.ProcessPath!)
    {
        RedirectStandardOutput = true,
        RedirectStandardError = true,
        Environment =
        {
            ["TOVIN_DATA"] = data,
            [Probe.ErrandName] = errand,
            [Probe.StartName] = Probe.now.ToString(CultureInfo.InvariantCulture),
        },
    })!;
}
