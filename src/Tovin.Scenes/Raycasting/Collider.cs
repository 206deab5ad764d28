using System.Numerics;
using Tovin.Scenes.Model;
using Tovin.Scenes.Viewing;

namespace Tovin.Scenes.Raycasting;

/// <summary>A solid shape on an object that rays can hit.</summary>
public abstract class Collider : Component
{
    /// <summary>In the object's own space.</summary>
    public Vector3 center { get; set; }

    /// <summary>The box around the shape, in the world.</summary>
    public abstract Bounds bounds { get; }

    /// <summary>How far along the ray it enters the shape; null when it passes by or starts inside.</summary>
    public abstract float? DistanceAlong(Ray ray);
}

/// <summary>A box that turns and stretches with its object.</summary>
public sealed class BoxCollider : Collider
{
    public Vector3 size { get; set; } = Vector3.One;

    public override Bounds bounds => localBox.Transformed(transform.localToWorldMatrix);

    private Bounds localBox => new(center, Vector3.Abs(size) / 2);

    public override float? DistanceAlong(Ray ray)
    {
        if (!Matrix4x4.Invert(transform.localToWorldMatrix, out var toLocal))
            return null;

        // The direction keeps the length it gets here, so that distances along it are still those of the world.
        var (origin, direction, box) = (Vector3.Transform(ray.origin, toLocal), Vector3.TransformNormal(ray.direction, toLocal), localBox);
        var (entry, exit) = (float.NegativeInfinity, float.PositiveInfinity);
        for (var axis = 0; axis < 3; axis++)
        {
            var (toMin, toMax) = (box.min[axis] - origin[axis], box.max[axis] - origin[axis]);
            if (direction[axis] != 0)
            {
                entry = Math.Max(entry, Math.Min(toMin / direction[axis], toMax / direction[axis]));
                exit = Math.Min(exit, Math.Max(toMin / direction[axis], toMax / direction[axis]));
            }
            else if (toMin > 0 || toMax < 0)
            {
                return null;
            }
        }
        return entry >= 0 && entry <= exit ? entry : null;
    }
}

/// <summary>A ball that stays round: it grows with the largest scale of its object.</summary>
public sealed class SphereCollider : Collider
{
    public float radius { get; set; } = 0.5f;

    public override Bounds bounds
    {
        get
        {
            var scale = Vector3.Abs(transform.lossyScale * radius);
            return new Bounds(transform.TransformPoint(center), new Vector3(Math.Max(scale.X, Math.Max(scale.Y, scale.Z))));
        }
    }

    public override float? DistanceAlong(Ray ray)
    {
        var (middle, reach) = bounds;
        var nearest = Vector3.Dot(middle - ray.origin, ray.direction);
        var squaredHalfChord = reach.X * reach.X - Vector3.DistanceSquared(ray.GetPoint(nearest), middle);
        return squaredHalfChord >= 0 && nearest - MathF.Sqrt(squaredHalfChord) is >= 0 and var entry ? entry : null;
    }
}
