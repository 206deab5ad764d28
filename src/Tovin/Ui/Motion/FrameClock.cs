using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Calls back once per frame while something moves. With nothing moving it asks for no frame at all.</summary>
public static class FrameClock
{
    /// <summary>The longest step handed out, so that a stalled window does not make things jump.</summary>
    private static readonly TimeSpan LongestStep = TimeSpan.FromSeconds(0.1);

    private static readonly List<Func<TimeSpan, bool>> _moving = [];
    private static TopLevel? _top;
    private static TimeSpan? _last;

    public static bool isMoving => _moving.Count > 0;

    /// <summary>What still moved in a window that has closed gets no more frames, and must not keep the new one from asking for its own.</summary>
    public static void Attach(TopLevel top)
    {
        _top = top;
        _moving.Clear();
    }

    /// <summary>Calls <paramref name="onFrame"/> with the time since the frame before, until it answers false.</summary>
    public static void Start(Func<TimeSpan, bool> onFrame)
    {
        _moving.Add(onFrame);
        if (_moving.Count == 1)
        {
            _last = null;
            _top?.RequestAnimationFrame(OnFrame);
        }
    }

    private static void OnFrame(TimeSpan now)
    {
        var step = _last is { } last ? now - last : TimeSpan.Zero;
        _last = now;
        if (step > LongestStep)
            step = LongestStep;
        foreach (var onFrame in _moving.ToArray())
        {
            if (!Step(onFrame, step))
                _moving.Remove(onFrame);
        }
        if (_moving.Count > 0)
            _top?.RequestAnimationFrame(OnFrame);
    }

    private static bool Step(Func<TimeSpan, bool> onFrame, TimeSpan step)
    {
        try
        {
            return onFrame(step);
        }
        catch (Exception error)
        {
            UnexpectedErrors.Report(error);
            return false;
        }
    }
}
