using System.Numerics;

namespace Tovin.Scenes.Model;

/// <summary>A box along the axes: its centre and half of its size.</summary>
public readonly record struct Bounds(Vector3 center, Vector3 extents)
{
    public Vector3 size => extents * 2;

    public Vector3 min => center - extents;

    public Vector3 max => center + extents;

    public static Bounds FromMinMax(Vector3 min, Vector3 max) => new((min + max) / 2, (max - min) / 2);

    /// <summary>The smallest box around the points; without any, a point at the origin.</summary>
    public static Bounds Around(IReadOnlyCollection<Vector3> points) =>
        points.Count == 0 ? default : FromMinMax(points.Aggregate(Vector3.Min), points.Aggregate(Vector3.Max));

    public Bounds Enclosing(Bounds other) => FromMinMax(Vector3.Min(min, other.min), Vector3.Max(max, other.max));

    /// <summary>The box along the axes around this one after it was moved, turned and scaled.</summary>
    public Bounds Transformed(Matrix4x4 matrix) => new(
        Vector3.Transform(center, matrix),
        Vector3.Abs(matrix.X.AsVector3()) * extents.X + Vector3.Abs(matrix.Y.AsVector3()) * extents.Y + Vector3.Abs(matrix.Z.AsVector3()) * extents.Z);
}
