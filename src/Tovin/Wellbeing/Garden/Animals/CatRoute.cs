using System.Numerics;

namespace Tovin.Wellbeing;

/// <summary>The places of the cat's round, as the points where its feet are, and how large it is at each.</summary>
public static class CatRoute
{
    /// <summary>Where on the line of the path, drawn on behind the bench, it comes back and where it leaps.</summary>
    public const float ArriveWalkFromX = -1110.92f;
    public const float ArriveLeapFromX = -721.99f;

    /// <summary>Enough to clear the backrest.</summary>
    public const float ArriveLeapLift = 440;

    private const float PerspectiveHorizonY = -36.88f;
    private const float GroundScale = 1.18f;

    /// <summary>Seconds from one end of the path to the other.</summary>
    private const float WalkDuration = 5;

    public static readonly Vector2 Bench = new(-577.76f, -827.94f);
    public static readonly Vector2 WalkFrom = new(-282.66f, -1066.27f);
    public static readonly Vector2 WalkTo = new(447.62f, -1392.95f);
    public static readonly Vector2 WalkOffTo = new(1260, -1392.95f);

    /// <summary>On the bench it is as far away as the bench's legs.</summary>
    public static float BenchScale => PerspectiveScale(Landscape.BenchDepth);

    public static Vector2 GroundPoint(float x) => Vector2.Lerp(WalkFrom, WalkTo, (x - WalkFrom.X) / (WalkTo.X - WalkFrom.X));

    /// <summary>The lower, the nearer and larger.</summary>
    public static float PerspectiveScale(float y) =>
        GroundScale * Math.Clamp((PerspectiveHorizonY - y) / (PerspectiveHorizonY - WalkFrom.Y), 0.5f, 2);

    /// <summary>It crosses the picture at the same pace on every walk.</summary>
    public static float WalkDurationFor(Vector2 from, Vector2 to) => Math.Max(Math.Abs(to.X - from.X) / (WalkTo.X - WalkFrom.X) * WalkDuration, 0.2f);
}
