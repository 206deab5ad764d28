/*
 * Runs a cat's life as nested sequences of waits. Life loops without end and on each pass picks a
 * debug phase, a kitten's rest in place or a full Round. Round strings together Hold, PlayOnce,
 * Walk, RestAtSpot and ComeBack, and ends at the bench, where the next one begins. Places are set
 * through figure.Place and poses through Play, and each walk starts from figure.feet, where the
 * step before left the cat. The visiting butterfly is a separate node on the stage that the cat
 * switches on and off.
 */
using System.Numerics;
using static Tovin.Wellbeing.CatAnimations;
using static Tovin.Wellbeing.CatRoute;

namespace Tovin.Wellbeing;

/// <summary>
/// The cat's round: a nap on the bench, down to the path, along it with some stops, out at the right, and back from the left.
/// A kitten stays in its place, where it sits and sleeps by turns.
/// </summary>
public sealed class GardenCat : Behaviour
{
    /// <summary>
    /// The path runs from 0 to 1, and two stops are at least this share of it apart.
    /// </summary>
    private const float MinRestStepT = 0.25f;
    private const float SleepChance = 0.25f;
    private const float VisitChance = 0.5f;
    private const float VisitFlyDuration = 3.5f;
    private const float KittenScale = 0.62f;

    private static readonly (float, float) BenchRestRange = (14, 28);
    private static readonly (float, float) LandedRestRange = (4, 9);
    private static readonly (float, float) AwayRange = (6, 14);
    private static readonly (float, float) SitDurationRange = (8, 18);
    private static readonly (float, float) SleepDurationRange = (14, 30);

    /// <summary>From the top of the cat to just above its raised paw.</summary>
    private static readonly Vector2 VisitHoverOffset = new(165, -60);

    private readonly CatAnimations _animations;
    /// <summary>
    /// Null for a kitten, which therefore gets no visits.
    /// </summary>
    private readonly SceneNode? _visitButterfly;
    /// <summary>
    /// Set only for a kitten; it makes Life choose RestInPlace over Round.
    /// </summary>
    private readonly Vector2? _restSpot;
    private int _debugPhase;

    private GardenCat(SceneNode cat, SceneNode? visitButterfly, Vector2? restSpot)
    {
        figure = cat.Attach(new CatFigure(cat));
        (_animations, _visitButterfly, _restSpot) = (new CatAnimations(figure), visitButterfly, restSpot);
    }

    /// <summary>What testers can have it do over and over.</summary>
    public static IReadOnlyList<string> DebugPhases { get; } = ["normal", "banc", "saut bas", "posé", "marche", "assis", "dodo", "patte", "arrivée"];

    public CatFigure figure { get; }

    public Animator animator => _animations.animator;

    public static GardenCat AddTo(SceneNode stage)
    {
        var (cat, butterfly) = (stage.Add(Bench), stage.Add());
        butterfly.active = false;
        GardenButterfly.AddFigure(butterfly, 110);
        return cat.Attach(new GardenCat(cat, butterfly, null));
    }

    public static GardenCat AddKittenTo(SceneNode stage, Vector2 feet)
    {
        var kitten = stage.Add(feet);
        return kitten.Attach(new GardenCat(kitten, null, feet));
    }

    /// <param name="phase">A place in <see cref="DebugPhases"/>; 0 lets it live its life again.</param>
    public void SetDebugLoop(int phase)
    {
        phase = Math.Clamp(phase, 0, DebugPhases.Count - 1);
        if (phase == _debugPhase)
            return;
        _debugPhase = phase;
        // A visit may be under way when the phase changes, and its own last step would then not
        // hide the butterfly.
        _visitButterfly?.active = false;
        Start(Life());
    }

    protected override void OnEnable() => Start(Life());

    /// <summary>
    /// The butterfly is not a child of the cat, so it has to be hidden separately.
    /// </summary>
    protected override void OnDisable() => _visitButterfly?.active = false;

    private IEnumerable<Wait> Life()
    {
        while (true)
            yield return Wait.For(_debugPhase > 0 ? DebugPass() : _restSpot is { } spot ? RestInPlace(spot) : Round());
    }

    private IEnumerable<Wait> Round()
    {
        yield return Hold(STATE_BENCH, Rand(BenchRestRange));
        // Round asks only here: the cat then goes on resting on the bench, while a round already
        // under way is finished.
        if (MotionSettings.reduceMotion)
            yield break;
        yield return PlayOnce(STATE_JUMP_DOWN);
        yield return Hold(STATE_LANDED, Rand(LandedRestRange));
        var t = 0f;
        // One to three stops, fewer if the path runs out: after a stop at 0.4 the next is between
        // 0.65 and 1, after one at 0.8 there is none.
        for (var stops = random.Next(1, 4); stops > 0 && t + MinRestStepT <= 1; stops--)
        {
            t = Rand((t + MinRestStepT, 1));
            yield return Wait.For(Walk(figure.feet, Vector2.Lerp(WalkFrom, WalkTo, t)));
            yield return Wait.For(RestAtSpot());
        }
        yield return Wait.For(Walk(figure.feet, WalkOffTo));
        yield return Wait.For(Rand(AwayRange));
        yield return Wait.For(ComeBack(ArriveWalkFromX));
    }

    private IEnumerable<Wait> RestInPlace(Vector2 spot)
    {
        figure.Place(spot, KittenScale);
        yield return Wait.For(RestAtSpot());
    }

    private IEnumerable<Wait> Walk(Vector2 from, Vector2 to)
    {
        var (way, duration) = (to - from, WalkDurationFor(from, to));
        // The body leans by half the angle of the way: the path from WalkFrom to WalkTo falls by
        // about 24 degrees, which gives -12.
        _animations.slope = float.RadiansToDegrees(MathF.Atan2(way.Y, way.X)) / 2;
        Play(STATE_WALK_CYCLE);
        for (var elapsed = 0f; elapsed < duration; elapsed += frameTime)
        {
            var feet = from + way * (elapsed / duration);
            Stand(feet);
            // Set anew in each frame, as the scale, and with it the length of a stride, changes
            // with the height of the feet.
            animator.speed = way.Length() / duration / (CatFigure.StrideLength * PerspectiveScale(feet.Y)); // so that no foot slides
            yield return Wait.Frame;
        }
        // The loop ends before it has drawn the last point, so the feet are put exactly on it
        // here.
        Stand(to);
    }

    /// <summary>It comes along behind the bench, and is in front of the backrest from the top of its leap on.</summary>
    private IEnumerable<Wait> ComeBack(float fromX)
    {
        // GroundPoint draws the path on to the left of WalkFrom, as Lerp does not limit its
        // amount: this point is at a height of about -870.
        var start = GroundPoint(ArriveLeapFromX);
        yield return Wait.For(Walk(GroundPoint(fromX), start));
        Play(STATE_ARRIVE);
        while (animator.normalizedTime < 1)
        {
            var t = Curves.Between(ArriveLeapStart, ArriveLeapEnd, (float)animator.normalizedTime);
            var scale = float.Lerp(PerspectiveScale(start.Y), BenchScale, t);
            figure.Place(Curves.Arc(start, Bench, ArriveLeapLift, t), scale, t < 0.5f ? start.Y : OnBench);
            yield return Wait.Frame;
        }
    }

    private IEnumerable<Wait> RestAtSpot()
    {
        var sleeps = Happens(SleepChance);
        var duration = Rand(sleeps ? SleepDurationRange : SitDurationRange);
        // Only a sitting cat is visited, so with the chances above 0.75 * 0.5, or 37.5 % of the
        // rests, bring the butterfly.
        if (sleeps || _visitButterfly == null || !Happens(VisitChance))
        {
            yield return Hold(sleeps ? STATE_SLEEP : STATE_SIT, duration);
            yield break;
        }
        // For a duration of 10 it sits 2 seconds, then comes the visit, then 5 seconds more.
        yield return Hold(STATE_SIT, Math.Min(0.3f * duration, 2));
        yield return Wait.For(ButterflyVisit(_visitButterfly));
        yield return Wait.For(0.5f * duration);
    }

    private IEnumerable<Wait> ButterflyVisit(SceneNode butterfly)
    {
        var half = node.parent!.size.X / 2;
        var hover = figure.feet + new Vector2(0, node.size.Y) + VisitHoverOffset;
        butterfly.active = true;
        // Both flights begin or end outside the picture, 170 beyond the right edge and 255 beyond
        // the left, so switching the node is not seen.
        yield return Wait.For(MoveButterfly(butterfly, new Vector2(half + 170, hover.Y + 553), hover));
        yield return PlayOnce(STATE_PAW_RAISE);
        Play(STATE_SIT);
        // Starts from the actual place, because the sway of the first flight need not be zero at
        // its end.
        yield return Wait.For(MoveButterfly(butterfly, butterfly.position, new Vector2(-255 - half, hover.Y + 738)));
        butterfly.active = false;
    }

    private IEnumerable<Wait> MoveButterfly(SceneNode butterfly, Vector2 from, Vector2 to)
    {
        for (var elapsed = 0f; elapsed < VisitFlyDuration; elapsed += frameTime)
        {
            var s = Curves.Smooth(elapsed / VisitFlyDuration);
            butterfly.position = Vector2.Lerp(from, to, s) + new Vector2(0, Curves.Bump(s) * 111 + MathF.Sin(elapsed * 7) * 22);
            yield return Wait.Frame;
        }
    }

    private IEnumerable<Wait> DebugPass()
    {
        // Phases that only play a pose, such as sitting, need a place on the path, whatever the
        // cat did before.
        Stand((WalkFrom + WalkTo) / 2);
        switch (_debugPhase)
        {
            case 2:
                yield return Hold(STATE_BENCH, 0.8f);
                yield return PlayOnce(STATE_JUMP_DOWN);
                yield return Hold(STATE_LANDED, 1);
                break;
            case 4:
                yield return Wait.For(Walk(WalkFrom, WalkTo));
                break;
            case 7:
                yield return Hold(STATE_SIT, 1);
                yield return PlayOnce(STATE_PAW_RAISE);
                yield return Hold(STATE_SIT, 1);
                break;
            case 8:
                // A run-up of 300 is shorter than that of a normal round, so the leap comes
                // sooner.
                yield return Wait.For(ComeBack(ArriveLeapFromX - 300));
                yield return Hold(STATE_BENCH, 1.5f);
                break;
            default:
                yield return Hold(_debugPhase switch { 1 => STATE_BENCH, 3 => STATE_LANDED, 5 => STATE_SIT, _ => STATE_SLEEP }, 4);
                break;
        }
    }

    private void Stand(Vector2 feet) => figure.Place(feet, PerspectiveScale(feet.Y));

    private void Play(string state)
    {
        // Walk leaves its own speed behind, at which the next state would otherwise play.
        animator.speed = 1;
        animator.Play(state);
    }

    private Wait Hold(string state, float seconds)
    {
        Play(state);
        return Wait.For(seconds);
    }

    private Wait PlayOnce(string state)
    {
        Play(state);
        // Read after Play, so that it is the length of the new state; at speed 1 it is also the
        // time to wait.
        return Wait.For(animator.state.length);
    }
}
