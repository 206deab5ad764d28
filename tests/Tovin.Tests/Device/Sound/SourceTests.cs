/*
 * Plays sounds through a SoundService whose loudspeaker is the test class itself. Opening the
 * device hands over the function that fills its buffers, and HearAsync calls it for just as long
 * as a test wants, so sound moves on only then. The clock is a fake one that is pushed forward
 * when a lost device has to be tried again. Service and clock are static: the constructor replaces
 * them and Dispose puts them back.
 */
using Avalonia.Headless.XUnit;
using Avalonia.Threading;
using Microsoft.Extensions.Time.Testing;

namespace Tovin.Tests.Device;

/// <summary>What comes out of the loudspeaker, which plays only when the test lets it.</summary>
public sealed class SourceTests : ISoundOutput, IDisposable
{
    /// <summary>
    /// Field initialisers run before the body of the constructor, so this still catches the service
    /// that is about to be replaced.
    /// </summary>
    private readonly SoundService _former = SoundService.instance;
    private readonly FakeTimeProvider _time = new();
    /// <summary>
    /// Completed by the first opening. A test that awaits another one must put a new source here,
    /// because a completed one ignores further results.
    /// </summary>
    private TaskCompletionSource<SoundFill> _open = new();
    private bool _isLost;
    private int _refusals;
    /// <summary>
    /// A tenth of a second at a constant 0.5, so the loudest sample heard shows the gain directly.
    /// </summary>
    private readonly Source _source = new() { clip = new Clip([.. Enumerable.Repeat(0.5f, ISoundOutput.Rate / 10)], 1, ISoundOutput.Rate) };

    public SourceTests() => (SoundService.instance, Clock.provider) = (new SoundService(this), _time);

    public void Dispose()
    {
        _source.Stop();
        Clock.provider = TimeProvider.System;
        SoundService.instance = _former;
    }

    void ISoundOutput.Open(SoundFill fill)
    {
        // With _refusals at 2 the first two openings throw and the third succeeds. Below zero the
        // counter goes on refusing nothing.
        if (_refusals-- > 0)
            throw new InvalidOperationException("No such device");
        _isLost = false;
        _open.TrySetResult(fill);
    }

    bool ISoundOutput.IsLost() => _isLost;

    void ISoundOutput.Close()
    {
    }

    [AvaloniaFact]
    public async Task A_sound_ends_by_itself_and_gives_the_microphone_back()
    {
        var ended = 0;
        _source.onEnded += () => ended++;
        _source.Play();
        Assert.True(MicrophoneHold.isHeld);

        Assert.Equal((0.06, 0.5f), await HearAsync(0.06));
        Assert.Equal(0.06, _source.time, 3);
        // Only 0.1 - 0.06 = 0.04 s are left, and the rest of the buffer stays silent.
        Assert.Equal((0.04, 0.5f), await HearAsync(0.06));

        Assert.Equal((1, false, false, 0), (ended, _source.isPlaying, MicrophoneHold.isHeld, _source.time));
    }

    [AvaloniaFact]
    public async Task A_pause_keeps_the_place_and_a_loop_goes_on_until_it_is_stopped()
    {
        _source.loop = true;
        _source.Play();
        // 0.25 s are two rounds of 0.1 and half of a third, which is why the place is 0.05 after
        // the pause.
        Assert.Equal((0.25, 0.5f), await HearAsync(0.25));

        _source.Pause();
        Assert.False(MicrophoneHold.isHeld);
        Assert.Equal(0.05, _source.time, 3);
        Assert.InRange((await HearAsync(0.1)).Seconds, 0, 0.01); // fades out

        _source.Play();
        await HearAsync(0.02);
        // 0.05 + 0.02: the buffer filled during the pause has not moved the place.
        Assert.Equal(0.07, _source.time, 3);
        _source.Stop();
        Assert.Equal(0, _source.time);
    }

    [AvaloniaFact]
    public void A_closed_screen_falls_silent_for_good()
    {
        using var screen = new CancellationTokenSource();
        var source = new Source(screen.Token) { clip = _source.clip };
        source.Play();
        screen.Cancel();
        // Playing again after the cancellation must neither sound nor take the microphone.
        source.Play();

        Assert.False(source.isPlaying || MicrophoneHold.isHeld);
    }

    [AvaloniaFact]
    public async Task A_device_that_has_gone_silent_is_opened_anew()
    {
        _source.loop = true;
        _source.Play();
        // The first opening must be over before _open is replaced. Otherwise it would complete the
        // new one and look like the second opening.
        await _open.Task;
        (_isLost, _open) = (true, new());
        await PassUntilOpenAsync();
        Assert.Equal((0.05, 0.5f), await HearAsync(0.05));
    }

    [AvaloniaFact]
    public async Task A_message_waits_for_a_loudspeaker_that_is_lost_for_a_moment()
    {
        var unheard = 0;
        _source.onUnheard = () => unheard++;
        (_isLost, _refusals) = (true, 2);
        _source.Play();
        await PassUntilOpenAsync();
        // The whole clip is heard, so nothing of it was used up while the device refused.
        Assert.Equal((0.1, 0.5f), await HearAsync(0.15));
        Assert.Equal(0, unheard);
    }

    /// <summary>
    /// The samples are 0.5, so full volume gives 0.5. Half the volume gives a tenth of that: the
    /// scale is not proportional.
    /// </summary>
    [AvaloniaTheory]
    [InlineData(1, 0.5)]
    [InlineData(0.5, 0.05)]
    [InlineData(0, 0)]
    public async Task A_channel_sets_the_loudness(float volume, float heard)
    {
        AudioVolumes.Bind(_source, AudioVolumes.Channel.Ambiance);
        AudioVolumes.Set(AudioVolumes.Channel.Ambiance, volume);
        _source.Play();

        Assert.Equal(heard, (await HearAsync(0.05)).Loudest, 3);
        // The volumes are shared by all sources, so the channel is set back for other tests.
        AudioVolumes.Set(AudioVolumes.Channel.Ambiance, 1);
    }

    private async Task PassUntilOpenAsync()
    {
        // Each turn moves the fake clock by a second, and the short real delay lets the waiting
        // code run.
        while (!_open.Task.IsCompleted)
        {
            _time.Advance(TimeSpan.FromSeconds(1));
            await Task.Delay(1);
        }
    }

    /// <summary>Plays so many seconds. How many of them were heard, and the loudest moment.</summary>
    private async Task<(double Seconds, float Loudest)> HearAsync(double seconds)
    {
        var stereo = new float[(int)(seconds * ISoundOutput.Rate) * 2];
        (await _open.Task)(stereo);
        // Runs what was posted to the UI thread during the filling, so that a test sees the end of
        // a sound right after hearing it.
        Dispatcher.UIThread.RunJobs();
        return (Math.Round(stereo.Count(sample => sample != 0) / 2.0 / ISoundOutput.Rate, 3), stereo.Max());
    }
}
