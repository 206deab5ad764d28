using System.Numerics;
using Avalonia;

namespace Tovin.Wellbeing;

/// <summary>An element of the garden. It is placed by its centre, from its parent's centre, with y upwards and angles against the clock.</summary>
public sealed class SceneNode
{
    private readonly List<SceneNode> _children = [];
    private readonly List<Behaviour> _behaviours = [];

    internal SceneNode(SceneWorld world, SceneNode? parent) => (this.world, this.parent) = (world, parent);

    public SceneWorld world { get; }

    public SceneNode? parent { get; }

    public IReadOnlyList<SceneNode> children => _children;

    public Vector2 position { get; set; }

    public Vector2 size { get; set; }

    public Vector2 scale { get; set; } = Vector2.One;

    /// <summary>Degrees.</summary>
    public float rotation { get; set; }

    public float opacity { get; set; } = 1;

    /// <summary>The height of the ground it stands on: what stands lower is nearer, and is drawn later. None: as its parent.</summary>
    public float? depth { get; set; }

    /// <summary>Nothing of its children is seen outside this rectangle.</summary>
    public Rect? mask { get; set; }

    public Art? art { get; set; }

    /// <summary>An inactive element is not drawn and does nothing, nor does anything below it.</summary>
    public bool active
    {
        get;
        set
        {
            if (field == value)
                return;
            field = value;
            foreach (var behaviour in Find<Behaviour>())
                behaviour.FollowNode();
        }
    } = true;

    public bool isActiveInScene => active && parent?.isActiveInScene != false;

    public Matrix3x2 toParent =>
        Matrix3x2.CreateScale(scale) * Matrix3x2.CreateRotation(float.DegreesToRadians(rotation)) * Matrix3x2.CreateTranslation(position);

    public SceneNode Add(Vector2 position = default, Art? art = null, float? depth = null)
    {
        var child = new SceneNode(world, this) { position = position, art = art, depth = depth };
        _children.Add(child);
        return child;
    }

    /// <summary>A child as large as this element, in which positions mean the same.</summary>
    public SceneNode AddLayer(float? depth = null)
    {
        var layer = Add(depth: depth);
        layer.size = size;
        return layer;
    }

    /// <summary>Gives the element something to do, from the next frame on.</summary>
    public T Attach<T>(T behaviour) where T : Behaviour
    {
        behaviour.node = this;
        _behaviours.Add(behaviour);
        world.Add(behaviour);
        return behaviour;
    }

    /// <summary>The behaviours here and anywhere below, active or not, in the order of the tree.</summary>
    public IEnumerable<T> Find<T>() => _behaviours.OfType<T>().Concat(_children.SelectMany(child => child.Find<T>()));
}
