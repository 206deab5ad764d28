/*
 * Every overload ends in the generic one that takes a number, which changes only objects carrying
 * the component and leaves the others between them as they were. The string forms first look the
 * name up in the layer table of the object's own scene.
 */
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Hierarchy;

/// <summary>Moves the objects of a tree to a layer, inactive ones included.</summary>
public static class LayerSetterInHierarchy
{
    public static void SetLayerInObjectAndChildrenWithComponent<T>(SceneObject go, int layer) where T : Component
    {
        foreach (var component in go.GetComponentsInChildren<T>(includeInactive: true))
            component.sceneObject.layer = layer;
    }

    public static void SetLayerInObjectAndChildrenWithComponent<T>(SceneObject go, string layer) where T : Component =>
        SetLayerInObjectAndChildrenWithComponent<T>(go, go.scene.layers.NameToLayer(layer));

    /// <summary>
    /// Each object has a Transform, so this filter leaves none out.
    /// </summary>
    public static void SetLayerInObjectAndChildren(SceneObject go, int layer) => SetLayerInObjectAndChildrenWithComponent<Transform>(go, layer);

    public static void SetLayerInObjectAndChildren(SceneObject go, string layer) => SetLayerInObjectAndChildrenWithComponent<Transform>(go, layer);
}
