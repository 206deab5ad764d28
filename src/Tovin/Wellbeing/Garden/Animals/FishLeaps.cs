/*
 * Carries fish out of the water and back and draws a ring where they pass through. AddFish builds
 * the nodes for both kinds of jump: a ring and an air node side by side on the stage, and the fish
 * inside the air node. FishArcMotion follows its animator's clock, FishJump its own endless loop.
 * Both set only the fish's place relative to the water line at 0, and WaterSurface works out the
 * splashes from that place.
 */
using System.Numerics;
using Avalonia;
using Avalonia.Media;

namespace Tovin.Wellbeing;

/// <summary>Carries a fish in a bow out of the water and back, head first, as far as its animation has come.</summary>
public sealed class FishArcMotion(Animator animator) : Behaviour
{
    private const float JumpWidth = 140;
    private const float JumpHeight = 150;
    private const float JumpSeconds = 1.3f;

    public Animator animator { get; } = animator;

    /// <summary>It is hidden at first.</summary>
    public static FishArcMotion AddTo(SceneNode stage, Vector2 spot, string picture)
    {
        var (fish, figure) = WaterSurface.AddFish(stage, spot, picture, 110);
        fish.active = false;
        var leap = new Animator.State("Leap", JumpSeconds, t => figure["tail"].rotation = 12 * Curves.Sine(4 * t));
        return fish.Attach(new FishArcMotion(fish.Attach(new Animator(leap))));
    }

    protected internal override void LateUpdate()
    {
        // The factor is 840, and t * (1 - t) is 0.25 halfway, so the peak is 210 - 60 = 150; at
        // both ends the fish is at -60.
        const float Rise = 4 * (JumpHeight + WaterSurface.HiddenDepth);
        var t = (float)Math.Min(animator.normalizedTime, 1);
        node.position = new Vector2((t - 0.5f) * JumpWidth, Rise * t * (1 - t) - WaterSurface.HiddenDepth);
        // The angle is the slope of the path itself: about 80 degrees up at t = 0, level at 0.5
        // and 80 down at 1.
        node.rotation = float.RadiansToDegrees(MathF.Atan2((1 - 2 * t) * Rise, JumpWidth));
    }
}

/// <summary>Lets a small fish jump straight up now and then, with a somersault.</summary>
public sealed class FishJump : Behaviour
{
    private const float JumpHeight = 220;
    private const float JumpDurationSec = 1.2f;

    private static readonly (float, float) IntervalRangeSec = (5, 12);

    public static FishJump AddTo(SceneNode stage, Vector2 spot)
    {
        var (fish, figure) = WaterSurface.AddFish(stage, spot, "fish-2", 70);
        figure.node.rotation = 90;
        return fish.Attach(new FishJump());
    }

    protected override void OnEnable() => Start(Life());

    private IEnumerable<Wait> Life()
    {
        while (true)
        {
            Pose(0);
            yield return Wait.For(Rand(IntervalRangeSec));
            // The wait comes before this check, so with reduced motion the loop still pauses on
            // each pass and the fish stays down.
            if (MotionSettings.reduceMotion)
                continue;
            for (var elapsed = 0f; elapsed < JumpDurationSec; elapsed += frameTime)
            {
                Pose(elapsed / JumpDurationSec);
                yield return Wait.Frame;
            }
        }
    }

    private void Pose(float p) => (node.position, node.rotation) = (new Vector2(0, 4 * p * (1 - p) * JumpHeight - WaterSurface.HiddenDepth), 360 * p);
}

/// <summary>The water at one spot: it hides what of a fish is below it, and a ring spreads where the fish goes through.</summary>
public sealed class WaterSurface(SceneNode fish, SceneNode ring) : Behaviour
{
    /// <summary>So far below it nothing of a fish is seen.</summary>
    public const float HiddenDepth = 60;

    private const float RingSeconds = 0.9f;

    /// <summary>
    /// Infinitely long ago, so that the age is capped at 1 and the ring has no opacity before the
    /// first splash.
    /// </summary>
    private double _splashTime = double.NegativeInfinity;
    private bool _isInAir;

    public static (SceneNode fish, Puppet figure) AddFish(SceneNode stage, Vector2 spot, string picture, float width)
    {
        var wave = new GeometryDrawing { Geometry = new EllipseGeometry(new Rect(-56, -15, 112, 30)), Pen = new Pen(Brushes.White, 5) };
        var ring = stage.Add(spot, new Art([wave], default), spot.Y);
        var air = stage.Add(spot, depth: spot.Y);
        air.mask = new Rect(-200, 0, 400, 400);
        var fish = air.Add(new Vector2(0, -HiddenDepth));
        air.Attach(new WaterSurface(fish, ring));
        return (fish, new Puppet(fish, picture, new Point(78, 50), width / 156, ("tail", new(46, 51))));
    }

    protected internal override void LateUpdate()
    {
        // The state flips at -20, on the way up and on the way down. A fish that is switched off
        // counts as under water.
        if (_isInAir != (fish.active && fish.position.Y > -HiddenDepth / 3))
        {
            _isInAir = !_isInAir;
            _splashTime = now;
            // The ring is not inside this node, so a mirroring scale of -1 has to be applied to
            // the fish's offset here.
            ring.position = node.position + new Vector2(fish.position.X * node.scale.X, 0);
        }
        var age = (float)Math.Min((now - _splashTime) / RingSeconds, 1);
        (ring.scale, ring.opacity) = (new Vector2(float.Lerp(0.3f, 1, age)), 0.8f * (1 - age));
    }
}
