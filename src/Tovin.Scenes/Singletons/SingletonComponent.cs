using Tovin.Scenes.Model;

namespace Tovin.Scenes.Singletons;

/// <summary>A component with one shared instance, found in the scene or made on first use. A destroyed one counts as absent.</summary>
public abstract class SingletonComponent<T> : Behaviour where T : Component, new()
{
    private static T? s_instance;

    public static T instance => SearchInstance() ?? CreateInstance();

    private static T? liveInstance => s_instance.IsAlive() ? s_instance : null;

    /// <summary>The shared instance, else one on an active object, which becomes it. Makes none.</summary>
    public static T? SearchInstance() => liveInstance ?? (Scene.current.FindComponent<T>() is { } found ? SetInstance(found) : null);

    /// <summary>The shared instance, else a new one on an object of its own.</summary>
    public static T CreateInstance() => liveInstance ?? SetInstance(new SceneObject(typeof(T).FullName!).AddComponent<T>());

    /// <summary>Destroys the instance's whole object.</summary>
    public static void DestroyInstance()
    {
        // It lasts until the end of the frame and must not be found again meanwhile.
        var doomed = liveInstance?.sceneObject;
        doomed?.SetActive(false);
        Destroy(doomed);
        FreeInstance();
    }

    /// <summary>Forgets the instance and leaves it in the scene.</summary>
    public static void FreeInstance() => s_instance = null;

    public static bool IsInstanceValid() => liveInstance is not null;

    public static bool IsInstanceEqualTo(T? otherInstance) => liveInstance == (otherInstance.IsAlive() ? otherInstance : null);

    protected static T SetInstance(T newInstance)
    {
        if (newInstance.transform.parent is null)
            newInstance.sceneObject.survivesSceneLoads = true;
        return s_instance = newInstance;
    }
}
