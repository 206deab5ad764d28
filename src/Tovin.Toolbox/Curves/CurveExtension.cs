/*
 * Turns a current time within a window into a value between a start and an end. InverseLerp makes
 * the time a share from 0 to 1 and reads the curve there; the AnimatedLerp forms then clamp the
 * result through Share, while the unclamped forms use it directly. Since the curve is read only
 * from 0 to 1, one stretched to a duration of 2 would be followed for just its first half.
 */
using System.Numerics;

namespace Tovin.Toolbox.Curves;

/// <summary>Moves a value from a start to an end along a curve. The curve is read from 0 to 1, however long the time window is.</summary>
public static class CurveExtension
{
    /// <summary>The time of the last key.</summary>
    public static float GetDuration(this KeyFrameEasing curve) => (float)curve.Keys[^1].Time;

    /// <summary>The curve at the share of the way from the minimum to the maximum that the value has come.</summary>
    public static float InverseLerp(this KeyFrameEasing curve, float fMin, float fMax, float fValue) =>
        (float)curve.Ease(fMin == fMax ? 0 : Math.Clamp((fValue - fMin) / (fMax - fMin), 0, 1));

    /// <summary>
    /// With easeInQuad, values 10 to 20 and a window from 2 to 4, time 3 is share 0.5, the curve
    /// gives 0.25 and the result is 12.5. Times outside the window count as its nearer end, and a
    /// window of no length reads the curve at 0.
    /// </summary>
    public static float AnimatedLerp(this KeyFrameEasing curve,
        float fStartValue, float fEndValue, float fStartTime, float fEndTime, float fCurrentTime) =>
        Lerp(fStartValue, fEndValue, Share(curve, fStartTime, fEndTime, fCurrentTime));

    /// <summary>For colours, as red, green, blue and opacity.</summary>
    public static Vector4 AnimatedLerp(this KeyFrameEasing curve,
        Vector4 cStartValue, Vector4 cEndValue, float fStartTime, float fEndTime, float fCurrentTime) =>
        Vector4.Lerp(cStartValue, cEndValue, Share(curve, fStartTime, fEndTime, fCurrentTime));

    public static Vector2 AnimatedLerp(this KeyFrameEasing curve,
        Vector2 fStartValue, Vector2 fEndValue, float fStartTime, float fEndTime, float fCurrentTime) =>
        Vector2.Lerp(fStartValue, fEndValue, Share(curve, fStartTime, fEndTime, fCurrentTime));

    public static Vector3 AnimatedLerp(this KeyFrameEasing curve,
        Vector3 fStartValue, Vector3 fEndValue, float fStartTime, float fEndTime, float fCurrentTime) =>
        Vector3.Lerp(fStartValue, fEndValue, Share(curve, fStartTime, fEndTime, fCurrentTime));

    /// <summary>
    /// Quaternion.Lerp normalizes its result and takes the shorter way round, so the turn is a
    /// valid rotation but its speed is not exactly that of the curve.
    /// </summary>
    public static Quaternion AnimatedLerp(this KeyFrameEasing curve,
        Quaternion fStartValue, Quaternion fEndValue, float fStartTime, float fEndTime, float fCurrentTime) =>
        Quaternion.Lerp(fStartValue, fEndValue, Share(curve, fStartTime, fEndTime, fCurrentTime));

    /// <summary>Follows the curve also where it overshoots.</summary>
    public static float AnimatedLerpUnclamped(this KeyFrameEasing curve,
        float fStartValue, float fEndValue, float fStartTime, float fEndTime, float fCurrentTime) =>
        Lerp(fStartValue, fEndValue, curve.InverseLerp(fStartTime, fEndTime, fCurrentTime));

    /// <summary>
    /// Vector2.Lerp does not limit the share itself, so an overshoot passes through: easeOutBack at
    /// 0.58 gives 1.1, a tenth of the distance beyond the end.
    /// </summary>
    public static Vector2 AnimatedLerpUnclamped(this KeyFrameEasing curve,
        Vector2 fStartValue, Vector2 fEndValue, float fStartTime, float fEndTime, float fCurrentTime) =>
        Vector2.Lerp(fStartValue, fEndValue, curve.InverseLerp(fStartTime, fEndTime, fCurrentTime));

    public static Vector3 AnimatedLerpUnclamped(this KeyFrameEasing curve,
        Vector3 fStartValue, Vector3 fEndValue, float fStartTime, float fEndTime, float fCurrentTime) =>
        Vector3.Lerp(fStartValue, fEndValue, curve.InverseLerp(fStartTime, fEndTime, fCurrentTime));

    public static Quaternion AnimatedLerpUnclamped(this KeyFrameEasing curve,
        Quaternion fStartValue, Quaternion fEndValue, float fStartTime, float fEndTime, float fCurrentTime) =>
        Quaternion.Lerp(fStartValue, fEndValue, curve.InverseLerp(fStartTime, fEndTime, fCurrentTime));

    /// <summary>
    /// InverseLerp limits only the progress, so the curve's result needs its own clamp. Where
    /// easeOutBack gives 1.1, the share is 1 and the value waits at its end.
    /// </summary>
    private static float Share(KeyFrameEasing curve, float startTime, float endTime, float currentTime) =>
        Math.Clamp(curve.InverseLerp(startTime, endTime, currentTime), 0, 1);

    /// <summary>
    /// Does not limit the share, because AnimatedLerpUnclamped relies on values below 0 and above
    /// 1.
    /// </summary>
    private static float Lerp(float start, float end, float share) => start + (end - start) * share;
}
