namespace Tovin.Scenes.Model;

/// <summary>A part of a scene object. One that wants to be called derives from <see cref="Behaviour"/>.</summary>
public abstract class Component : SceneElement
{
    private SceneObject? _sceneObject;

    public SceneObject sceneObject => _sceneObject ?? throw new InvalidOperationException($"This {GetType().Name} was not added to an object.");

    public Transform transform => sceneObject.transform;

    /// <summary>That of its object.</summary>
    public override string name
    {
        get => _sceneObject?.name ?? "";
        set => sceneObject.name = value;
    }

    public bool enabled
    {
        get;
        set
        {
            field = value;
            if (_sceneObject is not null)
                RefreshActivity();
        }
    } = true;

    public bool isActiveAndEnabled => enabled && isOnActiveObject;

    private protected bool isOnActiveObject => !isDestroyed && _sceneObject is { activeInHierarchy: true };

    public T? GetComponent<T>() where T : class => sceneObject.GetComponent<T>();

    /// <summary>A development tool asks for the first settings.</summary>
    protected internal virtual void OnReset()
    {
    }

    /// <summary>A development tool has changed a setting.</summary>
    protected internal virtual void OnValidate()
    {
    }

    /// <summary>A development tool asks for the aids that it shows in the scene.</summary>
    protected internal virtual void OnDrawGizmos(bool isSelected)
    {
    }

    internal void AttachTo(SceneObject owner) =>
        _sceneObject = _sceneObject is null ? owner : throw new InvalidOperationException($"{this} already belongs to an object.");

    internal virtual void RefreshActivity() { }

    private protected override void End()
    {
        base.End();
        _sceneObject?.Detach(this);
    }
}
