using Avalonia.Controls;

namespace Tovin.Ambiances;

/// <summary>Shows the frames of a GIF in a loop. It wakes once a frame, rests while the window is minimised, and frees all with its owner.</summary>
public sealed class GifPlayer
{
    private readonly Image _target;
    private readonly Lifetime _owner;
    private List<GifDecoder.Frame> _frames = [];
    private int _currentIndex;
    private TimeSpan _elapsed;
    private bool _playing;
    private ITimer? _next;
    private long _countedUntil;

    public GifPlayer(Image target, Lifetime owner)
    {
        (_target, _owner) = (target, owner);
        Shell.current!.onMinimizedChanged.Listen(owner, Schedule);
        owner.OnEnd(Stop);
    }

    private TimeSpan delay => TimeSpan.FromMilliseconds(Math.Round(_frames[_currentIndex].delaySec * 1000));

    /// <summary>Decodes a file on a worker and starts it. False when there is nothing to show.</summary>
    public async Task<bool> LoadAndPlayAsync(string path)
    {
        Stop();
        var closing = _owner.closing;
        if (await AmbianceMedia.ReadAsync(path, bytes => new Film(GifDecoder.Decode(bytes, cancellation: closing)), closing) is not { frames: [_, ..] } film)
            return false;
        _frames = film.frames;
        _target.Source = _frames[0].texture;
        Resume();
        return true;
    }

    public void Stop()
    {
        Pause();
        _target.Source = null;
        var film = new Film(_frames);
        (_frames, _currentIndex, _elapsed) = ([], 0, TimeSpan.Zero);
        Task.Run(film.Dispose); // giving back so much memory takes longer than a frame
    }

    public void Pause()
    {
        _playing = false;
        Schedule();
    }

    public void Resume()
    {
        _playing = _frames.Count > 1;
        Schedule();
    }

    /// <summary>Jumps to a time since the first frame.</summary>
    public void GoTo(TimeSpan time)
    {
        (_currentIndex, _elapsed, _countedUntil) = (0, time, Clock.provider.GetTimestamp());
        Schedule();
    }

    /// <summary>Time is counted, not frames, so that a late timer does not take the picture out of step with its sound.</summary>
    private void Schedule()
    {
        var now = Clock.provider.GetTimestamp();
        if (_next != null)
            _elapsed += Clock.provider.GetElapsedTime(_countedUntil, now);
        _next?.Dispose();
        (_next, _countedUntil) = (null, now);
        if (!_playing)
            return;
        for (; _elapsed >= delay; _currentIndex = (_currentIndex + 1) % _frames.Count)
            _elapsed -= delay;
        _target.Source = _frames[_currentIndex].texture;
        _next = UiTimer.Once(Shell.current!.isMinimized ? Timeout.InfiniteTimeSpan : delay - _elapsed, Schedule);
    }

    private sealed record Film(List<GifDecoder.Frame> frames) : IDisposable
    {
        public void Dispose() => frames.ForEach(frame => frame.texture.Dispose());
    }
}
