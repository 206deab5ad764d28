/*
 * Checks the GlobalTools helpers that work on whole trees, on places and scales under a parent,
 * and on swapping one object for another. Destruction is deferred, so the tests call scene.Step
 * before they look at what is gone. The parents are scaled or inactive parts are included where a
 * simpler helper would give a wrong result.
 */
using System.Numerics;
using Tovin.Scenes.Global;
using Tovin.Scenes.Model;
using Tovin.Toolbox.Global;

namespace Tovin.Scenes.Tests.Global;

public class SceneToolsTests : SceneTest
{
    [Fact]
    public void SettingsReachTheWholeTreeAndDestructionWaitsForTheFramesEnd()
    {
        var root = new SceneObject();
        var leaf = Child(Child(root));
        // The leaf has no renderer yet; the call adds one and returns it, and the later call finds
        // the same component.
        var renderer = GlobalTools.GetComponentSafe<MeshRenderer>(leaf)!;
        leaf.SetActive(false);

        GlobalTools.SetLayerRecursively(root, 5);
        GlobalTools.EnableRendererRecursively(root.transform, false);
        Assert.Equal((5, false), (leaf.layer, GlobalTools.GetComponentSafe<MeshRenderer>(leaf)!.enabled));

        Component?[] doomed = [null, renderer];
        // The array may hold null. Its entries are cleared at once, but the object that owns the
        // renderer lives until the end of the frame.
        GlobalTools.DestroySceneObjectArray(doomed);
        Assert.Equal((null, false), (doomed[1], leaf.isDestroyed));
        scene.Step(0.02f);
        Assert.Equal((true, false), (leaf.isDestroyed, root.isDestroyed));
    }

    [Fact]
    public void PlacesAndScalesUnderAParent()
    {
        var (parent, child) = (new SceneObject().transform, new SceneObject().transform);
        parent.localScale = new Vector3(2, 4, 8);

        GlobalTools.SetParent(child, parent, Vector3.One, new Vector3(3));
        // A null parent makes the call do nothing: the child keeps its parent, and its local (1,
        // 1, 1) still lies at (2, 4, 8).
        GlobalTools.SetParent(child, null, Vector3.Zero, Vector3.Zero);
        GlobalTools.SetLossyScale(child, Vector3.One);
        AssertNear(new Vector3(2, 4, 8), child.position);
        AssertNear(Vector3.One, child.lossyScale);

        parent.localScale = new Vector3(1, 0, 1);
        // No local scale can make up for a parent flattened to 0 on one axis, so the whole scale
        // becomes 0 and no infinite value arises.
        GlobalTools.SetLossyScale(child, Vector3.One);
        Assert.Equal(Vector3.Zero, child.localScale);
    }

    [Fact]
    public void AReplacementTakesPlaceShapeAndOrder()
    {
        var frame = new SceneObject("frame", new RectTransform());
        // Anchors in one corner make sizeDelta the size itself. The size and position would come
        // out otherwise if the replacement kept its own anchors or pivot.
        var old = new RectTransform { anchorMin = Vector2.Zero, anchorMax = Vector2.Zero, pivot = Vector2.One, sizeDelta = new(30, 40) };
        var fresh = new RectTransform();
        Child(frame, "first");
        new SceneObject("old", old).SetActive(false);
        GlobalTools.SetParent(old, frame.transform, new Vector2(7, 9), new Vector3(2));
        Child(frame, "last");

        GlobalTools.ReplaceSceneObject(new SceneObject("fresh", fresh), old);
        // The old object leaves the frame's children only when the frame ends, so the order is
        // checked after a step.
        scene.Step(0.02f);

        Assert.Equal(["first", "fresh", "last"], frame.transform.children.Select(child => child.name));
        Assert.Equal((new(7, 9), new(30, 40), new(2), false), (fresh.anchoredPosition, fresh.size, fresh.localScale, fresh.sceneObject.activeSelf));
    }
}
