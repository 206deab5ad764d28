using Tovin.Toolbox.Global;

namespace Tovin.Scenes.Geometry;

/// <summary>Numbers for the axes of charts.</summary>
public static class UtilsGraphic
{
    /// <summary>Evenly spread values that cover the range, rounded to so many digits of its size. Fewer than two values are zeros.</summary>
    public static float[] ComputeRoundedScaleValues(float fMin, float fMax, int nValueCount, int nDigitMax)
    {
        var values = new float[Math.Max(0, nValueCount)];
        if (nValueCount <= 1)
            return values;

        // A range without size is stretched to 0.
        if (GlobalTools.AreSimilars(fMax - fMin, 0))
            (fMin, fMax) = GlobalTools.AreSimilars(fMin, 0) ? (fMin, 1f) : fMin > 0 ? (0f, fMax) : (fMin, 0f);

        var step = MathF.Pow(10, MathF.Floor(MathF.Log10(fMax - fMin)) - nDigitMax + 1);
        var (low, high) = (step * MathF.Floor(fMin / step), step * MathF.Ceiling(fMax / step));
        for (var i = 0; i < nValueCount - 1; i++)
            values[i] = low + step * MathF.Round((high - low) * i / (nValueCount - 1) / step);
        values[^1] = high;
        return values;
    }
}
