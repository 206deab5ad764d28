using System.Diagnostics;
using Avalonia.Threading;
using SDL;
using Tovin.Gallery;
using Tovin.Voice;

namespace Tovin.Bench;

/// <summary>How soon a known sentence sounds, how long a voice holds up the UI thread, and when the runtime of the models is loaded.</summary>
static class SpeechBench
{
    /// <summary>The waits count with their quickest round, so that a busy computer does not spoil the figures.</summary>
    private const int Rounds = 5;

    private static bool isRuntimeLoaded => Process.GetCurrentProcess().Modules.Cast<ProcessModule>().Any(module => module.ModuleName.Contains("onnxruntime"));

    public static async Task RunAsync()
    {
        var (former, ear) = (SoundService.instance, new Ear());
        SDL3.SDL_SetHint(SDL3.SDL_HINT_AUDIO_DRIVER, "dummy"u8);
        SoundService.instance = new SoundService(ear);
        var stage = Stage.Open();
        await stage.SignInAsync();
        var speech = stage.app.ttsService;
        await speech.SpeakAsync("Oui", "", new Source());
        Console.WriteLine($"  ONNX Runtime is loaded without an offline voice: {isRuntimeLoaded} (must be False)");

        var (voice, catalog) = (new TinyVoice("tiny", "en"), new VoiceCatalog());
        voice.Publish();
        await catalog.RefreshAsync();
        await new VoiceDownloader().DownloadAsync(catalog.manifest!.voices.Single(listed => listed.id == voice.Id), null);
        stage.Close();
        var rounds = new List<(double Loading, double Making, double Sounding)>();
        for (var round = 0; round < Rounds; round++)
            rounds.Add(await MeasureAsync(voice.Id, ear));
        Console.WriteLine($"  ONNX Runtime is loaded with one: {isRuntimeLoaded}");
        Console.WriteLine($"  a cached sentence sounds after {rounds.ConvertAll(round => round.Sounding).Median() / 50:0.00} of 50 ms (at most 1)");
        Console.WriteLine($"  longest wait of a frame, of 8 ms: {rounds.Min(round => round.Loading) / 8:0.00} for model and dictionary, "
            + $"{rounds.Min(round => round.Making) / 8:0.00} for a sentence (at most 1)");
        SoundService.instance = former;
    }

    /// <summary>One run of the program with a voice installed, in milliseconds.</summary>
    private static async Task<(double Loading, double Making, double Sounding)> MeasureAsync(string voiceId, Ear ear)
    {
        const string Text = "It is too loud for me. I need 10 minutes in a quiet place.";
        var stage = Stage.Open();
        await stage.SettleAsync();
        var loading = await LongestWaitAsync(() => SayAsync("Yes"));
        var making = await LongestWaitAsync(() => SayAsync(Text));
        await Task.Delay(TimeSpan.FromSeconds(11), TimeProvider.System); // the idle device closes: the worst case
        var start = ear.Listen();
        await SayAsync(Text);
        stage.Close();
        return (loading, making, Stopwatch.GetElapsedTime(start, ear.firstSound).TotalMilliseconds);

        Task SayAsync(string text) => stage.app.ttsService.SpeakAsync(text, voiceId, new Source());
    }

    /// <summary>The longest time that the UI thread needs to answer, in milliseconds, while the work goes on.</summary>
    private static async Task<double> LongestWaitAsync(Func<Task> work)
    {
        var start = Stopwatch.GetTimestamp();
        var (working, ui) = (work(), Dispatcher.UIThread);
        var longest = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        await Task.Run(() =>
        {
            for (; !working.IsCompleted; Thread.Sleep(1))
            {
                var asked = Stopwatch.GetTimestamp();
                longest = Math.Max(longest, ui.Invoke(() => Stopwatch.GetElapsedTime(asked).TotalMilliseconds));
            }
        });
        await working;
        return longest;
    }

    /// <summary>The real sound library, and the moment at which it is first given something other than silence.</summary>
    private sealed class Ear : ISoundOutput
    {
        private readonly SdlSoundOutput _output = new();

        public long firstSound { get; private set; }

        public long Listen()
        {
            firstSound = 0;
            return Stopwatch.GetTimestamp();
        }

        public void Open(SoundFill fill) => _output.Open(stereo =>
        {
            fill(stereo);
            if (firstSound == 0 && stereo.ContainsAnyExcept(0f))
                firstSound = Stopwatch.GetTimestamp();
        });

        public void Close() => _output.Close();
    }
}
