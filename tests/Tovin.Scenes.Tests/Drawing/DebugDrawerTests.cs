/*
 * Checks the lines that DebugDrawer sends out for circles, arrows and boxes. Drawn collects them
 * by listening to the static onLine event while one drawing call runs. The tests then judge the
 * geometry by sums and by how the lines join, mostly without fixing the order in which they are
 * drawn.
 */
using System.Numerics;
using Tovin.Scenes.Drawing;
using Tovin.Scenes.Model;
using static Tovin.Scenes.Drawing.DebugDrawer;

namespace Tovin.Scenes.Tests.Drawing;

public class DebugDrawerTests : SceneTest
{
    [Theory]
    [InlineData(Plan.X, 5, 1, 4)]
    [InlineData(Plan.Y, 3, 5, 2)]
    [InlineData(Plan.Z, 3, 2, 5)]
    public void ACircleIsAClosedChainOnItsPlane(Plan plan, float x, float y, float z)
    {
        // The centre (1, 2) fills the two axes that the plane leaves free, in x, y, z order. On
        // Plan.X it is y = 1, z = 2, and the chain starts a radius further along z, at (5, 1, 4).
        var lines = Drawn(() => DrawCircle(plan, 5, new Vector2(1, 2), 2, ColorF.red));
        Assert.Equal(16, lines.Count);
        AssertNear(new Vector3(x, y, z), lines[0].start);
        // Each end must be exactly the next start, and the last end the first start, so the ring
        // has no gap.
        Assert.Equal(lines.Select(line => line.end), lines.Skip(1).Append(lines[0]).Select(line => line.start));
        Assert.All(lines, line => Assert.Equal((5, 5), (line.start[(int)plan], line.duration)));
        // A value outside the enum draws nothing and does not throw.
        Assert.Empty(Drawn(() => DrawCircle((Plan)3, 5, Vector2.One, 2, ColorF.red)));
    }

    [Fact]
    public void AnArrowHasFourBarbsAroundItsShaft()
    {
        var lines = Drawn(() => DrawVector2(Plan.Y, 2, ColorF.red, 1, new Vector2(1, 1), new Vector2(3, 0)));
        Assert.Equal((new Vector3(1, 2, 1), new Vector3(4, 2, 1)), (lines[0].start, lines[0].end));

        var barbs = lines[1..].ConvertAll(line => line.end - line.start);
        Assert.Equal(4, barbs.Distinct().Count());
        // The sideways parts of the barbs cancel in the sum. What is left points back along the
        // shaft: 1.2 * cos 33° over four barbs, 0.3 or a tenth of the shaft's length for each.
        AssertNear(new Vector3(-1.2f * MathF.Cos(float.DegreesToRadians(33)), 0, 0), barbs.Aggregate(Vector3.Add));
    }

    [Fact]
    public void ABoxHasFourEdgesAlongEachAxis()
    {
        var lines = Drawn(() => DrawBounds(new Bounds(Vector3.One, new Vector3(1, 2, 3)), ColorF.red, 1));
        // Start plus end is twice the midpoint, which differs for each of the twelve edges and
        // does not depend on the drawing direction.
        Assert.Equal(12, lines.DistinctBy(line => line.start + line.end).Count());
        Assert.Equal(new Vector3(8, 16, 24), lines.Select(line => Vector3.Abs(line.end - line.start)).Aggregate(Vector3.Add));
    }

    private static List<DebugLine> Drawn(Action draw)
    {
        List<DebugLine> lines = [];
        // The event is static, so the listener has to be taken off again or it would go on
        // collecting from later drawings.
        onLine += lines.Add;
        draw();
        onLine -= lines.Add;
        return lines;
    }
}
