using Tovin.Scenes.Model;

namespace Tovin.Scenes.Geometry;

/// <summary>Tests masks that have one bit for each layer.</summary>
public static class UtilsMask
{
    public static bool IsInLayerMask(SceneObject sceneObject, int mask) => IsInLayerMask((uint)mask, 1u << sceneObject.layer);

    /// <summary>Whether every bit of <paramref name="b"/> is set in <paramref name="a"/>.</summary>
    public static bool IsInLayerMask(uint a, uint b) => (a & b) == b;
}
