using System.Diagnostics.CodeAnalysis;

namespace Tovin.Scenes.Model;

/// <summary>Whatever a scene holds: objects, their components, and assets such as meshes and materials.</summary>
public abstract class SceneElement
{
    private static int s_lastInstanceId;

    protected SceneElement() => scene.Track(this);

    public Scene scene { get; } = Scene.current;

    public int instanceId { get; } = Interlocked.Increment(ref s_lastInstanceId);

    public virtual string name { get; set; } = "";

    public bool isDestroyed { get; private protected set; }

    /// <summary>Destroys the element at the end of the frame, so that this frame's code still finds it.</summary>
    public static void Destroy(SceneElement? element) => element?.scene.DestroyAtEndOfFrame(element);

    public static void DestroyImmediate(SceneElement? element)
    {
        if (element.IsAlive())
            element.End();
    }

    public override string ToString() => $"{name} ({GetType().Name})";

    private protected virtual void End() => isDestroyed = true;
}

/// <summary>A destroyed element counts as absent.</summary>
public static class SceneElementExtensions
{
    public static bool IsAlive([NotNullWhen(true)] this SceneElement? element) => element is { isDestroyed: false };
}
