using Tovin.Gallery;
using Tovin.Voice;

namespace Tovin.Tests;

/// <summary>What the tests of the voices share: a system voice that can be told apart or taken away, and the way to install a voice.</summary>
public abstract class SpeechTest : ProgramTest
{
    protected const string ServerVoice = "espeak-fr";
    protected const string Render = "POST /api/tts/voices";

    private readonly ISystemVoice _realSystemVoice = ISystemVoice.current;

    protected SpeechTest() => ISystemVoice.current = system;

    protected StandInVoice system { get; } = new();

    protected TovinTTSService speech => app.ttsService;

    public override ValueTask DisposeAsync()
    {
        ISystemVoice.current = _realSystemVoice;
        return base.DisposeAsync();
    }

    protected static async Task<VoiceCatalog.CatalogEntry> ListAsync(string id)
    {
        var catalog = new VoiceCatalog();
        await catalog.RefreshAsync();
        return catalog.BuildEntries().Single(entry => entry.voice.id == id);
    }

    /// <summary>Each kind of voice has a rate of its own here.</summary>
    protected static string WhoSaid(Clip? clip) => clip?.rate switch
    {
        null => "nobody",
        StandInVoice.Rate => "system",
        16000 => "offline",
        _ => "server",
    };

    protected void UseRealSystemVoice() => ISystemVoice.current = _realSystemVoice;

    protected async Task StartAsync()
    {
        await OpenAsAsync();
        await speech.StartAsync();
        await UntilAsync(() => speech.voices.Any(voice => voice.isRemote));
    }

    protected async Task InstallAsync(TinyVoice voice)
    {
        voice.Publish();
        Assert.True(await new VoiceDownloader().DownloadAsync((await ListAsync(voice.Id)).voice, null));
        await speech.ReloadVoiceFromDisk(voice.Id);
    }

    /// <summary>What was played for a text. Whatever happens, each callback comes once and the microphone is free afterwards.</summary>
    protected async Task<Clip?> SayAsync(string text, string voiceId)
    {
        var (source, calls) = (new Source(), new List<string>());
        var speaking = speech.SpeakAsync(text, voiceId, source, () => calls.Add("done"), () => calls.Add("made"));
        await UntilAsync(() => source.isPlaying || speaking.IsCompleted);
        speech.Stop();
        await speaking;
        Assert.Equal(["made", "done"], calls);
        Assert.False(MicrophoneHold.isHeld);
        return (Clip?)source.clip;
    }

    protected sealed class StandInVoice : ISystemVoice
    {
        public const int Rate = 8000;

        public bool isMissing { get; set; }

        public List<Utterance> asked { get; } = [];

        public Task<Clip?> RenderAsync(Utterance utterance, CancellationToken cancellation)
        {
            asked.Add(utterance);
            return Task.FromResult(isMissing ? null : new Clip(new float[Rate * 60], 1, Rate));
        }
    }
}
