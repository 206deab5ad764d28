using Avalonia;
using Avalonia.Animation.Easings;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>Moves a value from 0 to 1 in a given time.</summary>
public static class Tween
{
    public const double FadeSeconds = 0.2;
    public const double SlideSeconds = 0.2;
    public const double CalmFadeSeconds = 0.1;

    /// <summary>Everything happens at once: for tests and pictures.</summary>
    public static bool isInstant { get; set; }

    /// <summary>Calls <paramref name="apply"/> every frame, last with exactly 1, also when <paramref name="visual"/> has gone meanwhile.</summary>
    public static Task RunAsync(Visual visual, double seconds, Easing easing, Action<double> apply)
    {
        if (isInstant || seconds <= 0)
        {
            apply(1);
            return Task.CompletedTask;
        }
        var done = new TaskCompletionSource();
        var elapsed = 0.0;
        apply(0);
        FrameClock.Start(step =>
        {
            elapsed += step.TotalSeconds;
            var finished = elapsed >= seconds || !visual.IsAttachedToVisualTree();
            try
            {
                apply(finished ? 1 : easing.Ease(elapsed / seconds));
            }
            finally
            {
                if (finished)
                    done.TrySetResult();
            }
            return !finished;
        });
        return done.Task;
    }
}
