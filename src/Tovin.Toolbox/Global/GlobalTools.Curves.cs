using Avalonia.Animation.Easings;
using Tovin.Foundation;
using Tovin.Toolbox.Curves;

namespace Tovin.Toolbox.Global;

public static partial class GlobalTools
{
    /// <summary>The time from 0 to 1 at which a rising curve, stretched between two values, reaches a value. No curve is a straight line.</summary>
    public static float ComputeRatioFromCurvedValues(Easing? curve, float fMin, float fMax, float fValue, int nIterationMax)
    {
        if (curve is null)
            return fMin == fMax ? 0 : Math.Clamp((fValue - fMin) / (fMax - fMin), 0, 1);
        if (fValue < fMin || Approximately(fValue, fMin))
            return 0;
        if (fValue > fMax || Approximately(fValue, fMax))
            return 1;

        var (low, time, high) = (0f, 0.5f, 1f);
        for (var step = 0; step < nIterationMax; step++)
        {
            var reached = (fMax - fMin) * Math.Clamp((float)curve.Ease(time), 0, 1) + fMin;
            if (Math.Abs(reached - fValue) <= float.Epsilon)
                break;
            (low, high) = reached < fValue ? (time, high) : (low, time);
            time = (low + high) / 2;
        }
        return time;
    }

    /// <summary>A curve's value as a whole step out of so many; -1 when its keys do not run from 0 to 1.</summary>
    public static int Convert0To1CurveValueIntoNewInterval(KeyFrameEasing curve, int newMaxInterval, float valueOnCurve)
    {
        if (curve.Keys is [var first, .., var last] && Approximately((float)first.Time, 0) && Approximately((float)last.Time, 1))
            return (int)MathF.Floor((float)curve.Ease(valueOnCurve) * newMaxInterval);
        AppLog.Warning("Your curve isn't defined between 0 and 1");
        return -1;
    }
}
