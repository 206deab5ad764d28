/*
 * Runs a bird as one endless routine, Life, which starts when the behaviour is enabled: rest, take
 * off, fly to a perch or out of the garden and back, land, rest again. Steps that take time are
 * nested routines, and the next step waits for them. The cat's position is checked in each frame
 * of the rest and when a perch is chosen, but not during a flight. Position, depth and facing
 * change together through Place, except for the hidden jump to the other side.
 */
using System.Numerics;
using static Tovin.Wellbeing.BirdFigure;

namespace Tovin.Wellbeing;

/// <summary>Where a bird can stand.</summary>
/// <param name="scale">How large it is there: the further back, the smaller.</param>
public sealed record Perch(Vector2 position, float scale);

/// <summary>The life of a bird: it rests, changes its perch, leaves the garden now and then, and flees from the cat.</summary>
public sealed class BirdFlight : Behaviour
{
    public const float AvoidRadius = 380;

    private const float OffscreenTripChance = 0.35f;
    private const float SpeedFractionPerSec = 0.25f;
    private const float ArcLiftFraction = 0.15f;
    private const float OffscreenMargin = 200;

    private static readonly (float, float) IdleDurationRange = (8, 25);
    private static readonly (float, float) OffscreenDurationRange = (6, 15);

    private readonly SceneNode? _avoidTarget;
    private bool _debugRush;
    private float _depth = 1;
    private int _facingSign = 1;

    private BirdFlight(BirdFigure figure, Perch[] perches, SceneNode? cat) => (this.figure, Perches, _avoidTarget) = (figure, perches, cat);

    /// <summary>The first one is its home.</summary>
    public IReadOnlyList<Perch> Perches { get; }

    public BirdFigure figure { get; }

    private Vector2 garden => node.parent!.size;

    /// <summary>
    /// Needs at least one perch, as the first is read unchecked here and in Life. The stage becomes
    /// the node's parent, whose size serves as the garden's.
    /// </summary>
    public static BirdFlight AddTo(SceneNode stage, Perch[] perches, SceneNode? cat)
    {
        var node = stage.Add(perches[0].position);
        return node.Attach(new BirdFlight(new BirdFigure(node), perches, cat));
    }

    /// <summary>Its home, or where it is when it has none.</summary>
    public Vector2 CurrentOrHomePerch() => Perches is [var home, ..] ? home.position : node.position;

    /// <summary>For testers: hardly any rest between two flights.</summary>
    public void SetDebugRush(bool on)
    {
        if (_debugRush == on)
            return;
        _debugRush = on;
        Start(Life());
    }

    /// <summary>Any perch out of the cat's reach, else the one farthest from it. None when the only one is left out.</summary>
    public Perch? RandomSafePerch(bool excludeCurrent)
    {
        // A perch within one unit of the bird counts as the current one, so the positions need not
        // be exactly equal.
        var candidates = Perches.Where(perch => !excludeCurrent || Vector2.DistanceSquared(perch.position, node.position) > 1).ToList();
        var safe = candidates.FindAll(perch => !TooCloseToCat(perch.position));
        return safe.Count > 0 ? safe[random.Next(safe.Count)] : candidates.MaxBy(perch => CatDistanceSq(perch.position));
    }

    protected override void OnEnable() => Start(Life());

    private IEnumerable<Wait> Life()
    {
        // The choice cannot be empty: no perch is excluded here, and there is at least one.
        var start = TooCloseToCat(CurrentOrHomePerch()) ? RandomSafePerch(false)! : Perches[0];
        figure.isVisible = true;
        // The garden's middle is at x = 0: from a perch at 300 the bird looks towards -300, to the
        // left.
        Face(-start.position.X); // into the garden
        Place(start.position, start.scale);
        while (true)
        {
            figure.animator.Play(STATE_IDLE);
            var idleEnd = now + Rand(_debugRush ? (0.6f, 1.2f) : IdleDurationRange);
            while (now < idleEnd && !MustFlee())
                yield return Wait.Frame;
            // With reduced motion the bird never leaves its perch. Each round sets a new end of
            // the rest, so a frame is waited for before this point comes again.
            if (MotionSettings.reduceMotion)
                continue;
            // Without a cat nearby and with two or more perches, 65 of 100 flights stay in the
            // garden. A fleeing bird leaves it.
            var staysInGarden = !MustFlee() && !Happens(OffscreenTripChance) && Perches.Count > 1;
            yield return Wait.For(staysInGarden ? TakeoffAndFly(RandomSafePerch(true) ?? Perches[0]) : OffscreenTrip());
            figure.animator.Play(STATE_LAND);
            // As long as the landing lasts, so that it is played out before the rest begins.
            yield return Wait.For(SlowBeat);
        }
    }

    /// <summary>Out at one side, and after a while in at the other.</summary>
    private IEnumerable<Wait> OffscreenTrip()
    {
        var side = Happens(0.5f) ? -1 : 1;
        yield return Wait.For(TakeoffAndFly(new Perch(OffscreenPoint(side), 1)));
        figure.isVisible = false;
        yield return Wait.For(_debugRush ? 1 : Rand(OffscreenDurationRange));
        // Moved while hidden, so the jump across the garden is not seen. It comes in already
        // flying, without a takeoff.
        node.position = OffscreenPoint(-side);
        figure.isVisible = true;
        yield return Wait.For(Fly(RandomSafePerch(false)!));
    }

    private IEnumerable<Wait> TakeoffAndFly(Perch target)
    {
        Face(target.position.X - node.position.X);
        figure.animator.Play(STATE_TAKEOFF);
        yield return Wait.For(SlowBeat);
        yield return Wait.For(Fly(target));
    }

    private IEnumerable<Wait> Fly(Perch target)
    {
        var (from, fromDepth) = (node.position, _depth);
        Face(target.position.X - from.X);
        figure.animator.Play(STATE_FLY);
        var distance = Vector2.Distance(from, target.position);
        // A quarter of the garden's width per second: in a garden 1000 wide, a way of 500 takes 2
        // seconds. The minimum keeps the division by the duration valid when the way is 0.
        var duration = Math.Max(distance / (garden.X * SpeedFractionPerSec), 0.1f);
        for (var elapsed = frameTime; elapsed < duration; elapsed += frameTime)
        {
            var t = elapsed / duration;
            Place(Curves.Arc(from, target.position, distance * ArcLiftFraction, t), float.Lerp(fromDepth, target.scale, t));
            yield return Wait.Frame;
        }
        // The loop ends before the whole duration is reached; this puts the bird exactly on its
        // target.
        Place(target.position, target.scale);
    }

    private Vector2 OffscreenPoint(int side) => new((garden.X / 2 + OffscreenMargin) * side, node.position.Y + Rand((0, garden.Y * 0.1f)));

    private bool MustFlee() => !MotionSettings.reduceMotion && TooCloseToCat(node.position);

    private bool TooCloseToCat(Vector2 position) => CatDistanceSq(position) < AvoidRadius * AvoidRadius;

    /// <summary>
    /// Without a cat, or with an inactive one, the distance is infinite, so no place is too close.
    /// </summary>
    private float CatDistanceSq(Vector2 position) =>
        _avoidTarget is { isActiveInScene: true } cat ? Vector2.DistanceSquared(position, cat.position) : float.PositiveInfinity;

    private void Face(float dx)
    {
        if (dx != 0)
            _facingSign = Math.Sign(dx);
        // The side takes effect only through the scale, so the bird is placed again where it is.
        // At a dx of 0 it keeps its former side.
        Place(node.position, _depth);
    }

    /// <summary>
    /// The sign mirrors the width only: depth 0.8 to the left gives (-0.8, 0.8). The depth is kept
    /// without a sign, for the next flight to start from.
    /// </summary>
    private void Place(Vector2 position, float depth) =>
        (node.position, _depth, node.scale) = (position, depth, new Vector2(depth * _facingSign, depth));
}
