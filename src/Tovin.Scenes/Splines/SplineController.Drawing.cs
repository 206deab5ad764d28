using System.Numerics;
using Tovin.Scenes.Drawing;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Splines;

// What a development tool shows of the path while the scene is edited.
public sealed partial class SplineController
{
    public bool ShowGizmos { get; set; } = true;

    /// <summary>How many straight pieces stand for the curve.</summary>
    public int SegmentCount { get; set; } = 250;

    /// <summary>0 for red, 1 for green, 2 for blue; black otherwise.</summary>
    public int ColorSegment { get; set; }

    public float MarkerRadius { get; set; } = 1;

    /// <summary>The time whose position is marked.</summary>
    public float SimulatePosition { get; set; }

    /// <summary>Where that mark was drawn last.</summary>
    public Vector3 SimulatedPoint { get; private set; }

    protected internal override void OnDrawGizmos(bool isSelected)
    {
        if (!ShowGizmos || scene.isPlaying || GetTransforms() is not { Length: >= 2 } nodes || GetComponent<SplineInterpolator>() is not { } curve)
            return;
        SetupSplineInterpolator(curve, nodes);
        curve.StartInterpolation(null, rotations: false, WrapMode);

        foreach (var (index, node) in nodes.Index())
            DebugDrawer.DrawSphere(node.position, MarkerRadius, index % 2 == 0 ? ColorF.black : ColorF.white);
        DrawPath(curve, GetPosition(nodes[0]));
        SimulatedPoint = curve.GetHermiteAtTime(SimulatePosition);
        DebugDrawer.DrawSphere(SimulatedPoint, MarkerRadius, ColorF.magenta);
    }

    /// <summary>Every piece takes the same time, so the brighter it is, the faster the path runs there.</summary>
    private void DrawPath(SplineInterpolator curve, Vector3 from)
    {
        for (var i = 1; i <= SegmentCount; i++)
        {
            var to = curve.GetHermiteAtTime(Duration * i / SegmentCount);
            DebugDrawer.DrawLine(from, to, SegmentColor(2 * Vector3.Distance(from, to)), 0);
            from = to;
        }
    }

    private ColorF SegmentColor(float brightness) => ColorSegment switch
    {
        0 => new ColorF(brightness, 0, 0),
        1 => new ColorF(0, brightness, 0),
        2 => new ColorF(0, 0, brightness),
        _ => ColorF.black,
    };
}
