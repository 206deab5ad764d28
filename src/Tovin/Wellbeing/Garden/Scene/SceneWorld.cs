using System.Numerics;

namespace Tovin.Wellbeing;

/// <summary>A scene with its own clock, which stands still while nobody looks, and its own luck. It needs no window.</summary>
public sealed class SceneWorld
{
    /// <summary>The size of the garden's drawings, in the units of all positions.</summary>
    public static readonly Vector2 Size = new(1800, 3800);

    private readonly List<Behaviour> _behaviours = [];
    private readonly Dictionary<string, SvgDrawing> _drawings = [];

    public SceneWorld(Random random)
    {
        this.random = random;
        root = new SceneNode(this, null) { size = Size };
    }

    public SceneNode root { get; }

    public Random random { get; }

    /// <summary>Seconds for which the scene has run.</summary>
    public double now { get; private set; }

    /// <summary>Seconds since the frame before.</summary>
    public float frameTime { get; private set; }

    /// <summary>One frame: the animations, then what the elements do, then what depends on both.</summary>
    public void Step(float seconds)
    {
        frameTime = seconds;
        now += seconds;
        foreach (var behaviour in _behaviours)
            behaviour.FollowNode();
        ForEachEnabled(behaviour => behaviour.Animate());
        ForEachEnabled(behaviour => behaviour.Act());
        ForEachEnabled(behaviour => behaviour.LateUpdate());
    }

    /// <summary>A packaged picture, read once however many elements show it.</summary>
    public SvgDrawing GetDrawing(string name) => _drawings.TryGetValue(name, out var known) ? known : _drawings[name] = SvgDrawing.Load(name);

    internal void Add(Behaviour behaviour) => _behaviours.Add(behaviour);

    private void ForEachEnabled(Action<Behaviour> act)
    {
        foreach (var behaviour in _behaviours)
        {
            if (behaviour.isEnabled)
                act(behaviour);
        }
    }
}
