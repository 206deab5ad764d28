/*
 * Samples the built-in curves at known points, then walks every named curve to show that it has no
 * jumps.
 */
using static Tovin.Toolbox.Curves.CurveDatabase;

namespace Tovin.Toolbox.Tests.Curves;

public class CurveDatabaseTests
{
    [Fact]
    public void CurvesPassThroughTheirKeysWithoutJumps()
    {
        Assert.Equal(1.1, GetStaticAnimation(AnimationCurveEnum.easeOutBack).Ease(0.58), 6);
        Assert.Equal(0.3, GetStaticAnimation(AnimationCurveEnum.Linear).Ease(0.3), 6);
        // Quadratic ease-out at 0.25 is 1 - 0.75² = 0.4375.
        Assert.Equal(0.4375, GetStaticAnimation(AnimationCurveEnum.easeOutQuad).Ease(0.25), 6);
        Assert.Equal(0.750393, GetStaticAnimation(AnimationCurveEnum.easeOutBounce).Ease(0.5475), 6); // between two corners
        foreach (var name in Enum.GetValues<AnimationCurveEnum>())
        {
            var curve = GetStaticAnimation(name);
            // Steps are 0.001 wide, so the limit of 0.02 allows a slope of 20.
            for (var step = 0; step < 1000; step++)
                Assert.InRange(Math.Abs(curve.Ease((step + 1) / 1000.0) - curve.Ease(step / 1000.0)), 0, 0.02);
        }
    }
}
