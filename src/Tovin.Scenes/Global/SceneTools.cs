using System.Numerics;
using Tovin.Scenes.Model;
using Tovin.Toolbox.Global;

namespace Tovin.Scenes.Global;

/// <summary>The members of <see cref="GlobalTools"/> that work on a scene. Each does nothing for what is missing or destroyed.</summary>
public static class SceneTools
{
    extension(GlobalTools)
    {
        /// <summary>Destroys the elements at the end of the frame and empties the array.</summary>
        public static void DestroyObjectArray(SceneElement?[]? oArray) => DestroyEach(oArray, element => element);

        public static void DestroySceneObjectArray(SceneObject?[]? objects) => DestroyEach(objects, element => element);

        /// <summary>Destroys the components' whole objects.</summary>
        public static void DestroySceneObjectArray(Component?[]? components) => DestroyEach(components, component => component.sceneObject);

        public static void SetLayerRecursively(SceneObject? rootObject, int nLayer)
        {
            foreach (var member in Tree(rootObject?.transform))
                member.sceneObject.layer = nLayer;
        }

        public static void EnableRendererRecursively(Transform? trParent, bool bEnabled)
        {
            foreach (var member in Tree(trParent))
                member.GetComponent<Renderer>()?.enabled = bEnabled;
        }

        /// <summary>Sets the scale in the world. What is flat already cannot be scaled back and shrinks to nothing.</summary>
        public static void SetLossyScale(Transform? tr, Vector3 vScale)
        {
            if (!tr.IsAlive())
                return;
            var now = tr.lossyScale;
            var isFlat = GlobalTools.Approximately(now.X, 0) || GlobalTools.Approximately(now.Y, 0) || GlobalTools.Approximately(now.Z, 0);
            tr.localScale = isFlat ? Vector3.Zero : vScale * tr.localScale / now;
        }

        /// <summary>The object's component of that type, added when it has none.</summary>
        public static T? GetComponentSafe<T>(SceneObject? sceneObject) where T : Component, new() =>
            sceneObject.IsAlive() ? sceneObject.GetComponent<T>() ?? sceneObject.AddComponent<T>() : null;

        /// <summary>The child stays where it is in the world.</summary>
        public static void SetParent(Transform? child, Transform? parent) => Attach(child, parent, null);

        public static void SetParent(Transform? child, Transform? parent, Vector3 vPos, Vector3 vScale) =>
            Attach(child, parent, vScale)?.localPosition = vPos;

        public static void SetParent(RectTransform? child, Transform? parent, Vector2 vPos, Vector3 vScale) =>
            Attach(child, parent, vScale)?.anchoredPosition = vPos;

        public static void SetParent(RectTransform? child, Transform? parent, Vector3 vPos, Vector3 vScale) =>
            Attach(child, parent, vScale)?.anchoredPosition3D = vPos;

        /// <summary>Puts an object in the place of another one, which is destroyed.</summary>
        public static void ReplaceSceneObject(SceneObject? instance, Transform? destination)
        {
            if (!instance.IsAlive() || !destination.IsAlive() || instance == destination.sceneObject)
                return;
            var moved = instance.transform;
            moved.SetParent(destination.parent);
            instance.SetActive(destination.sceneObject.activeSelf);
            (moved.localPosition, moved.localScale, moved.localRotation) = (destination.localPosition, destination.localScale, destination.localRotation);
            moved.SetSiblingIndex(destination.GetSiblingIndex());
            if (moved is RectTransform to && destination is RectTransform from)
                (to.sizeDelta, to.anchorMin, to.anchorMax, to.pivot) = (from.sizeDelta, from.anchorMin, from.anchorMax, from.pivot);
            SceneElement.Destroy(destination.sceneObject);
        }

        public static void EnableParticleSystemEmission(ParticleSystem? ps, bool bEnable) => ps?.emissionEnabled = bEnable;
    }

    private static IEnumerable<Transform> Tree(Transform? root) => root.IsAlive() ? root.SelfAndDescendants() : [];

    /// <returns>The child, or null when nothing was done.</returns>
    private static T? Attach<T>(T? child, Transform? parent, Vector3? scale) where T : Transform
    {
        if (!child.IsAlive() || !parent.IsAlive())
            return null;
        child.SetParent(parent);
        child.localScale = scale ?? child.localScale;
        return child;
    }

    private static void DestroyEach<T>(T?[]? elements, Func<T, SceneElement> doomed) where T : SceneElement
    {
        if (elements is null)
            return;
        foreach (var element in elements.OfType<T>())
            SceneElement.Destroy(doomed(element));
        Array.Clear(elements);
    }
}
