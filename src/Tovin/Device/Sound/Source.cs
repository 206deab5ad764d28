using Avalonia.Threading;

namespace Tovin.Device;

/// <summary>
/// Plays a sound, for an owner such as a screen: when the owner closes, it falls silent for good.
/// While it plays, it holds the microphone. Used on the UI thread.
/// </summary>
public sealed class Source
{
    private Voice? _voice;
    private ISound? _clip;
    private double _time;
    private float _volume = 1;
    private bool _holding;
    private Lifetime? _playing;
    private TaskCompletionSource? _silence;

    /// <param name="owner">The owner's token, cancelled when it closes.</param>
    public Source(CancellationToken owner = default)
    {
        closing = owner;
        owner.Register(Stop);
    }

    /// <summary>Raised when the sound has played to its end by itself. The source stands at the beginning again.</summary>
    public event Action? onEnded;

    /// <summary>Cancelled when its owner closes.</summary>
    public CancellationToken closing { get; }

    /// <summary>A new sound stops the one that plays.</summary>
    public ISound? clip
    {
        get => _clip;
        set
        {
            Stop();
            _clip = value;
        }
    }

    /// <summary>Seconds from the sound's beginning. Can be set while it plays.</summary>
    public double time
    {
        get => _voice?.time ?? _time;
        set
        {
            _time = Math.Clamp(value, 0, clip is { length: <= 0 } ? double.MaxValue : clip?.length ?? 0); // not every file tells its length
            if (_voice != null)
                StartVoice();
        }
    }

    /// <summary>Holds from the next start on.</summary>
    public bool loop { get; set; }

    /// <summary>From 0 to 1, before the volume of the channel.</summary>
    public float volume
    {
        get => _volume;
        set
        {
            _volume = Math.Clamp(value, 0, 1);
            ApplyVolume();
        }
    }

    /// <summary>The channel whose volume it follows, set by <see cref="AudioVolumes.Bind"/>.</summary>
    public AudioVolumes.Channel? channel { get; internal set; }

    /// <summary>False for sounds too short to disturb a measurement, such as a click.</summary>
    public bool holdsMicrophone { get; init; } = true;

    /// <summary>For a sound that is pointless unheard: without a loudspeaker it stops and calls this. Others play on in silence.</summary>
    public Action? onUnheard { get; set; }

    public bool isPlaying => _voice != null;

    /// <summary>Starts, or goes on after a pause.</summary>
    public void Play()
    {
        if (isPlaying || clip == null || closing.IsCancellationRequested)
            return;
        StartVoice();
        if (holdsMicrophone)
            MicrophoneHold.HoldForPlayback();
        _holding = holdsMicrophone;
        AudioVolumes.onChanged.Listen(_playing = new Lifetime(), ApplyVolume);
        SoundService.instance.Add(this);
    }

    /// <summary>Plays, and waits until it is silent again, for whatever reason.</summary>
    public Task PlayAsync()
    {
        Play();
        return isPlaying ? (_silence ??= new(TaskCreationOptions.RunContinuationsAsynchronously)).Task : Task.CompletedTask;
    }

    /// <summary>Falls silent and keeps its place.</summary>
    public void Pause()
    {
        if (_voice == null)
            return;
        _time = _voice.time;
        _voice.Leave();
        Finish();
    }

    /// <summary>Falls silent and goes back to the beginning.</summary>
    public void Stop()
    {
        Pause();
        _time = 0;
    }

    internal void ApplyVolume()
    {
        if (_voice != null)
            _voice.gain = volume * (channel is { } bound ? AudioVolumes.ToAmplitude(AudioVolumes.Get(bound)) : 1);
    }

    internal void NoteUnheard()
    {
        if (onUnheard == null || !isPlaying)
            return;
        Stop();
        onUnheard();
    }

    private void StartVoice()
    {
        _voice?.Leave();
        _voice = new Voice(clip!, _time, loop, ended => Dispatcher.UIThread.Post(() => OnVoiceEnded(ended)));
        ApplyVolume();
        SoundService.instance.Mix(_voice);
    }

    private void OnVoiceEnded(Voice ended)
    {
        if (ended != _voice)
            return; // stopped or started anew in the meantime
        _time = 0;
        Finish();
        onEnded?.Invoke();
    }

    private void Finish()
    {
        _voice = null;
        _playing?.End();
        SoundService.instance.Remove(this);
        if (_holding)
            MicrophoneHold.ReleasePlaybackHold();
        _holding = false;
        _silence?.SetResult();
        _silence = null;
    }
}
