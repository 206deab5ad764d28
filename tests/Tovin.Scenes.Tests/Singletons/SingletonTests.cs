/*
 * Checks how the two singleton bases find, make, keep and replace their one instance. Both must
 * survive the unloading of the scene, and both make a new instance on demand after the old one is
 * destroyed.
 */
using Tovin.Scenes.Model;
using Tovin.Scenes.Singletons;

namespace Tovin.Scenes.Tests.Singletons;

public class SingletonTests : SceneTest
{
    private sealed class Tracker : SingletonComponent<Tracker>;

    private sealed class Keeper : PersistentSingleton<Keeper>;

    [Fact]
    public void ASharedComponentIsFoundOrMadeAndOutlastsTheScene()
    {
        Assert.Null(Tracker.SearchInstance());
        var placed = new SceneObject().AddComponent<Tracker>();
        Assert.Same(placed, Tracker.instance);

        scene.Unload();
        Assert.True(Tracker.IsInstanceEqualTo(placed) && placed.IsAlive());

        Tracker.DestroyInstance();
        Assert.NotSame(placed, Tracker.instance);
        // By the end of this step the object of the destroyed component must be gone, which leaves
        // one root: the one made for the new instance, under the type's full name.
        scene.Step(0.02f);
        Assert.Equal(typeof(Tracker).FullName, Assert.Single(scene.roots).name);
    }

    [Fact]
    public void ASecondPersistentComponentDestroysItsObject()
    {
        var first = Keeper.Instance;
        scene.Unload();
        var second = new SceneObject().AddComponent<Keeper>();
        scene.Step(0.02f);

        Assert.Equal((true, false, true), (first.IsInstance(), second.IsInstance(), second.sceneObject.isDestroyed));
        SceneElement.DestroyImmediate(first.sceneObject);
        Assert.False(Keeper.existInstance);
        Assert.NotSame(first, Keeper.Instance);
    }
}
