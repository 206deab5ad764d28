/*
 * Holds a table of easing curves, each given by a few keys that KeyFrameEasing joins with cubic
 * segments. GetStaticAnimation hands out the shared instance for a name, and
 * GetNewAnimationInstance takes the keys of that instance to build a separate curve, scaled and,
 * if asked, run backwards. Both fall back to a curve without keys when the value is not a defined
 * member. The table is filled once, when the class is first used, and its keys have to stand in
 * the order of their times, because KeyFrameEasing searches them in that order.
 */
using Tovin.Foundation;

namespace Tovin.Toolbox.Curves;

/// <summary>The named curves that movements can follow, ready for use in transitions.</summary>
public static class CurveDatabase
{
    /// <summary>
    /// Each member needs an entry in Curves, since GetStaticAnimation checks only that the member
    /// is defined and then relies on finding its curve. The numbers follow the order here, with
    /// Linear as 0 and so the default; a member inserted in the middle shifts those after it, which
    /// matters wherever the number is stored.
    /// </summary>
    public enum AnimationCurveEnum
    {
        /// <summary>
        /// The keys are chosen so that the cubic between them follows the named shape. For
        /// easeInQuad at 0.25, halfway through the segment from 0 to 0.5, the end value adds 0.5 *
        /// 0.25 = 0.125 and the end slope takes off 0.125 * 0.5 * 1 = 0.0625. That leaves 0.0625,
        /// the square of 0.25.
        /// </summary>
        Linear, Swing, easeInQuad, easeOutQuad, easeInOutQuad, easeInCubic, easeOutCubic, easeInOutCubic, easeInQuart,
        /// <summary>
        /// The three sine members have just a start and an end key, so each is a single cubic. With
        /// t as progress, easeInSine works out as t squared, easeOutSine as 2t minus t squared, and
        /// easeInOutSine as 3t squared minus 2t cubed. At 0.5 they give 0.25, 0.75 and 0.5.
        /// </summary>
        easeOutQuart, easeInOutQuart, easeInQuint, easeOutQuint, easeInOutQuint, easeInSine, easeOutSine, easeInOutSine,
        /// <summary>
        /// easeOutExpo ends at 0.999 and not at 1, so a move from 0 to 100 along it comes to rest
        /// at 99.9. The elastic curves leave the range from 0 to 1: easeInElastic dips to about
        /// -0.371 and easeOutElastic rises to about 1.371.
        /// </summary>
        easeInExpo, easeOutExpo, easeInOutExpo, easeInCirc, easeOutCirc, easeInOutCirc, easeInElastic, easeOutElastic,
        /// <summary>
        /// The back curves overshoot by about a tenth: easeInBack goes down to -0.1 at 0.42,
        /// easeOutBack up to 1.1 at 0.58. The bounces need keys with two slopes, as a curve that
        /// falls to 0 and springs up again has a corner there.
        /// </summary>
        easeInOutElastic, easeInBack, easeOutBack, easeInOutBack, easeInBounce, easeOutBounce, easeInOutBounceCalm,
        /// <summary>
        /// Unlike easeInOutBounceCalm, it has no key in the middle. The calm form comes to a halt
        /// at 0.5 with slope 0, while this one crosses from 0.31 to 0.69 in one segment and is
        /// still rising at a slope of about 1.7 halfway.
        /// </summary>
        easeInOutBounceIntense,
    }

    // Each key: progress, value, slope. Where a curve has a corner, the slope before it and the slope after it.
    private static readonly EnumArray<AnimationCurveEnum, KeyFrameEasing> Curves = new()
    {
        [AnimationCurveEnum.Linear] = new(new(0, 0, 1), new(1, 1, 1)),
        [AnimationCurveEnum.Swing] = new(new(0, 0, 1.9), new(0.5, 0.75, 1), new(1, 1, 0.1)),
        [AnimationCurveEnum.easeInQuad] = new(new(0, 0, 0), new(0.5, 0.25, 1), new(1, 1, 1.946)),
        [AnimationCurveEnum.easeOutQuad] = new(new(0, 0, 2), new(0.5, 0.75, 1), new(1, 1, 0)),
        [AnimationCurveEnum.easeInOutQuad] = new(new(0, 0, 0), new(0.5, 0.5, 2), new(1, 1, 0)),
        [AnimationCurveEnum.easeInCubic] = new(new(0, 0, 0.01), new(0.6, 0.216, 1.09), new(1, 1, 2.955)),
        [AnimationCurveEnum.easeOutCubic] = new(new(0, 0, 2.936), new(0.4, 0.784, 1.09), new(1, 1, 0.01)),
        [AnimationCurveEnum.easeInOutCubic] = new(new(0, 0, 0), new(0.2, 0.032, 0.52), new(0.4, 0.256, 1.96), new(0.5, 0.5, 2.44), new(0.6, 0.744, 1.96), new(0.8, 0.968, 0.52), new(1, 1, 0)),
        [AnimationCurveEnum.easeInQuart] = new(new(0, 0, 0.001), new(0.2, 0.002, 0.04), new(0.6, 0.13, 0.888), new(1, 1, 3.894)),
        [AnimationCurveEnum.easeOutQuart] = new(new(0, 0, 3.799), new(0.3, 0.76, 1.4), new(0.5, 0.938, 0.52), new(0.8, 0.998, 0.04), new(1, 1, 0)),
        [AnimationCurveEnum.easeInOutQuart] = new(new(0, 0, 0), new(0.2, 0.013, 0.32), new(0.4, 0.205, 2.176), new(0.5, 0.5, 2.952), new(0.6, 0.795, 2.176), new(0.8, 0.987, 0.32), new(1, 1, 0)),
        [AnimationCurveEnum.easeInQuint] = new(new(0, 0, 0), new(0.3, 0.002, 0), new(0.4, 0.01, 0.144), new(0.7, 0.168, 1.25), new(1, 1, 5.129)),
        [AnimationCurveEnum.easeOutQuint] = new(new(0, 0, 4.859), new(0.4, 0.922, 0.628), new(0.7, 0.998, 0), new(1, 1, 0)),
        [AnimationCurveEnum.easeInOutQuint] = new(new(0, 0, 0), new(0.2, 0.005, 0), new(0.5, 0.5, 4.581), new(0.8, 0.995, 0), new(1, 1, 0)),
        [AnimationCurveEnum.easeInSine] = new(new(0, 0, 0), new(1, 1, 2)),
        [AnimationCurveEnum.easeOutSine] = new(new(0, 0, 2), new(1, 1, 0)),
        [AnimationCurveEnum.easeInOutSine] = new(new(0, 0, 0), new(1, 1, 0)),
        [AnimationCurveEnum.easeInExpo] = new(new(0, 0, 0.032), new(0.16, 0.003, 0.021), new(0.4, 0.016, 0.11), new(0.6, 0.063, 0.412), new(0.8, 0.25, 1.755), new(1, 1, 6.743)),
        [AnimationCurveEnum.easeOutExpo] = new(new(0, 0, 6.136), new(0.16, 0.67, 2.316), new(0.36, 0.918, 0.579), new(0.6, 0.984, 0.11), new(0.84, 0.997, 0), new(1, 0.999, 0)),
        [AnimationCurveEnum.easeInOutExpo] = new(new(0, 0, 0), new(0.2, 0.008, 0.114), new(0.36, 0.072, 1.047), new(0.5, 0.5, 6.551), new(0.64, 0.928, 1.047), new(0.8, 0.992, 0.114), new(1, 1, 0.009)),
        [AnimationCurveEnum.easeInCirc] = new(new(0, 0, 0), new(0.302, 0.046, 0.298), new(0.5, 0.134, 0.628), new(0.9, 0.564, 2.01), new(0.99, 0.9, 7.07), new(1, 1, 10)),
        [AnimationCurveEnum.easeOutCirc] = new(new(0, 0, 14.107), new(0.01, 0.141, 4.269), new(0.1, 0.436, 2.068), new(0.2, 0.6, 1.258), new(0.8, 0.98, 0.204), new(1, 1, 0)),
        [AnimationCurveEnum.easeInOutCirc] = new(new(0, 0, 0.01), new(0.25, 0.067, 0.578), new(0.35, 0.143, 1.08), new(0.449, 0.282, 2.135), new(0.5, 0.5, 8.762), new(0.548, 0.718, 1.827), new(0.65, 0.857, 0.959), new(0.75, 0.933, 0.578), new(1, 1, 0.01)),
        [AnimationCurveEnum.easeInElastic] = new(new(0, 0, -0.032), new(0.07, 0.001, 0.028), new(0.15, 0.001, -0.04), new(0.28, -0.006, 0.046), new(0.42, 0.016, -0.041), new(0.57, -0.046, 0.116), new(0.72, 0.131, -0.327), new(0.87, -0.371, 0.925), new(1, 1, 8.736)),
        [AnimationCurveEnum.easeOutElastic] = new(new(0, 0, 8.736), new(0.13, 1.371, 0.925), new(0.29, 0.869, 0.309), new(0.43, 1.046, 0.116), new(0.58, 0.984, -0.041), new(0.72, 1.006, 0.046), new(0.85, 0.999, -0.04), new(0.92, 0.998, 0.025), new(1, 1, 0.016)),
        [AnimationCurveEnum.easeInOutElastic] = new(new(0, 0, 0.025), new(0.1, 0, -0.049), new(0.19, -0.005, 0.066), new(0.29, 0.025, 0.024), new(0.4, -0.117, -0.381), new(0.5, 0.5, 8.159), new(0.6, 1.117, -0.381), new(0.71, 0.975, 0.024), new(0.81, 1.005, 0.066), new(0.9, 1, -0.049), new(1, 1, 0.016)),
        [AnimationCurveEnum.easeInBack] = new(new(0, 0, -0.017), new(0.42, -0.1, 0.001), new(1, 1, 4.638)),
        [AnimationCurveEnum.easeOutBack] = new(new(0, 0, 4.638), new(0.58, 1.1, 0.001), new(1, 1, -0.017)),
        [AnimationCurveEnum.easeInOutBack] = new(new(0, 0, -0.05), new(0.24, -0.1, -0.005), new(0.5, 0.5, 5.433), new(0.76, 1.1, -0.005), new(1, 1, -0.05)),
        [AnimationCurveEnum.easeInBounce] = new(new(0, 0, 0.612), new(0.09, 0, -0.718, 1.618), new(0.27, 0, -1.354, 2.867), new(0.635, 0, -2.722, 5.346), new(1, 1, 0.076)),
        [AnimationCurveEnum.easeOutBounce] = new(new(0, 0, 0.038), new(0.005, 0, 0.076), new(0.365, 1, 5.65, -2.776), new(0.73, 0.996, 2.651, -1.285), new(0.91, 1, 1.351, -0.636), new(1, 1, 0.587, 0.65)),
        [AnimationCurveEnum.easeInOutBounceCalm] = new(new(0, 0, 0, 0.834), new(0.05, 0, -0.597, 1.269), new(0.135, 0, -1.104, 2.628), new(0.31, 0, -2.851, 7.018), new(0.5, 0.5, 0), new(0.69, 1, 5.985, -2.626), new(0.875, 1, 2.55, -1.035), new(0.95, 1, 0.974, -0.536), new(1, 1, 0.528, 0)),
        [AnimationCurveEnum.easeInOutBounceIntense] = new(new(0, 0, 0, 0.834), new(0.05, 0, -0.597, 1.269), new(0.135, 0, -1.104, 2.628), new(0.31, 0, -2.851, 4.498), new(0.69, 1, 4.449, -2.626), new(0.875, 1, 2.55, -1.035), new(0.95, 1, 0.974, -0.536), new(1, 1, 0.528, 0)),
    };

    /// <summary>
    /// Without keys Ease returns 0 for any progress, so a value moved along this curve stays at its
    /// start. CurveExtension.GetDuration can't be used on it, since it reads the last key.
    /// </summary>
    private static readonly KeyFrameEasing NoCurve = new();

    /// <summary>The shared curve of duration 1 and height 1; one without keys for a value that names none.</summary>
    public static KeyFrameEasing GetStaticAnimation(AnimationCurveEnum eAnimation) => Enum.IsDefined(eAnimation) ? Curves[eAnimation]! : NoCurve;

    /// <summary>A curve with stretched times and values. Its slopes are not stretched: only 1 and 1 keep the shape.</summary>
    public static KeyFrameEasing GetNewAnimationInstance(AnimationCurveEnum eAnimation, bool isReversed, float fDuration, float fMaxValue)
    {
        // The keys are copied, so the shared curve stays as it is. Because the slopes are kept,
        // Linear with duration 2 and height 10 is no longer straight: at time 0.5 it gives 1.75,
        // where a straight line would give 2.5.
        var keys = GetStaticAnimation(eAnimation).Keys.Select(key => key with { Time = (float)key.Time * fDuration, Value = (float)key.Value * fMaxValue });
        // Mirrors the times and keeps the values, so a curve that rose from 0 to 1 now falls from
        // 1 to 0. With duration 2, a key at 0.5 moves to 1.5.
        if (isReversed)
            keys = keys.Select(key => new KeyFrameEasing.Key(fDuration - (float)key.Time, key.Value, -key.SlopeBefore, -key.SlopeAfter));
        // Mirroring leaves the times descending, but Ease takes the first key later than the
        // progress as the end of its segment. With times 1, 0.5, 0 it would stop at the first key
        // for any progress below 1 and return that key's value throughout.
        return new KeyFrameEasing([.. keys.OrderBy(key => key.Time)]);
    }
}
