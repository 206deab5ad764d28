using Tovin.Foundation;

namespace Tovin.Scenes.Model;

/// <summary>A world of objects and the frame loop that runs them. Its host calls <see cref="Step"/> once a frame, always on one thread.</summary>
public sealed class Scene : IDisposable
{
    private readonly List<WeakReference<SceneElement>> _elements = [];
    private readonly Queue<SceneElement> _doomed = [];
    private int _elementCountToPruneAt = 1024;

    /// <summary>The scene that new elements belong to.</summary>
    public static Scene current { get; set; } = new();

    /// <summary>Scaled seconds since the scene began.</summary>
    public float time => (float)preciseTime;

    /// <summary>Scaled seconds that the current frame stands for.</summary>
    public float deltaTime { get; private set; }

    public float timeScale { get; set; } = 1;

    public int frameCount { get; private set; }

    /// <summary>Set by the host that shows the scene.</summary>
    public bool isFullscreen { get; set; }

    /// <summary>False while a development tool edits the scene instead of running it.</summary>
    public bool isPlaying { get; set; } = true;

    public Layers layers { get; } = new();

    public IReadOnlyList<Transform> roots => rootList;

    internal double preciseTime { get; private set; }

    internal SiblingList rootList { get; } = new();

    internal List<Behaviour> enabledBehaviours { get; } = [];

    internal List<Routine> routines { get; } = [];

    /// <summary>One frame: first calls, updates, routines, late updates, and last what was to be destroyed.</summary>
    public void Step(float seconds)
    {
        deltaTime = seconds * timeScale;
        preciseTime += deltaTime;
        frameCount++;

        var waiting = routines.ToArray();
        ForEachEnabled(behaviour => behaviour.StartOnce());
        ForEachEnabled(behaviour => behaviour.RunUpdate());
        foreach (var routine in waiting)
            routine.ResumeIfDue();
        ForEachEnabled(behaviour => behaviour.RunLateUpdate());
        while (_doomed.TryDequeue(out var element))
            SceneElement.DestroyImmediate(element);
    }

    /// <summary>The first component of that type on an active object.</summary>
    public T? FindComponent<T>() where T : class =>
        rootList.Select(root => root.sceneObject.GetComponentInChildren<T>()).FirstOrDefault(found => found is not null);

    /// <summary>The components of that type on all active objects.</summary>
    public T[] FindComponents<T>() where T : class => [.. rootList.SelectMany(root => root.sceneObject.GetComponentsInChildren<T>())];

    /// <summary>Every element of that type that is still in memory, inactive ones and assets included, oldest first.</summary>
    public T[] FindAllLoaded<T>() where T : SceneElement =>
        [.. _elements.Select(entry => entry.TryGetTarget(out var element) ? element : null).OfType<T>().Where(element => !element.isDestroyed)];

    /// <summary>Makes room for other content: only the trees whose root is marked to survive stay.</summary>
    public void Unload()
    {
        foreach (var root in rootList.Where(root => !root.sceneObject.survivesSceneLoads).ToArray())
            SceneElement.DestroyImmediate(root.sceneObject);
    }

    /// <summary>Destroys every object, as at the end of the program.</summary>
    public void Dispose()
    {
        foreach (var root in rootList.ToArray().Reverse())
            SceneElement.DestroyImmediate(root.sceneObject);
    }

    /// <summary>A failing call of one component is logged and keeps no other from its turn.</summary>
    internal static void Guard(Component component, Action call)
    {
        try
        {
            call();
        }
        catch (Exception exception)
        {
            AppLog.Error($"{component} failed.", exception);
        }
    }

    internal void DestroyAtEndOfFrame(SceneElement element) => _doomed.Enqueue(element);

    internal void Track(SceneElement element)
    {
        if (_elements.Count >= _elementCountToPruneAt)
        {
            _elements.RemoveAll(entry => !entry.TryGetTarget(out var target) || target.isDestroyed);
            _elementCountToPruneAt = Math.Max(1024, _elements.Count * 2);
        }
        _elements.Add(new WeakReference<SceneElement>(element));
    }

    private void ForEachEnabled(Action<Behaviour> call)
    {
        foreach (var behaviour in enabledBehaviours.ToArray())
        {
            if (behaviour.isActiveAndEnabled)
                call(behaviour);
        }
    }
}
