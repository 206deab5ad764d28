/*
 * Steers a butterfly through random targets around a home point. Each Update either flies towards
 * the target or rests, then clamps the place, adds the bobbing and decides which way the figure
 * faces. Steering works on _base, the place without the bobbing, and only Bob writes
 * node.position. A positive _restTimer is what makes it rest, and PickTarget ends each rest.
 * AddFigure can also be used alone, for a butterfly that something else moves.
 */
using System.Numerics;
using Avalonia;

namespace Tovin.Wellbeing;

/// <summary>Lets a butterfly wander around its home: from target to target, bobbing, with a pause now and then.</summary>
public sealed class GardenButterfly : Behaviour
{
    // Lengths are parts of the garden's width.
    private const float WanderRadius = 0.2f;
    private const float Speed = 0.045f;
    private const float MinLeg = 0.08f;
    private const float ArrivalDistance = 0.015f;
    private const float BobAmplitude = 0.008f;

    private const float SpeedJitter = 0.3f;
    private const float TurnTime = 0.9f;
    private const float StopTime = 0.3f;
    private const float BobFrequency = 0.55f;
    private const float PauseChance = 0.3f;
    private const float RestFlapSpeed = 0.35f;
    private const float FlipMinSpeed = 0.35f;
    private const float FlipHoldTime = 0.5f;
    /// <summary>
    /// A longer frame counts as this many seconds, so a stall does not throw the butterfly far
    /// ahead.
    /// </summary>
    private const float LongestStep = 0.1f;
    private const int TargetTries = 8;

    private static readonly (float, float) PauseDuration = (1.5f, 4);

    private readonly Animator _animator;
    private readonly float _noiseSeed;
    /// <summary>
    /// Null until the first Update with motion allowed, which takes the node's place, moved into
    /// the area, as home. PickTarget needs it.
    /// </summary>
    private Vector2? _home;
    private Vector2 _base;
    private Vector2 _velocity;
    private Vector2 _target;
    private float _restTimer;
    private float _bobPhase;
    private float _bobWeight;
    private float _flipTimer;
    private bool _facingRight;

    private GardenButterfly(Animator animator, Rect area, Random luck) =>
        (_animator, AreaLocal, _noiseSeed, _bobPhase) = (animator, area, luck.NextSingle() * 100, luck.NextSingle() * MathF.Tau);

    /// <summary>It never leaves this part of the garden.</summary>
    public Rect AreaLocal { get; }

    private float width => node.parent!.size.X;

    private bool isResting => _restTimer > 0;

    /// <param name="bounds">None: the middle of the garden.</param>
    public static GardenButterfly AddTo(SceneNode stage, Vector2 home, float width, Rect? bounds = null)
    {
        var (node, garden) = (stage.Add(home), stage.size);
        // Measured from the middle of the garden: x from -0.44 to 0.44 of its width, y from -0.2
        // to 0.24 of its height.
        var area = bounds ?? new Rect(garden.X * (0.06 - 0.5), garden.Y * (0.3 - 0.5), garden.X * 0.88, garden.Y * 0.44);
        return node.Attach(new GardenButterfly(AddFigure(node, width), area, stage.world.random));
    }

    /// <summary>The drawing with its beating wings. It leans to the left, where it is going.</summary>
    public static Animator AddFigure(SceneNode node, float width)
    {
        var figure = new Puppet(node, "butterfly", new Point(64, 66), width / 128, ("wing-left", new(62, 66)), ("wing-right", new(66, 66)));
        figure.node.rotation = 8;
        // Clamp needs this size to keep the whole figure inside the area, so it has to be set
        // before the first Update.
        node.size = new Vector2(width, width * 104 / 128);
        var lead = node.world.random.NextSingle(); // no two beat in step
        return node.Attach(new Animator(new Animator.State("Flap", 0.45f, t =>
            figure["wing-left"].scale = figure["wing-right"].scale = new Vector2(0.625f + 0.375f * Curves.Sine(t + lead), 1))));
    }

    protected override void OnEnable()
    {
        (_restTimer, _bobWeight, _velocity, _flipTimer) = (0, 1, Vector2.Zero, 0);
        Face(right: false);
        if (_home != null)
            PickTarget();
    }

    protected override void OnDisable() => _animator.speed = 1;

    protected override void Update()
    {
        if (MotionSettings.reduceMotion)
        {
            _animator.speed = RestFlapSpeed;
            return;
        }
        if (_home == null)
        {
            _home = _base = Clamp(node.position);
            PickTarget();
        }
        var dt = Math.Min(frameTime, LongestStep);
        // Noise from 0 to 1 becomes a factor from 0.7 to 1.3. In a garden 1000 wide that is 31.5
        // to 58.5 a second.
        var cruise = width * Speed * (1 + SpeedJitter * (2 * Curves.Noise(_noiseSeed, now * 0.15) - 1));
        if (isResting)
            Rest(dt);
        else
            Fly(dt, cruise);
        _base = Clamp(_base);
        Bob(dt);
        UpdateFacing(dt, cruise);
    }

    private void Fly(float dt, float cruise)
    {
        var way = _target - _base;
        var distance = way.Length();
        // It slows down within 1.5 seconds of the target: with a cruise of 40 that begins at 60,
        // and at 30 it wants half the speed.
        var speed = cruise * Math.Clamp(distance / (1.5f * cruise), 0.15f, 1);
        // Almost on the target there is no direction to divide out, so the wanted speed is zero.
        Steer(distance > 0.001f ? way / distance * speed : Vector2.Zero, TurnTime, dt);
        _animator.speed = Curves.MoveTowards(_animator.speed, 1, dt);
        if (distance >= ArrivalDistance * width)
            return;
        if (Happens(PauseChance))
            _restTimer = Rand(PauseDuration);
        else
            PickTarget();
    }

    private void Rest(float dt)
    {
        Steer(Vector2.Zero, StopTime, dt);
        _animator.speed = Curves.MoveTowards(_animator.speed, RestFlapSpeed, 1.5f * dt);
        _restTimer -= dt;
        if (!isResting)
            PickTarget();
    }

    private void Steer(Vector2 desired, float inertia, float dt)
    {
        // The exponential makes the turn independent of the frame rate: after one inertia time
        // about 63 % of the difference is gone.
        _velocity += (desired - _velocity) * (1 - MathF.Exp(-dt / inertia));
        _base += _velocity * dt;
    }

    private void Bob(float dt)
    {
        // Ten turns of the first wave are 23 whole turns of the second, so the wrap causes no
        // jump.
        _bobPhase = (_bobPhase + dt * BobFrequency * MathF.Tau) % (10 * MathF.Tau); // both waves begin anew there
        _bobWeight = Curves.MoveTowards(_bobWeight, isResting ? 0 : 1, 1.2f * dt);
        var wave = MathF.Sin(_bobPhase) + 0.3f * MathF.Sin(2.3f * _bobPhase + 1);
        node.position = _base + new Vector2(0, _bobWeight * width * BobAmplitude * wave);
    }

    /// <summary>A short swerve does not turn it round.</summary>
    private void UpdateFacing(float dt, float cruise)
    {
        // The comparison with 0 binds first: it is true when the side it faces is not the side it
        // flies to. Slow or nearly upright flight does not count.
        var fliesBackwards = Math.Abs(_velocity.X) > FlipMinSpeed * cruise && _facingRight != _velocity.X > 0;
        _flipTimer = fliesBackwards ? _flipTimer + dt : 0;
        if (_flipTimer < FlipHoldTime)
            return;
        _flipTimer = 0;
        Face(!_facingRight);
    }

    private void Face(bool right) => (_facingRight, node.scale) = (right, new Vector2(right ? -1 : 1, 1));

    /// <summary>The first place that is worth the flight, else the farthest of some.</summary>
    private void PickTarget()
    {
        // Below any distance, so the first candidate is accepted in any case and _target is set.
        var farthest = -1f;
        for (var i = 0; i < TargetTries && farthest < MinLeg * width; i++)
        {
            var (sin, cos) = MathF.SinCos(Rand((0, MathF.Tau)));
            // The square root spreads the points evenly over the disc; without it they would crowd
            // around the home.
            var candidate = Clamp(_home!.Value + new Vector2(cos, sin) * MathF.Sqrt(random.NextSingle()) * WanderRadius * width);
            if (Vector2.Distance(candidate, _base) is var distance && distance > farthest)
                (_target, farthest) = (candidate, distance);
        }
    }

    /// <summary>Keeps all of it inside its area, and in the middle of one that is too small.</summary>
    private Vector2 Clamp(Vector2 point)
    {
        var centre = new Vector2((float)AreaLocal.Center.X, (float)AreaLocal.Center.Y);
        // Half of the room left beside the figure: an area 880 wide and a butterfly of 110 allow
        // 385 to each side of the centre.
        var reach = Vector2.Max(new Vector2((float)AreaLocal.Width, (float)AreaLocal.Height) - node.size, Vector2.Zero) / 2;
        return Vector2.Clamp(point, centre - reach, centre + reach);
    }
}
