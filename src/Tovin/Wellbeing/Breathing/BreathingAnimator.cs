using Avalonia.Controls;
using Avalonia.Media;

namespace Tovin.Wellbeing;

/// <summary>Lets what it holds swell and brighten, shrink and fade, in the rhythm of a calm breath. With reduced motion it keeps its size.</summary>
public class BreathingAnimator : Decorator
{
    /// <summary>Every other frame: the edge moves by half a pixel at most in that time, and without a graphics card a frame is dear.</summary>
    private static readonly TimeSpan ShortestStep = TimeSpan.FromMilliseconds(25);

    private readonly ScaleTransform _scale = new();

    public BreathingAnimator() => RenderTransform = _scale;

    /// <summary>A breath in begins (true), or a breath out.</summary>
    public event Action<bool>? onTurned;

    public BreathingRhythm rhythm { get; set; } = new();

    public (double empty, double full) scales { get; set; } = (0.7, 1);

    public (double empty, double full) alphas { get; set; } = (0.4, 1);

    /// <summary>Begins with a breath in, and goes on until the lifetime ends.</summary>
    public void Start(Lifetime lifetime)
    {
        if (rhythm.cycleLength <= 0)
            return;
        var start = Clock.provider.GetTimestamp(); // by the clock: frames that a busy computer drops must not slow the breath
        var shown = TimeSpan.Zero;
        var isIn = true;
        Show(0);
        onTurned?.Invoke(isIn);
        FrameClock.Start(_ =>
        {
            var elapsed = Clock.provider.GetElapsedTime(start);
            if (lifetime.hasEnded || elapsed - shown < ShortestStep)
                return !lifetime.hasEnded;
            Show(rhythm.GetFill((shown = elapsed).TotalSeconds));
            if (rhythm.IsIn(elapsed.TotalSeconds) != isIn)
                onTurned?.Invoke(isIn = !isIn);
            return true;
        });
    }

    private void Show(double fill)
    {
        _scale.ScaleX = _scale.ScaleY = double.Lerp(scales.empty, scales.full, MotionSettings.reduceMotion ? 1 : fill);
        Opacity = double.Lerp(alphas.empty, alphas.full, fill);
    }
}
