/*
 * Checks object pooling on two levels. The first test drives one ObjectPool directly, from Init
 * through taking and returning clones to the pool's own destruction. The second goes through the
 * static calls of PoolManager, which find a pool by the name that the poolable element gives, here
 * Card's "card".
 */
using System.Numerics;
using Tovin.Scenes.Model;
using Tovin.Scenes.Pools;
using Tovin.Scenes.Singletons;

namespace Tovin.Scenes.Tests.Pools;

public class PoolTests : SceneTest
{
    [Fact]
    public void APoolHandsOutItsOldestCloneGrowsAndDestroysAll()
    {
        var pool = new SceneObject().AddComponent<ObjectPool>();
        // Before Init the pool answers with -1 and null instead of failing.
        Assert.Equal((-1, null), (pool.GetPooledInstanceCount(), pool.GetInstance()));
        pool.Init(new SceneObject("card"), 3, pool.transform);
        var (parked, table) = (pool.CopyInstanceArray()!, new SceneObject().transform);
        Assert.DoesNotContain(parked, clone => clone.activeSelf);

        var taken = Enumerable.Range(0, 4).Select(_ => pool.GetInstance(Vector3.One, table)!).ToArray();
        // Three clones were parked, so the first three requests give them in their parked order
        // and the fourth has to make a new one.
        Assert.Equal(parked, taken[..3]);
        Assert.All(taken, clone => Assert.Equal((true, table, Vector3.One), (clone.activeSelf, clone.transform.parent, clone.transform.localPosition)));

        pool.PoolObject(taken[1]);
        pool.PoolObject(taken[2]);
        SceneElement.DestroyImmediate(taken[1]);
        // The oldest parked clone, taken[1], is destroyed, so this request gives null and uses up
        // its entry. That leaves taken[2] parked and taken[0] and taken[3] in use.
        Assert.Null(pool.GetInstance());
        Assert.Equal((1, 2), (pool.GetPooledInstanceCount(), pool.GetUsedInstanceCount()));
        SceneElement.DestroyImmediate(pool.sceneObject);
        Assert.All(taken, clone => Assert.True(clone.isDestroyed));
    }

    [Fact]
    public void AManagedCloneComesBackWithItsElementsAsTheTemplateHasThem()
    {
        var template = new SceneObject().AddComponent<Card>();
        Child(template.sceneObject).AddComponent(new CommonToolsBaseUIComponent { enabled = false });
        Assert.False(PoolManager.PoolObject(template));
        var replaced = new SceneObject().AddComponent<PoolManager>();
        new SceneObject().AddComponent(new PoolManager { m_templatesToPool = [template.sceneObject, new SceneObject(), null] });
        PoolManager.CreatePoolFromTemplate(template, bDisabledObjectOnPool: true);
        SceneElement.DestroyImmediate(replaced);
        // The template is offered twice, by the list and by the call, yet has one pool; the plain
        // object and the null entry give none.
        Assert.Single(scene.FindComponents<ObjectPool>());

        var card = PoolManager.GetInstance("card")!.GetComponent<Card>()!;
        // The extra child stands before the copied one, so the places of the children no longer
        // agree with the template's when the card is reset.
        Child(card.sceneObject).AddComponent<TextSubMesh>().transform.SetAsFirstSibling();
        Assert.True(PoolManager.PoolObject(card));
        Assert.Equal((1, 0, false, true), (card.timesPooled, template.timesPooled, card.enabled, card.sceneObject.activeInHierarchy));

        // The card was returned last, behind nine clones still parked, so it is the tenth to come
        // out.
        Assert.Same(card.sceneObject, Enumerable.Range(0, 10).Select(_ => PoolManager.GetInstance("card")).ToArray()[^1]);
        Assert.Equal([true, false], card.sceneObject.GetComponentsInChildren<CommonToolsBaseUIComponent>().Select(element => element.enabled));
        Assert.Empty(errors);
    }

    private sealed class Card : CommonToolsBaseUIComponent, PoolManager.IPoolable
    {
        public int timesPooled { get; private set; }

        public void OnPooled() => timesPooled++;

        public string GetPoolName() => "card";

        public SceneObject GetSceneObject() => sceneObject;
    }
}
