using System.Numerics;

namespace Tovin.Scenes.Model;

/// <summary>Where the development tools leave an object out.</summary>
[Flags]
public enum HideFlags { None = 0, HideInHierarchy = 1, HideInInspector = 2 }

/// <summary>A named node of the scene's tree that carries components, its transform first.</summary>
public sealed class SceneObject : SceneElement
{
    public const string DefaultName = "New Scene Object";

    private readonly List<Component> _components = [];
    private bool _isEnding;

    public SceneObject(string name = DefaultName) : this(name, new Transform()) { }

    /// <summary>An object with another kind of transform, which must be a new one.</summary>
    public SceneObject(string name, Transform transform)
    {
        this.name = name;
        this.transform = transform;
        Attach(transform);
        scene.rootList.Add(transform);
    }

    public Transform transform { get; }

    public int layer
    {
        get;
        set => field = value is >= 0 and < Layers.Count ? value : throw new ArgumentOutOfRangeException(nameof(value), value, "No such layer.");
    }

    public bool activeSelf { get; private set; } = true;

    /// <summary>Whether this object and all above it are active.</summary>
    public bool activeInHierarchy { get; private set; } = true;

    /// <summary>On a root: its tree stays when the scene is unloaded.</summary>
    public bool survivesSceneLoads { get; set; }

    public HideFlags hideFlags { get; set; }

    public void SetActive(bool active)
    {
        activeSelf = active;
        RefreshActivity();
    }

    public T AddComponent<T>() where T : Component, new() => AddComponent(new T());

    public Component AddComponent(Type type) => type.IsSubclassOf(typeof(Component))
        ? AddComponent((Component)Activator.CreateInstance(type)!)
        : throw new ArgumentException($"{type} is no component.", nameof(type));

    /// <summary>Adds a new component whose settings are already made, so that its creation call sees them.</summary>
    public T AddComponent<T>(T component) where T : Component
    {
        ObjectDisposedException.ThrowIf(isDestroyed, this);
        if (component is Transform)
            throw new ArgumentException("An object has exactly one transform.", nameof(component));
        Attach(component);
        component.RefreshActivity();
        return component;
    }

    public T? GetComponent<T>() where T : class => _components.OfType<T>().FirstOrDefault();

    public T[] GetComponents<T>() where T : class => [.. _components.OfType<T>()];

    public T? GetComponentInChildren<T>(bool includeInactive = false) where T : class => ComponentsBelow<T>(includeInactive).FirstOrDefault();

    /// <summary>Those of this object and of all below it, parents before children.</summary>
    public T[] GetComponentsInChildren<T>(bool includeInactive = false) where T : class => [.. ComponentsBelow<T>(includeInactive)];

    /// <summary>The nearest one on this object or above it.</summary>
    public T? GetComponentInParent<T>() where T : class =>
        transform.SelfAndAncestors().Select(above => above.sceneObject.GetComponent<T>()).FirstOrDefault(found => found is not null);

    /// <summary>A copy of this tree under the parent, with the same local placement.</summary>
    public SceneObject Clone(Transform? parent = null) => TreeCloner.Clone(this, parent, _ => { });

    /// <summary>A copy of this tree under the parent, at that place in the world.</summary>
    public SceneObject Clone(Vector3 position, Quaternion rotation, Transform? parent = null) =>
        TreeCloner.Clone(this, parent, copy => (copy.position, copy.rotation) = (position, rotation));

    internal void Detach(Component component) => _components.Remove(component);

    /// <summary>All flags are set before any component is told, so that each call sees the tree as it now is.</summary>
    internal void RefreshActivity()
    {
        if (activeInHierarchy == ShouldBeActive())
            return;
        var tree = transform.SelfAndDescendants().Select(below => below.sceneObject).ToArray();
        foreach (var member in tree)
            member.activeInHierarchy = member.ShouldBeActive();
        foreach (var component in tree.SelectMany(member => member._components).ToArray())
            component.RefreshActivity();
    }

    private protected override void End()
    {
        if (_isEnding)
            return;
        _isEnding = true;
        RefreshActivity();

        var tree = transform.SelfAndDescendants().Select(below => below.sceneObject).ToArray();
        foreach (var component in tree.SelectMany(member => member._components).Where(component => component is not Transform).ToArray())
            DestroyImmediate(component);
        transform.LeaveTree();
        foreach (var member in tree)
        {
            member.isDestroyed = true;
            member.transform.MarkDestroyed();
        }
    }

    private bool ShouldBeActive() => activeSelf && !_isEnding && (transform.parent?.sceneObject.activeInHierarchy ?? true);

    private void Attach(Component component)
    {
        component.AttachTo(this);
        _components.Add(component);
    }

    private IEnumerable<T> ComponentsBelow<T>(bool includeInactive) => transform.SelfAndDescendants()
        .Where(below => includeInactive || below.sceneObject.activeInHierarchy)
        .SelectMany(below => below.sceneObject._components.OfType<T>());
}
