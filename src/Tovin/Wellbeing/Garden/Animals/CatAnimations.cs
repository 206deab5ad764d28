using static Tovin.Wellbeing.CatRoute;
using static Tovin.Wellbeing.Curves;

namespace Tovin.Wellbeing;

/// <summary>The cat's animations. Those of the bench, the jump down and the landing also put it in its place.</summary>
public sealed class CatAnimations
{
    public const string STATE_ARRIVE = "Arrive";
    public const string STATE_BENCH = "Bench";
    public const string STATE_JUMP_DOWN = "JumpDown";
    public const string STATE_LANDED = "Landed";
    public const string STATE_WALK_CYCLE = "WalkCycle";
    public const string STATE_SIT = "Sit";
    public const string STATE_SLEEP = "Sleep";
    public const string STATE_PAW_RAISE = "PawRaise";

    /// <summary>The parts of the arrival at which it leaves the ground and reaches the bench.</summary>
    public const float ArriveLeapStart = 0.14f;
    public const float ArriveLeapEnd = 0.44f;

    /// <summary>The depth just in front of the bench.</summary>
    public const float OnBench = Landscape.BenchDepth - 1;

    private readonly CatFigure _figure;

    public CatAnimations(CatFigure figure)
    {
        _figure = figure;
        animator = figure.node.Attach(new Animator(
            new(STATE_SLEEP, 1, _ => figure.Sleep()),
            new(STATE_SIT, 1, _ => figure.Sit()),
            new(STATE_BENCH, 1, _ => LieOnBench()),
            new(STATE_JUMP_DOWN, 3, JumpDown),
            new(STATE_LANDED, 1, _ => SitOnPath()),
            new(STATE_WALK_CYCLE, 1, t => figure.Walk(t, slope)),
            new(STATE_PAW_RAISE, 1.8f, RaisePaw),
            new(STATE_ARRIVE, 2.8f, Arrive)));
    }

    public Animator animator { get; }

    /// <summary>Degrees by which it leans along the way that it walks.</summary>
    public float slope { get; set; }

    private void LieOnBench()
    {
        _figure.Sleep();
        _figure.Place(Bench, BenchScale, OnBench);
    }

    private void SitOnPath()
    {
        _figure.Sit();
        _figure.Place(WalkFrom, PerspectiveScale(WalkFrom.Y));
    }

    /// <summary>It sits up, stands, crouches, jumps, and gives in its legs.</summary>
    private void JumpDown(float t)
    {
        const float Standing = 0.4f, Leaving = 0.64f, Landing = 0.84f;
        var flight = Between(Leaving, Landing, t);
        if (t < Standing)
            _figure.Sit();
        else if (t < Leaving)
            _figure.Walk(0, crouch: Smooth(Between(Standing + 0.08f, Leaving, t)));
        else if (t < Landing - 0.03f)
            _figure.Leap(float.Lerp(-10, -36, flight));
        else
            _figure.Walk(0, -14 * (1 - Between(Landing - 0.03f, Landing + 0.03f, t)), Bump(Between(Landing, 1, t)));
        var feet = Arc(Bench, WalkFrom, 240, flight);
        _figure.Place(feet, float.Lerp(BenchScale, PerspectiveScale(WalkFrom.Y), flight), Math.Min(OnBench, feet.Y));
    }

    /// <summary>It crouches, leaps, gives in its legs, and sits a moment before it lies down.</summary>
    private void Arrive(float t)
    {
        const float Sitting = 0.66f;
        if (t < ArriveLeapStart)
            _figure.Walk(0, slope * (1 - t / ArriveLeapStart), Smooth(t / ArriveLeapStart));
        else if (t < ArriveLeapEnd - 0.03f)
            _figure.Leap(float.Lerp(8, -30, Between(ArriveLeapStart, ArriveLeapEnd, t)));
        else if (t < Sitting)
            _figure.Walk(0, crouch: Bump(Between(ArriveLeapEnd, Sitting - 0.06f, t)));
        else
            _figure.Sit();
    }

    /// <summary>Up, two pats, and down.</summary>
    private void RaisePaw(float t)
    {
        var raised = Smooth(Between(0, 0.2f, t)) * (1 - Smooth(Between(0.8f, 1, t)));
        _figure.Sit(raised * (122 + 16 * Sine(2 * Between(0.2f, 0.8f, t))));
    }
}
