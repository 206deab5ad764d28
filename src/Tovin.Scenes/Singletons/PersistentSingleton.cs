using Tovin.Scenes.Model;

namespace Tovin.Scenes.Singletons;

/// <summary>A component whose first instance outlasts the scene's content; later ones destroy their own objects.</summary>
public abstract class PersistentSingleton<T> : Behaviour where T : PersistentSingleton<T>, new()
{
    private static T? _instance;

    /// <summary>The shared instance, else one on an active object, else a new one.</summary>
    public static T Instance => _instance.IsAlive() ? _instance : _instance = Scene.current.FindComponent<T>() ?? new SceneObject().AddComponent<T>();

    public static bool existInstance => _instance.IsAlive();

    /// <summary>Whether this one became the shared instance when it was created.</summary>
    protected bool _enabled { get; private set; }

    public static bool IsInstance(PersistentSingleton<T>? elem) => existInstance && _instance == elem;

    public bool IsInstance() => IsInstance(this);

    protected override void OnCreated()
    {
        if (existInstance && !IsInstance())
        {
            Destroy(sceneObject);
            return;
        }
        _instance = (T)this;
        sceneObject.survivesSceneLoads = true;
        _enabled = true;
    }
}
