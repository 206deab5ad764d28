/*
 * Checks the scene model itself: transforms, sibling order, rotations, component calls, routines,
 * cloning, and the helpers and mesh colliders built on it. Time moves only through scene.Step, so
 * frame counts and call orders are exact. Failing and Witness are probe components: one throws in
 * its update, the other logs its calls. Random tests use fixed seeds and repeat the same way on
 * each run.
 */
using System.Collections;
using System.Diagnostics;
using System.Numerics;
using Tovin.Scenes.Animation;
using Tovin.Scenes.Hierarchy;
using Tovin.Scenes.Model;
using Tovin.Scenes.Raycasting;
using Tovin.Scenes.Viewing;

namespace Tovin.Scenes.Tests.Model;

public class SceneModelTests : SceneTest
{
    [Fact]
    public void TransformsComposeAndANewParentKeepsThePlaceInTheWorld()
    {
        var parent = new SceneObject().transform;
        (parent.localPosition, parent.localEulerAngles, parent.localScale) = (new(10, 0, 0), new(0, 90, 0), new(2));
        var child = Child(parent.sceneObject).transform;
        (child.localPosition, child.localEulerAngles) = (new(0, 0, 1), new(-90, 0, 0));
        // The parent's quarter turn sends z to x and its scale doubles the distance, so the child
        // lies at 10 + 2.
        AssertNear(new(12, 0, 0), child.position);
        AssertNear(Vector3.UnitY, child.forward);

        var point = child.TransformPoint(new(1, 2, 3));
        var other = new SceneObject().transform;
        (other.localPosition, other.localEulerAngles, other.localScale) = (new(1, 2, 3), new(20, 30, 40), new(0.5f));
        child.SetParent(other);
        AssertNear(point, child.TransformPoint(new(1, 2, 3)));
        // The place in the world is kept by adjusting the local values: a world scale of 2 under a
        // parent of 0.5 needs a local 4.
        AssertNear(new(4), child.localScale);
        // Child already hangs below other, so this would close a loop.
        Assert.Throws<ArgumentException>(() => other.SetParent(child));
    }

    [Fact]
    public void SiblingsKeepTheirOrderWhoeverComesGoesOrMoves()
    {
        var random = new Random(3);
        var parent = new SceneObject().transform;
        // These plain lists are the model: each operation on the transforms is repeated on them,
        // and both must agree.
        var (roots, children) = (new List<Transform> { parent }, new List<Transform>());
        for (var i = 0; i < 5000; i++)
        {
            var (from, to, next) = random.Next(2) == 0 ? (roots, children, parent) : (children, roots, null);
            var index = random.Next(from.Count);
            // An empty list gives index 0, and this check comes before the index is used. It also
            // keeps the lists well filled, since short ones lead to new roots.
            if (from.Count < 20)
                roots.Add(new SceneObject().transform);
            else if (from[index] is var moved && moved != parent && random.Next(3) > 0)
            {
                moved.SetParent(next);
                from.RemoveAt(index);
                to.Add(moved);
            }
            else
            {
                // The new index counts in the list without the moved element, which is why the
                // model removes first and then inserts.
                var place = random.Next(from.Count);
                moved.SetSiblingIndex(place);
                from.RemoveAt(index);
                from.Insert(place, moved);
                Assert.Equal(place, moved.GetSiblingIndex());
            }
            if (random.Next(10) == 0)
                Assert.Equal(roots.Concat(children), scene.roots.Concat(parent.children));
        }
        Assert.Equal((roots.Count, children.Count), (scene.roots.Count, parent.childCount));
    }

    [Fact]
    public void ManyObjectsFindTheirParentWithoutWaitingForEachOther()
    {
        var parent = new SceneObject().transform;
        var many = Enumerable.Range(0, 300_000).Select(_ => new SceneObject().transform).ToArray();
        // The clock starts after the objects are made, so the limit covers the change of parent
        // alone.
        var watch = Stopwatch.StartNew();
        foreach (var child in many)
            child.SetParent(parent, worldPositionStays: false);
        Assert.True(watch.Elapsed.TotalSeconds < 20, $"{watch.Elapsed}"); // side by side with all other tests; with a search for each it takes minutes
        Assert.Equal(many, parent.children);
    }

    [Fact]
    public void AnglesGiveTheirRotationBackAlsoWhenLookingStraightUpOrDown()
    {
        // Angles come back between 0 and 360, so -30 returns as 330.
        AssertNear(new(10, 200, 330), Rotations.ToEuler(Rotations.FromEuler(new(10, 200, -30))));
        var random = new Random(2);
        for (var i = 0; i < 2000; i++)
        {
            // Every other pitch is a multiple of 90. Looking straight up or down, yaw and roll
            // turn about the same line and many angle triples mean one rotation, so the test
            // compares a turned vector and not the angles.
            var rotation = Rotations.FromEuler(new(i % 2 == 0 ? 90 * random.Next(4) : Angle(), Angle(), Angle()));
            var look = Rotations.LookRotation(Vector3.Transform(Vector3.UnitZ, rotation), Vector3.Transform(Vector3.UnitY, rotation));
            foreach (var same in new[] { Rotations.FromEuler(Rotations.ToEuler(rotation)), look })
                AssertNear(Vector3.Transform(new Vector3(1, 2, 3), rotation), Vector3.Transform(new Vector3(1, 2, 3), same));
        }

        float Angle() => random.NextSingle() * 360;
    }

    [Fact]
    public void AComponentGetsItsCallsInOrderAndAFailingOneStopsNoOther()
    {
        var root = new SceneObject();
        root.SetActive(false);
        root.AddComponent<Failing>();
        var witness = Child(root).AddComponent<Witness>();
        // Under an inactive root a component does not even get its created call; that waits for
        // the activation.
        scene.Step(1);
        Assert.Empty(witness.calls);

        root.SetActive(true);
        scene.Step(1);
        witness.enabled = false;
        scene.Step(1);
        witness.enabled = true;
        // Destruction waits for the frame's end, so the witness still gets an update and a late
        // update before it is disabled and destroyed.
        SceneElement.Destroy(root);
        scene.Step(1);
        // Start comes once only: switching the component on again brings enabled but no second
        // start.
        Assert.Equal("created enabled start update late disabled enabled update late disabled destroyed", string.Join(' ', witness.calls));
        // The failing component throws in each of the three steps with an active root, and the
        // witness below it still gets its calls.
        Assert.Equal(3, errors.Count);
        Assert.False(witness.IsAlive() || witness.sceneObject.IsAlive());
        Assert.Empty(scene.roots);
    }

    [Fact]
    public void ARoutineWaitsForWhatItYieldsAndEndsWithItsObject()
    {
        var host = new SceneObject().AddComponent<Host>();
        var frames = new List<int>();
        // A step of 1 second counts as half a second of scene time, so the wait of 2 seconds lasts
        // four frames, from 1 to 5.
        scene.timeScale = 0.5f;
        var routine = host.StartRoutine(Steps())!;
        for (var i = 0; i < 10; i++)
            scene.Step(1);
        // Switching the object off ends the routine in the middle of its long wait and runs its
        // finally block, which adds the 10.
        host.sceneObject.SetActive(false);
        Assert.Equal([0, 1, 5, 7, 10], frames); // the older routine sees in frame 7 that the newer one ended in 6
        Assert.True(routine.isDone);
        // An inactive object starts no routine.
        Assert.Null(host.StartRoutine(Steps()));

        IEnumerator Steps()
        {
            try
            {
                frames.Add(scene.frameCount);
                yield return OneFrame();
                frames.Add(scene.frameCount);
                yield return new WaitForSeconds(2);
                frames.Add(scene.frameCount);
                yield return host.StartRoutine(OneFrame());
                frames.Add(scene.frameCount);
                yield return new WaitForSeconds(100);
            }
            finally
            {
                frames.Add(scene.frameCount);
            }
        }

        static IEnumerator OneFrame()
        {
            yield return null;
        }
    }

    [Fact]
    public void ACloneHasTheSettingsBeforeItsFirstCallAndPointsAtItsOwnParts()
    {
        var (source, outside) = (new SceneObject("a"), new SceneObject());
        Child(source).transform.localPosition = Vector3.One;
        source.AddComponent(new Witness { targets = [source.transform.GetChild(0), outside.transform] });
        var copy = source.Clone();
        // A reference into the copied tree is redirected to the copy's own child; one that points
        // outside stays.
        Assert.Equal([copy.transform.GetChild(0), outside.transform], copy.GetComponent<Witness>()!.targets);
        // The target count proves that the settings were there before the created call. The log is
        // not copied, or the source's two entries would stand here too.
        Assert.Equal(["created with 2 targets", "enabled"], copy.GetComponent<Witness>()!.calls);
        Assert.Equal(("a(Clone)", Vector3.One), (copy.name, copy.transform.GetChild(0).localPosition));
    }

    [Fact]
    public void HelpersReachDownToInactiveObjectsAndUpToTheNearestHandlers()
    {
        var top = new SceneObject("top");
        var grandparent = Child(top, "grandparent");
        var me = Child(Child(grandparent, "parent"), "me");
        Child(grandparent, "hidden").SetActive(false);
        var hosts = new[] { top, grandparent, grandparent, me }.Select(owner => owner.AddComponent<Host>()).ToArray();

        var told = new List<Host>();
        me.transform.DoForParents<Host>(told.Add);
        // The search starts above the object, so its own host is left out. It stops at the first
        // ancestor that has hosts and tells both of them, but not the one on top.
        Assert.Equal(hosts[1..3], told);

        scene.layers.SetName(4, "Rooms");
        LayerSetterInHierarchy.SetLayerInObjectAndChildren(grandparent, "Rooms");
        LayerSetterInHierarchy.SetLayerInObjectAndChildrenWithComponent<Host>(grandparent, 7);
        var seen = new List<string>();
        top.RunOnChildrenRecursive(go => seen.Add(go.name + go.layer));
        // Each object comes before its children, inactive ones included. Layer 4 went to the whole
        // branch, and 7 then only to the objects with a host.
        Assert.Equal(["top0", "grandparent7", "parent4", "me7", "hidden4"], seen);
    }

    [Theory]
    [InlineData(Space.Self, 0, 0, -1)]
    [InlineData(Space.World, 0, 1, 0)]
    public void ARotatorTurnsAboutItsOwnAxisOrTheWorlds(Space space, float x, float y, float z)
    {
        var turned = new SceneObject().AddComponent(new Rotator { fSpeed = 45, spaceRotation = space }).transform;
        turned.localEulerAngles = new(-90, 0, 0);
        // Uneven steps show that the turn follows time: 45 degrees a second over 0.5 + 1.5 seconds
        // is 90 degrees. The axis is z; after the pitch the object's own z points up, so right
        // goes to -z, while about the world's z it goes to y.
        scene.Step(0.5f);
        scene.Step(1.5f);
        AssertNear(new(x, y, z), turned.right);
    }

    [Fact]
    public void ARayHitsTheNearestTriangleOfAMesh()
    {
        Vector3[] corners = [new(0, 0, 2), new(1, 0, 2), new(0, 3, 2), new(0, 0, 1), new(1, 0, 1), new(0, 1, 1)];
        // Scaled by 2, the triangles lie at z = 4 and z = 2. The second is wound the other way
        // round, and both are hit all the same.
        var mesh = new Mesh { vertices = corners, triangles = [0, 1, 2, 3, 5, 4] };
        var collider = new SceneObject().AddComponent(new MeshCollider { sharedMesh = mesh });
        collider.transform.localScale = new(2);
        // The first ray meets both and reports the nearer, the second passes the small triangle,
        // the third misses both (1.5 / 2 + 3 / 6 is above 1), and the last starts behind them.
        Assert.Equal([2, 4, null, null], new Vector3[] { new(0.5f, 0.5f, 0), new(0.5f, 3, 0), new(1.5f, 3, 0), new(0.5f, 0.5f, 5) }
            .Select(origin => collider.DistanceAlong(new Ray(origin, Vector3.UnitZ))));
    }

    private sealed class Failing : Behaviour
    {
        protected override void OnUpdate() => throw new InvalidOperationException();
    }

    private sealed class Witness : Behaviour
    {
        public List<string> calls { get; } = [];

        public Transform[] targets { get; set; } = [];

        /// <summary>
        /// The number of targets is logged so that the clone test can see whether the settings came
        /// before this call.
        /// </summary>
        protected override void OnCreated() => calls.Add(targets.Length == 0 ? "created" : $"created with {targets.Length} targets");

        protected override void OnEnabled() => calls.Add("enabled");

        protected override void OnStart() => calls.Add("start");

        protected override void OnUpdate() => calls.Add("update");

        protected override void OnLateUpdate() => calls.Add("late");

        protected override void OnDisabled() => calls.Add("disabled");

        protected override void OnDestroyed() => calls.Add("destroyed");
    }
}
