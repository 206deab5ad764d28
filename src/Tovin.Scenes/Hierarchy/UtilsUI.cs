using Tovin.Scenes.Model;

namespace Tovin.Scenes.Hierarchy;

/// <summary>Hands an event of the interface on to whoever stands above.</summary>
public static class UtilsUI
{
    /// <summary>For each handler on the nearest ancestor that has any.</summary>
    public static void DoForParents<T>(this Transform me, Action<T> action) where T : class
    {
        var handlers = me.parent?.SelfAndAncestors().Select(above => above.sceneObject.GetComponents<T>()).FirstOrDefault(found => found.Length > 0);
        Array.ForEach(handlers ?? [], action);
    }
}
