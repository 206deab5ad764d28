namespace Tovin.Device;

/// <summary>
/// Mixes what the sources play. The device is opened by the first sound and closed some seconds after the last,
/// always on a worker: it can be slow, and an open one keeps the processor awake.
/// </summary>
public sealed class SoundService(ISoundOutput output)
{
    private static readonly TimeSpan IdleTime = TimeSpan.FromSeconds(5);

    /// <summary>How often to look for a device, or whether one that is in use is lost.</summary>
    internal static readonly TimeSpan LookTime = TimeSpan.FromSeconds(1);

    /// <summary>A sound server that restarts is back after so many looks. Before that nobody is told that a loudspeaker or microphone is missing.</summary>
    internal const int RestartLooks = 5;

    private readonly List<Source> _playing = [];
    private readonly List<Voice> _voices = [];
    private readonly Lock _gate = new();
    private TaskCompletionSource? _tryAgain;
    private long _lastSound;
    private bool _running;
    private bool _told;
    private volatile bool _paused;

    /// <summary>The program's own. Tests replace it.</summary>
    public static SoundService instance { get; set; } = new(new SdlSoundOutput());

    /// <summary>The sources that play just now, in the order of their start.</summary>
    public IReadOnlyList<Source> playing => _playing;

    /// <summary>While this holds, all that plays is silent and keeps its place.</summary>
    public bool isPaused { get => _paused; set => _paused = value; }

    /// <summary>Whether anything plays, be it only a click, or has ended no longer ago than this.</summary>
    public bool WasHeardWithin(TimeSpan span) =>
        _playing.Count > 0 || Clock.provider.GetElapsedTime(_lastSound).Duration() < span;

    internal void Add(Source source)
    {
        _playing.Add(source);
        if (!_running)
            _ = RunDeviceAsync();
        else if (source.onUnheard != null)
            _tryAgain?.TrySetResult(); // headphones may have been plugged in since
    }

    internal void Remove(Source source)
    {
        _playing.Remove(source);
        _lastSound = Clock.provider.GetTimestamp();
    }

    internal void Mix(Voice voice)
    {
        lock (_gate)
            _voices.Add(voice);
    }

    private async Task RunDeviceAsync()
    {
        _running = true;
        for (int? patience = null; _playing.Count > 0; patience--)
        {
            if (await Task.Run(TryOpen))
            {
                patience = RestartLooks;
                await UseAsync();
                await Task.Run(output.Close);
                continue;
            }
            patience ??= await Task.Run(output.IsLost) ? RestartLooks : 0;
            if (patience > 0)
                await WaitForDeviceAsync(LookTime); // what plays keeps its place
            else
                await PlayUnheardAsync();
        }
        _running = false;
    }

    private async Task PlayUnheardAsync()
    {
        _playing.ToList().ForEach(source => UnexpectedErrors.Guard(source.NoteUnheard));
        var silence = new SilentSoundOutput();
        silence.Open(Fill);
        await WaitForDeviceAsync(IdleTime);
        silence.Close();
    }

    private async Task UseAsync()
    {
        do
            await Task.Delay(LookTime, Clock.provider);
        while ((_playing.Count > 0 || Clock.provider.GetElapsedTime(_lastSound) < IdleTime) && !await Task.Run(output.IsLost));
    }

    private async Task WaitForDeviceAsync(TimeSpan atMost)
    {
        _tryAgain = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        await Task.WhenAny(_tryAgain.Task, Task.Delay(atMost, Clock.provider));
        _tryAgain = null;
    }

    private bool TryOpen()
    {
        try
        {
            output.Open(Fill);
            return true;
        }
        catch (Exception error) // whatever is wrong with the sound library must not keep a sound from ending
        {
            if (!_told)
                AppLog.Info($"No sound on this computer: {error.Message}");
            _told = true;
            return false;
        }
    }

    private void Fill(Span<float> stereo)
    {
        stereo.Clear();
        lock (_gate)
        {
            for (var i = _voices.Count - 1; i >= 0; i--)
            {
                if (!_voices[i].MixInto(stereo, _paused))
                    _voices.RemoveAt(i);
            }
        }
        foreach (ref var sample in stereo)
            sample = Math.Clamp(sample, -1, 1);
    }
}
