/*
 * Checks where rays meet colliders, first for one collider and then for a cast through a whole
 * scene. The first test needs no second formula for the hit distance: it walks along the ray in
 * small strides and takes the first point inside the shape as the truth. The second surrounds two
 * valid boxes with others that each fail for one reason.
 */
using System.Numerics;
using Tovin.Scenes.Model;
using Tovin.Scenes.Raycasting;
using Tovin.Scenes.Viewing;

namespace Tovin.Scenes.Tests.Raycasting;

public class ColliderTests : SceneTest
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ARayHitsWhereWalkingAlongItFirstLeadsInside(bool isBox)
    {
        const float Stride = 0.01f;
        var random = new Random(1);
        var body = new SceneObject();
        var (place, center, size) = (body.transform, new Vector3(0.2f, 0, -0.3f), new Vector3(1, 2, 1.5f));
        var collider = body.AddComponent<Collider>(isBox ? new BoxCollider { center = center, size = size } : new SphereCollider { center = center });
        var hitCount = 0;
        for (var round = 0; round < 300; round++)
        {
            (place.position, place.eulerAngles, place.localScale) = (Any(1), Any(180), Any(1) + new Vector3(2, -2, 2));
            var (toLocal, middle, scale) = (place.worldToLocalMatrix, place.TransformPoint(center), Vector3.Abs(place.localScale));
            var origin = Any(4);
            var ray = new Ray(origin, Any(3) - origin);

            // 0 means that the ray starts inside and -1 that it never gets in; for both the
            // collider must give null.
            var firstInside = Enumerable.Range(0, 1500).FirstOrDefault(step => IsInside(ray.GetPoint(step * Stride)), -1);
            if (firstInside > 0)
                Assert.InRange(collider.DistanceAlong(ray)!.Value, (firstInside - 1.1f) * Stride, (firstInside + 0.1f) * Stride);
            else
                Assert.Null(collider.DistanceAlong(ray));
            hitCount += firstInside > 0 ? 1 : 0;

            bool IsInside(Vector3 point) => isBox
                ? Vector3.LessThanOrEqualAll(Vector3.Abs(Vector3.Transform(point, toLocal) - center), size / 2)
                : Vector3.Distance(point, middle) <= Math.Max(scale.X, Math.Max(scale.Y, scale.Z)) / 2;
        }
        // Guards the test itself: both hits and misses must occur often enough among the 300
        // rounds.
        Assert.InRange(hitCount, 30, 270);

        Vector3 Any(float reach) => (new Vector3(random.NextSingle(), random.NextSingle(), random.NextSingle()) * 2 - Vector3.One) * reach;
    }

    [Fact]
    public void ACastFindsOnlyActiveCollidersOfItsLayersWithinReachNearestFirst()
    {
        Box("far", 9);
        Box("near", 3).sceneObject.layer = 31;
        Box("beyond", 11);
        Box("behind", -3);
        Box("disabled", 4).enabled = false;
        Box("inactive", 5).sceneObject.SetActive(false);
        Box("other layer", 6).sceneObject.layer = 2;
        Box("beside", 7).center = Vector3.UnitX;

        // The direction has length 5, yet reach and distances count in scene units: the unit box
        // at 9 is met at 8.5, the one at 11 only at 10.5. The mask holds the layers 0 and 31, the
        // latter being the sign bit.
        var hits = RayCastTools.RaycastAll(scene, new Ray(Vector3.Zero, Vector3.UnitZ * 5), 10, 1 | 1 << 31);
        Assert.Equal([("near", 2.5f), ("far", 8.5f)], hits.Select(hit => (hit.sceneObject.name, hit.distance)));

        static BoxCollider Box(string name, float z) => new SceneObject(name) { transform = { position = new(0, 0, z) } }.AddComponent<BoxCollider>();
    }
}
