using System.Numerics;

namespace Tovin.Scenes.Geometry;

/// <summary>Arithmetic of paths and directions.</summary>
public static class MathUtils
{
    private const float ShortestLength = 0.00001f;

    /// <summary>Progress from 0 to 1 that speeds up until <paramref name="k1"/>, keeps its pace and slows down from <paramref name="k2"/>.</summary>
    public static float Ease(float u, float k1, float k2)
    {
        const float QuarterTurn = MathF.PI / 2;
        var (easeIn, easeOut) = (k1 / QuarterTurn, (1 - k2) / QuarterTurn);
        var way = u < k1 ? easeIn * (1 - MathF.Cos(u / k1 * QuarterTurn))
            : u <= k2 ? easeIn + u - k1
            : easeIn + k2 - k1 + easeOut * MathF.Sin((u - k2) / (1 - k2) * QuarterTurn);
        return way / (easeIn + k2 - k1 + easeOut);
    }

    /// <summary>The vector at length 1; zero when it is too short to point anywhere.</summary>
    internal static Vector3 Direction(Vector3 vector) => vector.Length() > ShortestLength ? Vector3.Normalize(vector) : Vector3.Zero;
}
