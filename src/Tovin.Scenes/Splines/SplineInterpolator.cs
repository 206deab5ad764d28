using System.Numerics;
using Tovin.Scenes.Geometry;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Splines;

/// <summary>Where the two outer control points come from: the end nodes again, the closed loop, or the caller.</summary>
public enum eEndPointsMode { AUTO, AUTOCLOSED, EXPLICIT }

public enum eWrapMode { ONCE, LOOP }

public delegate void OnEndCallback();

/// <summary>A cubic Hermite curve through timed nodes. It is filled, then started, then asked; it moves nothing by itself.</summary>
public sealed class SplineInterpolator : Component
{
    private const string InvalidNumberOfPoints = "Invalid number of points";
    private const string ModeAfterStart = "Cannot change mode after start";

    private readonly List<SplineNode> mNodes = [];
    private eEndPointsMode mEndPointsMode;
    private bool _useForwardRotNode;
    private bool _isStarted;

    /// <summary>With the two outer control points, once those are in.</summary>
    public int nodeCount => mNodes.Count;

    /// <summary>The last node that the curve passes through.</summary>
    private SplineNode lastNode => _isStarted ? mNodes[^2] : throw new InvalidOperationException("The interpolation was not started.");

    public void Reset()
    {
        mNodes.Clear();
        mEndPointsMode = eEndPointsMode.AUTO;
        _isStarted = false;
    }

    /// <param name="easeInOut">Up to which share of the following segment it speeds up, and from which it slows down.</param>
    public void AddPoint(Vector3 position, Quaternion rotation, float time, Vector2 easeInOut)
    {
        Require(!_isStarted, "Cannot add points after start");
        mNodes.Add(new SplineNode(position, rotation, time, easeInOut));
    }

    /// <summary>Leads the curve back to its first node, without a corner.</summary>
    public void SetAutoCloseMode(float joiningPointTime)
    {
        Require(!_isStarted, ModeAfterStart);
        Require(mNodes.Count > 0, InvalidNumberOfPoints);
        mEndPointsMode = eEndPointsMode.AUTOCLOSED;

        var first = mNodes[0];
        var closing = first with { Time = joiningPointTime };
        mNodes.Add(closing);
        var (ahead, behind) = (mNodes[1].Point - first.Point, mNodes[^2].Point - first.Point);
        mNodes.Insert(0, first with { Point = first.Point + MathUtils.Direction(behind) * ahead.Length() });
        mNodes.Add(closing with { Point = first.Point + MathUtils.Direction(ahead) * behind.Length() });
    }

    /// <summary>The first and the last point only steer the curve.</summary>
    public void SetExplicitMode()
    {
        Require(!_isStarted, ModeAfterStart);
        mEndPointsMode = eEndPointsMode.EXPLICIT;
    }

    /// <summary>Whether the curve passes each node the way the node faces, rather than the way its neighbours lie.</summary>
    public void ForceDirectionWithNode(bool useForwardRotNode) => _useForwardRotNode = useForwardRotNode;

    /// <summary>Freezes the nodes. As no time runs here, the callback is never called and the curve stays at its end in both modes.</summary>
    public void StartInterpolation(OnEndCallback? endCallback, bool rotations, eWrapMode mode)
    {
        Require(!_isStarted, "First reset, add points and then call here");
        Require(mNodes.Count >= (mEndPointsMode == eEndPointsMode.EXPLICIT ? 4 : 2), InvalidNumberOfPoints);

        if (rotations)
            AlignRotations();
        if (mEndPointsMode == eEndPointsMode.AUTO)
        {
            mNodes.Insert(0, mNodes[0]);
            mNodes.Add(mNodes[^1]);
        }
        _isStarted = true;
    }

    /// <summary>-1 for an index outside the nodes.</summary>
    public float GetTimeAtNode(int index) => index >= 0 && index < mNodes.Count ? mNodes[index].Time : -1;

    /// <summary>Before its first node and after its last one the curve stands still.</summary>
    public Vector3 GetHermiteAtTime(float time)
    {
        if (SegmentAt(time) is not var (u, p1, p2, t1, t2))
            return lastNode.Point;
        var (square, cube) = (u * u, u * u * u);
        return (2 * cube - 3 * square + 1) * p1 + (3 * square - 2 * cube) * p2 + (cube - 2 * square + u) * t1 + (cube - square) * t2;
    }

    /// <summary>Looks along the curve; from the end on, the way the last node faces.</summary>
    public Quaternion GetRotationAtTime(float time)
    {
        if (SegmentAt(time) is not var (u, p1, p2, t1, t2))
            return lastNode.Rot;
        var square = u * u;
        var heading = (6 * square - 6 * u) * (p1 - p2) + (3 * square - 4 * u + 1) * t1 + (3 * square - 2 * u) * t2;
        return Rotations.LookRotation(heading, Vector3.UnitY);
    }

    private static void Require(bool condition, string message)
    {
        if (!condition)
            throw new InvalidOperationException(message);
    }

    /// <summary>A rotation and its negative are the same; of the two, each node takes the one nearer to the node before.</summary>
    private void AlignRotations()
    {
        for (var i = 1; i < mNodes.Count; i++)
        {
            if (Quaternion.Dot(mNodes[i].Rot, mNodes[i - 1].Rot) < 0)
                mNodes[i] = mNodes[i] with { Rot = -mNodes[i].Rot };
        }
    }

    /// <summary>Null from the end on.</summary>
    private Segment? SegmentAt(float time)
    {
        var endTime = lastNode.Time;
        time = Math.Max(time, mNodes[1].Time);
        if (time >= endTime || float.IsNaN(time))
            return null;

        var next = mNodes.FindIndex(2, node => node.Time > time);
        var (from, to) = (mNodes[next - 1], mNodes[next]);
        var u = MathUtils.Ease((time - from.Time) / (to.Time - from.Time), from.EaseIO.X, from.EaseIO.Y);
        var chord = Vector3.UnitZ * Vector3.Distance(from.Point, to.Point);
        return _useForwardRotNode
            ? new Segment(u, from.Point, to.Point, Vector3.Transform(chord, from.Rot), Vector3.Transform(chord, to.Rot))
            : new Segment(u, from.Point, to.Point, (to.Point - mNodes[next - 2].Point) / 2, (mNodes[next + 1].Point - from.Point) / 2);
    }

    private readonly record struct SplineNode(Vector3 Point, Quaternion Rot, float Time, Vector2 EaseIO);

    private readonly record struct Segment(float progress, Vector3 start, Vector3 end, Vector3 startTangent, Vector3 endTangent);
}
