using Avalonia.Animation.Easings;

namespace Tovin.Toolbox.Curves;

/// <summary>A smooth curve through given points, with a given slope at each.</summary>
public class KeyFrameEasing(params KeyFrameEasing.Key[] keys) : Easing
{
    public readonly record struct Key(double Time, double Value, double SlopeBefore, double SlopeAfter)
    {
        public Key(double time, double value, double slope) : this(time, value, slope, slope) { }
    }

    /// <summary>In the order of their times.</summary>
    public IReadOnlyList<Key> Keys => keys;

    public override double Ease(double progress)
    {
        if (keys.Length == 0)
            return 0;
        var next = Array.FindIndex(keys, key => key.Time > progress);
        if (next <= 0)
            return next == 0 ? keys[0].Value : keys[^1].Value;

        // The cubic Hermite segment between the two keys.
        var (left, right) = (keys[next - 1], keys[next]);
        var length = right.Time - left.Time;
        var t = (progress - left.Time) / length;
        var (t2, t3) = (t * t, t * t * t);
        return (2 * t3 - 3 * t2 + 1) * left.Value + (t3 - 2 * t2 + t) * length * left.SlopeAfter
            + (3 * t2 - 2 * t3) * right.Value + (t3 - t2) * length * right.SlopeBefore;
    }
}
