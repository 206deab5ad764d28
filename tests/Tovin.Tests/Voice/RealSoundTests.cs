using System.Runtime.InteropServices;
using Avalonia.Headless.XUnit;
using SDL;
using Tovin.Gallery;
using Tovin.Voice;

namespace Tovin.Tests;

/// <summary>The real sound library, with one file for its loudspeaker and another for its microphone.</summary>
public sealed class RealSoundTests : ProgramTest, ISoundOutput
{
    private readonly SoundService _former = SoundService.instance;
    private readonly SdlSoundOutput _loudspeaker = new();
    private readonly string _played = Path.Combine(AppPaths.data, "played.raw");
    private readonly string _heard = Path.Combine(AppPaths.data, "heard.raw");
    private volatile bool _hasClosed;

    public RealSoundTests()
    {
        foreach (var (hint, value) in new[] { ("DRIVER", "disk"), ("DISK_OUTPUT_FILE", _played), ("DISK_INPUT_FILE", _heard), ("DISK_TIMESCALE", "0.1") })
            SDL3.SDL_SetHintWithPriority("SDL_AUDIO_" + hint, value, SDL_HintPriority.SDL_HINT_OVERRIDE);
    }

    public override ValueTask DisposeAsync()
    {
        SoundService.instance = _former;
        SDL3.SDL_ResetHints();
        return base.DisposeAsync();
    }

    void ISoundOutput.Open(SoundFill fill) => _loudspeaker.Open(fill);

    void ISoundOutput.Close()
    {
        _loudspeaker.Close();
        _hasClosed = true;
    }

    [AvaloniaTheory]
    [InlineData("fr", true)]
    [InlineData("en", true)]
    [InlineData("fr", false)]
    [InlineData("en", false)]
    public async Task The_six_ready_messages_are_spoken_on_a_new_computer(string language, bool hasServer)
    {
        await OpenAsAsync();
        L.SetLanguage(language);
        app.menuManager.Open(MenuId.MenuWidgetPreRecordedMessages);
        await SeeAsync<MenuWidgetPreRecordedMessages>();
        if (!hasServer)
            server.Cut();
        SoundService.instance = new SoundService(this);

        for (var n = 1; n <= 6; n++)
        {
            var text = L.Get($"MenuWidgetPreRecordedMessages_TTS_00{n}");
            var sound = await HearAsync($"{L.Get("TTSView_Play")}, {text}");

            // Speech takes its time by the letter, and is neither silence nor one even tone.
            var moments = sound.Chunk(ISoundOutput.Rate / 25).Select(moment => moment.Max(Math.Abs)).ToList();
            var spoken = moments[moments.FindIndex(peak => peak > 0.02)..moments.FindLastIndex(peak => peak > 0.02)];
            Assert.InRange(spoken.Count / 50.0 / text.Length, 0.03, 0.12);
            Assert.True(spoken.Max() is > 0.2f and <= 1 && spoken.Min() < spoken.Max() / 4);
        }
        if (hasServer)
            Assert.Equal(6, server.Calls("POST /api/tts/voices/espeak-" + language).Count);
    }

    [AvaloniaFact]
    public async Task The_microphone_delivers_what_was_said()
    {
        var said = SampleMicrophone.Hum(1, RecordMic.sampleRate);
        File.WriteAllBytes(_heard, MemoryMarshal.AsBytes(said.AsSpan()));
        var buffer = new CaptureBuffer(said.Length);

        var capture = new SdlMicrophone().Open(RecordMic.sampleRate, buffer.Add);
        await UntilAsync(() => buffer.ToArray().Length == said.Length);
        capture.Close();

        Assert.Equal(said, buffer.ToArray());
    }

    /// <summary>The file is whole once the loudspeaker has been closed, some seconds after the last sound.</summary>
    private async Task<float[]> HearAsync(string button)
    {
        var hasEnded = _hasClosed = false;
        Action<bool> onHold = isHeld => hasEnded = !isHeld;
        MicrophoneHold.onChanged += onHold;
        await PressAsync(button);
        await UntilAsync(() => hasEnded);
        MicrophoneHold.onChanged -= onHold;
        await UntilAsync(() =>
        {
            Pass(TimeSpan.FromSeconds(1));
            return _hasClosed;
        });
        return MemoryMarshal.Cast<byte, float>(File.ReadAllBytes(_played)).ToArray();
    }
}
