namespace Tovin.Ambiances;

/// <summary>Watches a running countdown, whichever screen is open, and sounds its checkpoints and its end, each once.</summary>
internal sealed class TimerSoundService
{
    /// <summary>The seconds that are left at each checkpoint.</summary>
    private static readonly int[] CHECKPOINTS = [1800, 600, 60, 10, 5, 4, 3, 2, 1];

    /// <summary>Timers stand still while the computer sleeps, so none is trusted for longer. A checkpoint missed by more stays silent.</summary>
    private const double LongestWait = 2;

    private readonly Source _audio;
    private readonly Latest _wait;
    private readonly Action _onEnd;
    private DateTime _endUtc;
    private double _lastSeenTime;

    public TimerSoundService(Lifetime lifetime, Action onEnd)
    {
        (_audio, _wait, _onEnd) = (new Source(lifetime.closing), new Latest(lifetime), onEnd);
        AudioVolumes.Bind(_audio, AudioVolumes.Channel.Timer);
    }

    private double remaining => (_endUtc - Clock.UtcNow).TotalSeconds;

    public void BeginTracking(DateTime endUtc)
    {
        _endUtc = endUtc;
        WaitFrom(remaining);
    }

    public void EndTracking() => _wait.Stop();

    public void PlayEnd() => TimerSoundBank.endSounds.PlayChosen(_audio);

    public void Silence() => _audio.Stop();

    private void WaitFrom(double seconds)
    {
        _lastSeenTime = seconds;
        var untilNext = seconds - CHECKPOINTS.FirstOrDefault(checkpoint => checkpoint < seconds);
        _wait.After(TimeSpan.FromSeconds(Math.Clamp(untilNext, 0.001, LongestWait)), Look);
    }

    private void Look()
    {
        var seconds = remaining;
        if (seconds <= 0)
        {
            PlayEnd();
            _onEnd();
            return;
        }
        if (CHECKPOINTS.Any(checkpoint => seconds <= checkpoint && checkpoint < _lastSeenTime && checkpoint - seconds <= LongestWait))
            TimerSoundBank.checkpointSounds.PlayChosen(_audio);
        WaitFrom(seconds);
    }
}
