using System.Numerics;
using Tovin.Foundation;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Splines;

/// <summary>Whether a node keeps its object's rotation or faces the next node.</summary>
public enum eOrientationMode { NODE, TANGENT }

/// <summary>Feeds the <see cref="SplineInterpolator"/> of its object with a path through other objects. Its owner calls <see cref="Init"/>.</summary>
public sealed partial class SplineController : Component
{
    private static readonly Vector2 NoEasing = new(0, 1);

    private SplineInterpolator? mSplineInterp;
    private Transform[]? mTransforms;

    /// <summary>The objects below it are the nodes, in the order of their names.</summary>
    public SceneObject? SplineRoot { get; set; }

    public float Duration { get; set; } = 10;

    public eOrientationMode OrientationMode { get; set; }

    public eWrapMode WrapMode { get; set; }

    public bool AutoStart { get; set; } = true;

    public bool AutoClose { get; set; } = true;

    public bool ForceDirectionWithNode { get; set; } = true;

    public bool HideOnExecute { get; set; } = true;

    public bool UseLocalPosition { get; set; } = true;

    /// <summary>Spreads the duration by the distances between the nodes, instead of evenly.</summary>
    public bool ComputeNodeTimeWithDistance { get; set; }

    /// <summary>Another path whose distances count, so that the two keep in step.</summary>
    public SplineController? ComputeNodeTimeFromOther { get; set; }

    public float SplineMagnitude { get; private set; }

    public void Init()
    {
        mSplineInterp = GetComponent<SplineInterpolator>();
        mTransforms = GetTransforms();
        if (HideOnExecute)
            DisableTransforms();
        if (AutoStart)
            FollowSpline();
    }

    public void InitSplineWithTransforms(Transform[] transforms)
    {
        mSplineInterp = GetComponent<SplineInterpolator>();
        mTransforms = transforms;
        FollowSpline();
    }

    /// <summary>Builds the curve from the nodes as they now stand.</summary>
    public void FollowSpline()
    {
        if (mSplineInterp is null || mTransforms is null or [])
            return;
        SetupSplineInterpolator(mSplineInterp, mTransforms);
        mSplineInterp.StartInterpolation(null, rotations: true, WrapMode);
    }

    /// <summary>The active objects below the root; null without one. That the root itself is hidden does not count.</summary>
    public Transform[]? GetTransforms()
    {
        if (!SplineRoot.IsAlive())
            return null;
        var root = SplineRoot.transform;
        return [.. root.SelfAndDescendants().Skip(1)
            .Where(node => node.SelfAndAncestors().TakeWhile(above => above != root).All(above => above.sceneObject.activeSelf))
            .OrderBy(node => node.name, StringComparer.InvariantCulture)];
    }

    public void DisableTransforms() => SplineRoot?.SetActive(false);

    public Vector3 GetPosition(Transform node) => UseLocalPosition ? node.localPosition : node.position;

    public Vector3 GetPositionAtTime(float time) => mSplineInterp?.GetHermiteAtTime(time) ?? Vector3.Zero;

    public Quaternion GetRotationAtTime(float time) => mSplineInterp?.GetRotationAtTime(time) ?? Quaternion.Identity;

    /// <summary>Stores the length of the straight lines from node to node in <see cref="SplineMagnitude"/>.</summary>
    public void ComputeSplineMagnitude(Transform[] nodes) =>
        SplineMagnitude = DistancesAlong(AutoClose ? [.. nodes, .. nodes.Take(1)] : nodes).LastOrDefault();

    /// <summary>Turns each node object the way the curve runs through it.</summary>
    public void OrientateNodesToFollowSimpleSpline()
    {
        Init();
        foreach (var (node, time) in (mTransforms ?? []).Zip(NodeTimes()))
            node.rotation = GetRotationAtTime(time);
    }

    public void ShowTimeAtNodes()
    {
        Init();
        foreach (var (index, time) in NodeTimes().Index())
            AppLog.Info(FormattableString.Invariant($"[SPLINE] ShowTimeAtNodes {index + 1} : {time} at pos {GetPositionAtTime(time)}"));
    }

    private static float[] DistancesAlong(Transform[] nodes)
    {
        var distances = new float[nodes.Length];
        for (var i = 1; i < nodes.Length; i++)
            distances[i] = distances[i - 1] + Vector3.Distance(nodes[i - 1].position, nodes[i].position);
        return distances;
    }

    /// <summary>Those of the interpolator, without its outer control points.</summary>
    private IEnumerable<float> NodeTimes() =>
        mSplineInterp is { nodeCount: > 2 } curve ? Enumerable.Range(1, curve.nodeCount - 2).Select(curve.GetTimeAtNode) : [];

    private void SetupSplineInterpolator(SplineInterpolator interp, Transform[] nodes)
    {
        interp.Reset();
        var times = SpreadDuration(nodes);
        for (var i = 0; i < nodes.Length && Enum.IsDefined(OrientationMode); i++)
            interp.AddPoint(GetPosition(nodes[i]), RotationOf(nodes, i), times[i], NoEasing);
        if (AutoClose)
            interp.SetAutoCloseMode(Duration);
        interp.ForceDirectionWithNode(ForceDirectionWithNode);
    }

    private float[] SpreadDuration(Transform[] nodes)
    {
        if (ComputeNodeTimeWithDistance)
        {
            if (ComputeNodeTimeFromOther is { mTransforms: null } other)
                other.Init();
            // The length must be that of the nodes whose gaps count, or the times would not end at the duration.
            var measured = ComputeNodeTimeFromOther?.mTransforms is { } theirs && theirs.Length == nodes.Length ? theirs : nodes;
            ComputeSplineMagnitude(measured);
            if (SplineMagnitude > 0)
                return Array.ConvertAll(DistancesAlong(measured), distance => Duration * distance / SplineMagnitude);
        }

        var step = Duration / (AutoClose ? nodes.Length : nodes.Length - 1);
        return [.. nodes.Select((_, i) => step * i)];
    }

    private Quaternion RotationOf(Transform[] nodes, int index)
    {
        var node = nodes[index];
        var hasNext = AutoClose || index < nodes.Length - 1;
        return OrientationMode == eOrientationMode.TANGENT && hasNext
            ? Rotations.LookRotation(GetPosition(nodes[(index + 1) % nodes.Length]) - GetPosition(node), node.up)
            : node.rotation;
    }
}
