/*
 * Checks picking rays, visibility and pointer velocity against numbers worked out by hand. The
 * first two share a camera at height 5 that looks along X with a view twice as wide as high.
 */
using System.Drawing;
using System.Numerics;
using Tovin.Scenes.Geometry;
using Tovin.Scenes.Model;
using Tovin.Scenes.Viewing;

namespace Tovin.Scenes.Tests.Viewing;

public class ViewingTests : SceneTest
{
    [Fact]
    public void TheRayOfAPixelLeavesTheNearPlaneOfATurnedCamera()
    {
        // Pixel (300,100) is the corner of a view that starts at x = 100. At the near distance of
        // 1 it lies 1 up and 2 to the right, which is -Z after the turn.
        var ray = CameraLookingAlongX().ScreenPointToRay(new Vector2(300, 100));
        AssertNear(new Vector3(1, 6, -2), ray.origin);
        AssertNear(Vector3.Normalize(new Vector3(1, 1, -2)), ray.direction);
    }

    /// <summary>
    /// The box reaches 1 each way. At z = 21 its far edge has depth 11, where the view is 22 wide
    /// to each side, so the edge at 20 is still seen; at z = -24 the nearest edge, -23, is not.
    /// </summary>
    [Theory]
    [InlineData(10, 5, 19, true)]
    [InlineData(10, 5, 21, true)]
    [InlineData(10, 5, -24, false)]
    [InlineData(10, 18, 0, false)]
    [InlineData(-3, 5, 0, false)]
    [InlineData(1002, 5, 0, false)]
    public void ARendererIsVisibleWhileItsBoxReachesIntoTheView(float x, float y, float z, bool isVisible)
    {
        CameraLookingAlongX();
        var body = new SceneObject { transform = { position = new(x, y, z) } };
        body.AddComponent(new MeshFilter { sharedMesh = new Mesh { vertices = [-Vector3.One, Vector3.One] } });
        Assert.Equal(isVisible, UtilsRenderer.AreVisible([body.AddComponent<MeshRenderer>()]));
    }

    [Fact]
    public void TheVelocityComesFromTheLastQuarterSecondOfTheNewestInstance()
    {
        var replaced = new SceneObject().AddComponent<InputVelocity>();
        new SceneObject().AddComponent<InputVelocity>();
        scene.Step(0.1f);
        Assert.Equal((true, Vector3.Zero), (replaced.isDestroyed, InputVelocity.velocity));

        foreach (var x in new[] { 500, 0, 10, 20 })
        {
            Pointer.Of(scene).position = new Vector3(x, 7, 0);
            scene.Step(0.1f);
        }
        // The samples 0, 10 and 20 count, and the 500 has dropped out. Their travel of 20 is
        // divided by 3 samples and by 0.25 seconds.
        AssertNear(new Vector3(20 / 3f / 0.25f, 0, 0), InputVelocity.velocity);
    }

    private static Camera CameraLookingAlongX() => new SceneObject { transform = { position = new(0, 5, 0), eulerAngles = new(0, 90, 0) } }
        .AddComponent(new Camera { fieldOfView = 90, nearClipPlane = 1, pixelRect = new RectangleF(100, 0, 200, 100) });
}
