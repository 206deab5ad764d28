using System.Numerics;

namespace Tovin.Wellbeing;

/// <summary>The shapes of the garden's movements.</summary>
public static class Curves
{
    /// <summary>How far a value has come from one mark to another, from 0 to 1.</summary>
    public static float Between(float from, float to, float value) => from == to ? 0 : Math.Clamp((value - from) / (to - from), 0, 1);

    /// <summary>From 0 to 1, slow at both ends.</summary>
    public static float Smooth(float t) => t * t * (3 - 2 * t);

    /// <summary>One wave each time t grows by 1.</summary>
    public static float Sine(float t) => MathF.Sin(MathF.Tau * t);

    /// <summary>Up to 1 and down again between 0 and 1; 0 outside.</summary>
    public static float Bump(float t) => MathF.Sin(MathF.PI * Math.Clamp(t, 0, 1));

    public static float MoveTowards(float value, float target, float step) => value + Math.Clamp(target - value, -step, step);

    /// <summary>A point of a bow, drawn towards a point that lies <paramref name="lift"/> above the middle of the way.</summary>
    public static Vector2 Arc(Vector2 from, Vector2 to, float lift, float t)
    {
        var control = (from + to) / 2 + new Vector2(0, lift);
        return Vector2.Lerp(Vector2.Lerp(from, control, t), Vector2.Lerp(control, to, t), t);
    }

    /// <summary>Gradient noise: wanders smoothly between 0 and 1, another way for each seed.</summary>
    public static float Noise(float seed, double time)
    {
        var cell = Math.Floor(time);
        var part = (float)(time - cell);
        return 0.5f + float.Lerp(Slope(cell) * part, Slope(cell + 1) * (part - 1), Smooth(part));

        float Slope(double at) => (float)Math.Sin((at + seed) * (at + seed) * 12.9898);
    }
}
