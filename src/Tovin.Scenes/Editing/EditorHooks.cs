using Tovin.Scenes.Model;

namespace Tovin.Scenes.Editing;

/// <summary>What a development tool calls while a scene is edited. A component that fails is logged and keeps no other from its turn.</summary>
public static class EditorHooks
{
    /// <summary>After the developer has added the component, or asked for its first settings again.</summary>
    public static void Reset(Component component) => Scene.Guard(component, component.OnReset);

    /// <summary>After the developer has changed one of the component's settings.</summary>
    public static void Validate(Component component) => Scene.Guard(component, component.OnValidate);

    /// <summary>Lets the components of all active objects draw their aids through <see cref="Drawing.DebugDrawer"/>, for one frame.</summary>
    public static void DrawGizmos(Scene scene, params SceneObject[] selection)
    {
        foreach (var component in scene.FindComponents<Component>())
            Scene.Guard(component, () => component.OnDrawGizmos(selection.Contains(component.sceneObject)));
    }
}
