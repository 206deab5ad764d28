/*
 * Covers making new curves from the built-in ones and using curves to blend numbers, vectors and
 * rotations over a time window. The expected values follow from single points of known curves.
 */
using System.Numerics;
using Tovin.Toolbox.Curves;
using static Tovin.Toolbox.Curves.CurveDatabase;

namespace Tovin.Toolbox.Tests.Curves;

public class CurveExtensionTests
{
    [Fact]
    public void ANewCurveIsStretchedAndReversedWithoutItsSlopes()
    {
        // Stretching moves the last key to (2, 10) but leaves its slope at 1, although the
        // straight line now rises by 5.
        Assert.Equal([new(0, 0, 1), new(2, 10, 1)], GetNewAnimationInstance(AnimationCurveEnum.Linear, false, 2, 10).Keys);
        var reversed = GetNewAnimationInstance(AnimationCurveEnum.easeInBack, true, 1, 1);
        Assert.Equal([(0, 1, -4.638), (0.58, -0.1, -0.001), (1, 0, 0.017)],
            reversed.Keys.Select(key => (Math.Round(key.Time, 5), Math.Round(key.Value, 5), key.SlopeBefore)));
        Assert.Equal(1, reversed.GetDuration());
        Assert.Empty(GetNewAnimationInstance((AnimationCurveEnum)33, false, 1, 1).Keys);
    }

    [Fact]
    public void OnlyTheUnclampedFormsOvershootAndNoneLeavesTheWindow()
    {
        var curve = GetStaticAnimation(AnimationCurveEnum.easeOutBack);
        // Time 158 in the window 100 to 200 is 0.58, where the curve stands at 1.1: unclamped that
        // is 10 + 10 * 1.1 = 21, clamped 20.
        Assert.Equal(20, curve.AnimatedLerp(10, 20, 100, 200, 158));
        Assert.Equal(21, curve.AnimatedLerpUnclamped(10, 20, 100, 200, 158), 3);
        Assert.Equal(20, curve.AnimatedLerpUnclamped(10, 20, 100, 200, 900), 3);
        Assert.Equal(10, curve.AnimatedLerp(10, 20, 5, 5, 9));
        Assert.Equal(Vector4.One, curve.AnimatedLerp(Vector4.Zero, Vector4.One, 0, 1, 0.58f));
        Assert.Equal(1.1, curve.AnimatedLerpUnclamped(Vector3.Zero, Vector3.One, 0, 1, 0.58f).Y, 3);

        var quarterTurn = Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI / 2);
        // The negated quaternion is the same rotation, so the blend must take the short way: half
        // of 90° has Y = sin(π / 8).
        var half = GetStaticAnimation(AnimationCurveEnum.Linear).AnimatedLerp(Quaternion.Identity, -quarterTurn, 0, 2, 1);
        Assert.Equal(Math.Sin(Math.PI / 8), half.Y, 4);
    }
}
