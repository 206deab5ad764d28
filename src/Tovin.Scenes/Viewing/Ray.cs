using System.Numerics;

namespace Tovin.Scenes.Viewing;

/// <summary>A half-line in the world.</summary>
public readonly struct Ray(Vector3 origin, Vector3 direction)
{
    public Vector3 origin { get; } = origin;

    /// <summary>Of length 1.</summary>
    public Vector3 direction { get; } = Vector3.Normalize(direction);

    public Vector3 GetPoint(float distance) => origin + direction * distance;
}
