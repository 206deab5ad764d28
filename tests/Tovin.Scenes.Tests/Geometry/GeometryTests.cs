/*
 * Checks the measuring helpers: vectors in whole centimetres, rectangles, round axis values and
 * the boxes around objects. Most tests compare results with numbers worked out by hand. Only the
 * box test builds a scene, whose turned and scaled root shows which helpers answer in world space
 * and which in the root's own directions.
 */
using System.Drawing;
using System.Numerics;
using Tovin.Scenes.Geometry;
using Tovin.Scenes.Model;
using Tovin.Scenes.Raycasting;

namespace Tovin.Scenes.Tests.Geometry;

public class GeometryTests : SceneTest
{
    [Fact]
    public void APlanVectorStaysOnWholeCentimetres()
    {
        // 37.5 becomes 38 and -12.5 becomes -12: a half goes to the even neighbour.
        Assert.Equal([12, 38, -12], new PlanVector3(0.123f, 0.375f, -0.125f).ToIntArray());
        // Whole-number arguments are centimetres and floats are metres. 1 cm plus 2.4 cm settles
        // at 3, and forward is one centimetre long, hence the -1.
        Assert.Equal(new PlanVector3(3, 0, -1), new PlanVector3(0.01f, 0) + new Vector3(0.024f, 0, 0) - PlanVector3.forward);
        Assert.Equal("(1.50, 0.00, -2.00)", (-new PlanVector3(-3f, 0.001f, 4) / 2).ToString());
        // A zero vector has no direction, and its normalized form is zero instead of a division by
        // zero.
        Assert.Equal(Vector3.Zero, PlanVector3.zero.normalized);

        var vector = (PlanVector3)new Vector3(3, 4, 0);
        Assert.Equal((true, true, false), (vector.Equals((3, 4, 0)), vector.Equals((object)new Vector3(3, 4, 0)), vector.Equals((300, 400, 0))));
        vector.Normalize();
        Assert.Equal((60, 80, 0), vector.valueInCentimeters);
    }

    [Fact]
    public void RectanglesAreEnclosedFittedAndCompared()
    {
        var wide = UtilsRect.EnglobingRect([new(200, 10), new(0, 100), new(30, 0)]);
        // The points span 200 by 100. Ratio 1 leaves a centred square of 100 from x = 50; the
        // ratio -8 to 2 counts as 4 without its sign and gives 200 by 50.
        Assert.Equal(new RectangleF(50, 0, 100, 100), UtilsRect.FitInRectWithRatio(wide, 1));
        Assert.Equal(new RectangleF(0, 25, 200, 50), UtilsRect.FitInRectWithRatio(wide, new Vector2(-8, 2)));

        var (inner, mirrored) = (new RectangleF(0, 1, 8, 8), new RectangleF(8, 0, -10, 10));
        // The near edge belongs to a rectangle and the far edge does not: inner may touch x = 0,
        // yet wide does not contain itself.
        Assert.Equal((true, false), (UtilsRect.Contains(wide, inner), UtilsRect.Contains(wide, wide)));
        Assert.Equal((true, false), (UtilsRect.Contains(mirrored, inner, allowInverse: true), UtilsRect.Contains(mirrored, inner)));
    }

    /// <summary>
    /// The ends are rounded outwards and the values between are rounded to the same unit. For -120
    /// to 340 the ends are -200 and 400; the even step of 150 gives -50, 100 and 250, which become
    /// 0, 100 and 200 in hundreds. A range without width is stretched to include 0, or to 0 and 1
    /// if it lies at 0, and a single value is 0.
    /// </summary>
    [Theory]
    [InlineData(0.13f, 9.7f, 2, new[] { 0.1f, 2.5f, 4.9f, 7.3f, 9.7f })]
    [InlineData(-120, 340, 1, new[] { -200f, 0, 100, 200, 400 })]
    [InlineData(0, 0, 2, new[] { 0, 0.5f, 1 })]
    [InlineData(40, 40, 1, new[] { 0f, 20, 40 })]
    [InlineData(-40, -40, 1, new[] { -40f, 0 })]
    [InlineData(3, 9, 1, new[] { 0f })]
    public void AxisValuesAreRoundAndCoverTheRange(float min, float max, int digits, float[] expected) =>
        Assert.Equal(expected, UtilsGraphic.ComputeRoundedScaleValues(min, max, expected.Length, digits), (a, b) => Math.Abs(a - b) < 1e-4f);

    [Fact]
    public void BoxesEncloseWhatIsDrawnAndWhatIsSolid()
    {
        var root = new SceneObject { transform = { position = new(10, 0, 0), eulerAngles = new(0, 90, 0), localScale = new(2) } };
        // With nothing to enclose, MeshTools reports failure, while UtilsRenderer answers with a
        // box reaching 1 to each side of the root.
        Assert.False(MeshTools.GetRendererWorldBounds(root, out _));
        AssertBox(new(9, -1, -1), new(11, 1, 1), UtilsRenderer.GetBounds(root, 1, useColliders: true));

        Cube(new(0, 0, 3));
        Cube(new(0, 0, 5)).SetActive(false);
        Child(root).AddComponent(new SphereCollider { center = new(0, 4, 0) });

        Assert.True(MeshTools.GetMeshRendererLocalBounds(root, out var local));
        // The local box keeps the root's scale but drops its place and turn: z = 3 * 2, give or
        // take 2. In the world the turn sends z to x, so the same cube lies at 10 + 6, from 14 to
        // 18.
        AssertBox(new(-2, -2, 4), new(2, 2, 8), local);
        Assert.True(MeshTools.GetRendererWorldBounds(root, out var world, includeInactive: true));
        AssertBox(new(14, -2, -2), new(22, 2, 2), world);
        AssertBox(new(14, -2, -2), new(18, 2, 2), UtilsRenderer.GetBounds(root, 0, useColliders: false));
        // The sphere's centre lies at y = 4 * 2 with radius 1 in the world, which raises the top
        // to 9 and moves the left side to 9.
        AssertBox(new(9, -2, -2), new(18, 9, 2), UtilsRenderer.GetBounds(root, 0, useColliders: true));

        SceneObject Cube(Vector3 place)
        {
            var cube = Child(root);
            cube.transform.localPosition = place;
            cube.AddComponent(new MeshFilter { sharedMesh = new Mesh { vertices = [-Vector3.One, Vector3.One] } });
            return cube.AddComponent<MeshRenderer>().sceneObject;
        }

        static void AssertBox(Vector3 min, Vector3 max, Bounds box)
        {
            AssertNear(min, box.min);
            AssertNear(max, box.max);
        }
    }
}
