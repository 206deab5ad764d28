/*
 * Builds a puppet with wing, tail and legs on a scene node, and attaches an animator whose states
 * turn time into a pose. BirdFlight moves the node and plays the states by name. Each state sets
 * all the parts through Pose, so nothing of the former one is left over.
 */
using System.Numerics;
using Avalonia;
using static Tovin.Wellbeing.Curves;

namespace Tovin.Wellbeing;

/// <summary>The drawing of a bird, standing on its element's position and looking to the right, with its animations.</summary>
public sealed class BirdFigure
{
    public const string STATE_IDLE = "Idle";
    public const string STATE_TAKEOFF = "Takeoff";
    public const string STATE_FLY = "Fly";
    public const string STATE_LAND = "Land";

    /// <summary>Seconds of the slow beat with which it leaves or reaches a perch.</summary>
    public const float SlowBeat = 0.35f;

    private const float WingUp = 70;
    private const float WingDown = -20;

    private readonly Puppet _bird;

    public BirdFigure(SceneNode node)
    {
        _bird = new Puppet(node, "bird", new Point(101, 161), 1, ("wing", new(58, 82)), ("tail", new(46, 100)), ("legs", new(101, 140)));
        animator = node.Attach(new Animator(
            new(STATE_IDLE, 2.6f, t => Pose(wing: 0, tail: 4 * Sine(t), legs: 1, lean: 0)),
            new(STATE_TAKEOFF, SlowBeat, t => Pose(WingUp * Bump(t), tail: 0, legs: 1, lean: -10 * Bump(t))),
            new(STATE_FLY, 0.2f, t => Pose(float.Lerp(WingDown, WingUp, (1 + Sine(t - 0.1f)) / 2), 5 * Sine(t), 1 - Between(0, 0.6f, t), 0)),
            new(STATE_LAND, SlowBeat, t => Pose(WingUp * Bump(t), tail: 0, legs: Between(0, 0.2f, t), lean: 10 * Bump(t)))));
    }

    public Animator animator { get; }

    public bool isVisible
    {
        get => _bird.node.active;
        // Hides the puppet, not the routine that moves the bird: BirdFlight waits while it is
        // hidden and shows it again.
        set => _bird.node.active = value;
    }

    /// <summary>
    /// The legs shrink in height only, and at 0 they become transparent as well.
    /// </summary>
    private void Pose(float wing, float tail, float legs, float lean)
    {
        (_bird["wing"].rotation, _bird["tail"].rotation, _bird.node.rotation) = (wing, tail, lean);
        (_bird["legs"].scale, _bird["legs"].opacity) = (new Vector2(1, legs), legs > 0 ? 1 : 0);
    }
}
