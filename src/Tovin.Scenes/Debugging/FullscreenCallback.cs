using Tovin.Foundation;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Debugging;

/// <summary>Wants to know when the scene enters or leaves the full screen.</summary>
public interface IFullscreenCallback
{
    void OnFullscreenChanged();
}

/// <summary>Tells its listeners when the scene enters or leaves the full screen.</summary>
public sealed class FullscreenCallback : Behaviour
{
    public static InterfaceDelegate<IFullscreenCallback> onFullscreenChanged { get; } = new();

    public static bool bFullscreen { get; private set; }

    protected override void OnCreated() => bFullscreen = scene.isFullscreen;

    protected override void OnUpdate()
    {
        if (bFullscreen == scene.isFullscreen)
            return;
        bFullscreen = scene.isFullscreen;
        foreach (var listener in onFullscreenChanged)
            listener.OnFullscreenChanged();
    }
}
