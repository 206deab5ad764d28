/*
 * Checks the spline curve through SplineController, which reads its nodes from a root object and
 * fills a SplineInterpolator, and once through the interpolator alone. Path builds a controller,
 * the test sets its options, and Init must follow them before the curve is asked for positions,
 * rotations or times. The expected numbers come from cubic Hermite curves whose tangents are half
 * the step between a node's two neighbours, unless the nodes force the direction.
 */
using System.Numerics;
using Tovin.Scenes.Geometry;
using Tovin.Scenes.Model;
using Tovin.Scenes.Splines;

namespace Tovin.Scenes.Tests.Splines;

public class SplineTests : SceneTest
{
    private static readonly Vector3[] Square = [new(0, 0, 0), new(4, 0, 0), new(4, 0, 4), new(0, 0, 4)];

    /// <summary>
    /// The three nodes fall at times 0, 5 and 10. Halfway through the first stretch the tangents
    /// are 5 and 10, as the end node counts as its own neighbour: 5 + (5 - 10) / 8 = 4.375. Times
    /// outside the range give the end nodes.
    /// </summary>
    [Theory]
    [InlineData(-1, 0)]
    [InlineData(2.5f, 4.375f)]
    [InlineData(5, 10)]
    [InlineData(7.5f, 15.625f)]
    [InlineData(11, 20)]
    public void AnOpenCurveRunsThroughItsNodesAndStandsStillBeyondThem(float time, float x)
    {
        var path = Path(OnALine(0, 10, 20));
        path.AutoClose = false;
        path.Init();
        AssertNear(new Vector3(x, 0, 0), path.GetPositionAtTime(time));
    }

    [Fact]
    public void AClosedCurveHasNoCornerAtItsSeamAndFacesWhereItGoes()
    {
        var path = Path(Square);
        path.Duration = 8;
        path.Init();

        // Four nodes give five times, because the closed curve returns to its first node at the
        // end.
        Assert.Equal([0, 2, 4, 6, 8], Times(path));
        AssertNear(Square[0], path.GetPositionAtTime(8));
        AssertNear(new Vector3(2, 0, -0.5f), path.GetPositionAtTime(1));
        AssertNear(new Vector3(-0.5f, 0, 2), path.GetPositionAtTime(7));
        AssertNear(Facing(path.GetRotationAtTime(0)), Facing(path.GetRotationAtTime(7.9999f)));
        for (var time = 0.3f; time < 8; time++)
        {
            // The direction of travel is measured from two points just before and after the time.
            var way = path.GetPositionAtTime(time + 0.01f) - path.GetPositionAtTime(time - 0.01f);
            AssertNear(Vector3.Normalize(way), Facing(path.GetRotationAtTime(time)));
        }
    }

    [Fact]
    public void ForcedByItsNodesTheCurveLeavesEachTowardTheNext()
    {
        var path = Path(Square);
        (path.OrientationMode, path.ForceDirectionWithNode, path.Duration) = (eOrientationMode.TANGENT, true, 4);
        path.Init();
        // Here the tangent is the whole step to the next node: (4,0,0) at the first and (0,0,4) at
        // the second. An eighth of their difference moves the midpoint from (2,0,0) to
        // (2.5,0,-0.5).
        AssertNear(new Vector3(2.5f, 0, -0.5f), path.GetPositionAtTime(0.5f));
        AssertNear(-Vector3.UnitZ, Facing(path.GetRotationAtTime(3)));
    }

    /// <summary>
    /// Times share out a duration of 10 by distance: steps of 1 and 3 put the middle node at 2.5,
    /// and closing adds a step of 4, so it moves to 1.25. Another path lends its distances only if
    /// it has as many nodes, and a path without length is divided evenly.
    /// </summary>
    [Theory]
    [InlineData(new float[] { 0, 1, 4 }, null, false, new float[] { 0, 2.5f, 10 })]
    [InlineData(new float[] { 0, 1, 4 }, null, true, new float[] { 0, 1.25f, 5, 10 })]
    [InlineData(new float[] { 0, 1, 4 }, new float[] { 0, 16, 20 }, false, new float[] { 0, 8, 10 })]
    [InlineData(new float[] { 0, 1, 4 }, new float[] { 0, 1 }, false, new float[] { 0, 2.5f, 10 })]
    [InlineData(new float[] { 3, 3, 3 }, null, false, new float[] { 0, 5, 10 })]
    public void TimesFollowTheDistances(float[] own, float[]? other, bool closed, float[] times)
    {
        var path = Path(OnALine(own));
        (path.ComputeNodeTimeWithDistance, path.AutoClose) = (true, closed);
        path.ComputeNodeTimeFromOther = other is null ? null : Path(OnALine(other));
        path.Init();
        Assert.Equal(times, Times(path));
    }

    [Fact]
    public void NodesAreTurnedAlongTheCurveEvenAfterTheirRootWasHidden()
    {
        var path = Path(Square);
        Child(path.SplineRoot!, "node 1, unused").SetActive(false);
        path.Init();
        path.OrientateNodesToFollowSimpleSpline();

        Assert.False(path.SplineRoot!.activeSelf);
        // Four angles show that the inactive child was not taken for a node. The first node's
        // tangent points to (2,0,-2), a turn of 135 degrees around Y.
        Assert.Equal([135, 45, 315, 225], path.GetTransforms()!.Select(node => MathF.Round(node.eulerAngles.Y)));
    }

    [Fact]
    public void TheInterpolatorIsFilledThenFrozen()
    {
        var curve = new SceneObject().AddComponent<SplineInterpolator>();
        foreach (var x in new[] { -30, 0, 10 })
            curve.AddPoint(new Vector3(x, 0, 0), Quaternion.Identity, x, new Vector2(0, 1));
        curve.SetExplicitMode();
        // Three points are too few, but the refusal leaves the curve open for the fourth.
        Assert.Equal("Invalid number of points", Refusal(Start));

        curve.AddPoint(new Vector3(20, 0, 0), Quaternion.Identity, 20, new Vector2(0, 1));
        Start();
        // The outer points only shape the tangents, 20 and 10 here: 5 + (20 - 10) / 8 = 6.25.
        AssertNear(new Vector3(6.25f, 0, 0), curve.GetHermiteAtTime(5));
        Assert.Equal((-1, -1), (curve.GetTimeAtNode(-1), curve.GetTimeAtNode(4)));
        Assert.Equal("Cannot add points after start", Refusal(() => curve.AddPoint(default, default, 0, default)));
        Assert.Equal("Cannot change mode after start", Refusal(() => curve.SetAutoCloseMode(1)));
        Assert.Equal("First reset, add points and then call here", Refusal(Start));

        void Start() => curve.StartInterpolation(null, rotations: true, eWrapMode.ONCE);

        static string Refusal(Action action) => Assert.Throws<InvalidOperationException>(action).Message;
    }

    /// <summary>
    /// With k1 and k2 both at 0.5 nothing runs at even speed, and the curve is symmetric: the
    /// results for 0.25 and 0.75 add up to 1.
    /// </summary>
    [Theory]
    [InlineData(1, 0, 1, 1)]
    [InlineData(0.25f, 0.5f, 0.5f, 0.14645f)]
    [InlineData(0.75f, 0.5f, 0.5f, 0.85355f)]
    [InlineData(0.5f, 0.2f, 0.8f, 0.5f)]
    public void Eases(float u, float k1, float k2, float expected) => Assert.Equal(expected, MathUtils.Ease(u, k1, k2), 1e-4f);

    private static Vector3[] OnALine(params float[] xs) => Array.ConvertAll(xs, x => new Vector3(x, 0, 0));

    private static Vector3 Facing(Quaternion rotation) => Vector3.Transform(Vector3.UnitZ, rotation);

    private static IEnumerable<float> Times(SplineController path)
    {
        // The first and last points of the interpolator are extra ones that shape the ends, so
        // they are skipped.
        var curve = path.GetComponent<SplineInterpolator>()!;
        return Enumerable.Range(1, curve.nodeCount - 2).Select(curve.GetTimeAtNode);
    }

    /// <summary>The nodes are made last to first, under a root that stands aside: only names and local places may count.</summary>
    private static SplineController Path(Vector3[] points)
    {
        var root = new SceneObject("root") { transform = { position = new(100, 0, 0) } };
        foreach (var (index, point) in points.Index().Reverse())
            Child(root, $"node {index}").transform.localPosition = point;
        var owner = new SceneObject("path");
        owner.AddComponent<SplineInterpolator>();
        return owner.AddComponent(new SplineController { SplineRoot = root, ForceDirectionWithNode = false });
    }
}
