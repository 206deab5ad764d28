using Tovin.Scenes.Model;

namespace Tovin.Scenes.Hierarchy;

/// <summary>Reaches everything below an object.</summary>
public static class EngineExtensions
{
    /// <summary>For the object and all below it, inactive ones included, parents first. The action may change the tree.</summary>
    public static void RunOnChildrenRecursive(this SceneObject? go, Action<SceneObject> action)
    {
        if (!go.IsAlive())
            return;
        foreach (var below in go.transform.SelfAndDescendants().ToArray())
            action(below.sceneObject);
    }
}
