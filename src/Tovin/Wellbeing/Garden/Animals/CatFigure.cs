using System.Numerics;
using Avalonia;
using static Tovin.Wellbeing.Curves;

namespace Tovin.Wellbeing;

/// <summary>The cat's four drawings and their moving parts. It stands on its feet, and melts from one drawing into the next.</summary>
public sealed class CatFigure : Behaviour
{
    public const float CROSSFADE = 0.15f;

    private const float Scale = 0.92f;
    private const float LegLength = 80;
    private const float LegSwing = 18;

    /// <summary>Each leg with the angle at which it is drawn and its place in the stride: they go in diagonal pairs.</summary>
    private static readonly (string name, float drawnAt, float phase)[] Legs =
        [("leg-back-far", -16, 0), ("leg-front-far", 16, 0.5f), ("leg-back-near", 14, 0.5f), ("leg-front-near", -14, 0)];

    private readonly SceneNode _feet;
    private readonly Pose _walk;
    private readonly Pose _sit;
    private readonly Pose _sleep;
    private readonly Pose _leap;
    private Pose? _shown;
    private Pose? _former;
    private float _sinceChange;

    public CatFigure(SceneNode cat)
    {
        _feet = cat.Add();
        _walk = AddPose("cat-walk", new Point(205, 193), 216, ("tail", new(64, 84)));
        _sit = AddPose("cat-sit", new Point(128, 281), 268, ("tail", new(76, 262)));
        _sleep = AddPose("cat-sleep", new Point(175, 147), 146);
        _leap = AddPose("cat-leap", new Point(196, 100), 216);
        _leap.puppet.node.position = new Vector2(0, 93 * Scale); // it pitches around the middle of its body
    }

    /// <summary>The way that one stride carries it, at the scale 1.</summary>
    public static float StrideLength => 4 * LegLength * Scale * MathF.Sin(float.DegreesToRadians(LegSwing));

    public Vector2 feet { get; private set; }

    /// <param name="ground">The height of the ground below it, where it does not stand on that.</param>
    public void Place(Vector2 at, float scale, float? ground = null)
    {
        (feet, _feet.scale, node.depth) = (at, new Vector2(scale), ground ?? at.Y);
        Fit();
    }

    /// <param name="strides">How far it has come; at whole numbers it stands on straight legs.</param>
    /// <param name="slope">Degrees by which it leans along its way.</param>
    /// <param name="crouch">From 0 to 1.</param>
    public void Walk(float strides, float slope = 0, float crouch = 0)
    {
        var (cat, swing) = (Show(_walk), 0f);
        foreach (var (name, drawnAt, phase) in Legs)
        {
            // A foot on the ground moves back evenly, as the ground does; on its way forward it is lifted.
            swing = MathF.Asin(Sine(strides + phase)) * 2 / MathF.PI * LegSwing;
            cat[name].rotation = swing - drawnAt;
            cat[name].scale = new Vector2(1 - 0.1f * Math.Max(0, Sine(strides + phase + 0.25f)) * Between(0, 0.2f, strides));
        }
        cat["tail"].rotation = 6 * Sine(strides / 2);
        cat.node.position = new Vector2(0, LegLength * Scale * (MathF.Cos(float.DegreesToRadians(swing)) - 1));
        (cat.node.rotation, cat.node.scale) = (slope, new Vector2(1 + 0.03f * crouch, 1 - 0.16f * crouch) * Scale);
    }

    /// <param name="paw">Degrees by which a paw is raised.</param>
    public void Sit(float paw = 0)
    {
        var cat = Show(_sit);
        (cat["tail"].rotation, cat["head"].rotation, cat["paw"].rotation) = (-5 + 7 * Wave(0.3f, 0), 2 * Wave(0.11f, 0) + paw / 12, paw);
    }

    public void Sleep() => Show(_sleep)["body"].scale = new Vector2(1, 1 + 0.025f * Wave(0.25f, 0));

    /// <param name="pitch">Degrees from the drawing, in which it rises.</param>
    public void Leap(float pitch) => Show(_leap).node.rotation = pitch;

    /// <summary>When it comes back it is there at once, not melting out of what it did last.</summary>
    protected override void OnDisable()
    {
        foreach (var pose in _feet.children)
            pose.opacity = 0;
        _shown = _former = null;
    }

    /// <summary>Both drawings keep their heads together while they melt, so that one cat is seen to rise or sink.</summary>
    protected internal override void LateUpdate()
    {
        if (_shown == null)
            return;
        _sinceChange += frameTime;
        var t = _former == null ? 1 : Between(0, CROSSFADE, _sinceChange);
        var crown = Vector2.Lerp((_former ?? _shown).crown, _shown.crown, Smooth(t));
        Blend(_shown, t, crown);
        if (_former != null)
            Blend(_former, 1 - t, crown);
    }

    private static void Blend(Pose pose, float share, Vector2 crown)
    {
        pose.holder.opacity = Math.Min(2 * share, 1);
        (pose.holder.position, pose.holder.scale) = (new Vector2(crown.X - pose.crown.X, 0), new Vector2(1, crown.Y / pose.crown.Y));
    }

    private Puppet Show(Pose pose)
    {
        if (pose != _shown)
        {
            _former?.holder.opacity = 0;
            (_former, _shown, _sinceChange) = (_shown, pose, 0);
            Fit();
        }
        return pose.puppet;
    }

    /// <summary>The element's position is the middle of the cat, which is what the birds keep away from.</summary>
    private void Fit()
    {
        var half = new Vector2(0, (_shown?.crown.Y ?? 0) * _feet.scale.Y / 2);
        (node.size, node.position, _feet.position) = (2 * half, feet + half, -half);
    }

    private Pose AddPose(string picture, Point origin, float height, params (string, Point)[] joints)
    {
        var holder = _feet.Add();
        holder.opacity = 0;
        var puppet = new Puppet(holder, picture, origin, Scale, joints);
        return new Pose(holder, puppet, new Vector2(puppet["head"].position.X, height) * Scale);
    }

    /// <param name="crown">The top of its head, from its feet.</param>
    private sealed record Pose(SceneNode holder, Puppet puppet, Vector2 crown);
}
