/*
 * Hits a triangle mesh by moving its vertices into the world and keeping the shortest distance
 * among its triangles. The bounds and the hit test share one matrix, so both put the mesh in the
 * same place.
 */
using System.Numerics;
using Tovin.Scenes.Model;
using Tovin.Scenes.Viewing;

namespace Tovin.Scenes.Raycasting;

/// <summary>The triangles of a mesh, which rays hit from either side.</summary>
public sealed class MeshCollider : Collider
{
    public Mesh? sharedMesh { get; set; }

    public override Bounds bounds => (sharedMesh?.bounds ?? default).Transformed(meshToWorld);

    /// <summary>
    /// The left factor applies first: center shifts the mesh in the object's own space, before the
    /// object's matrix.
    /// </summary>
    private Matrix4x4 meshToWorld => Matrix4x4.CreateTranslation(center) * transform.localToWorldMatrix;

    public override float? DistanceAlong(Ray ray)
    {
        if (sharedMesh is null)
            return null;
        var toWorld = meshToWorld;
        var points = Array.ConvertAll(sharedMesh.vertices, vertex => Vector3.Transform(vertex, toWorld));
        // Min skips the nulls of missed triangles and is null when none is hit.
        return sharedMesh.triangles.Chunk(3).Min(corners => DistanceTo(ray, points[corners[0]], points[corners[1]], points[corners[2]]));
    }

    /// <summary>Solves origin + distance × direction = a + u × (b − a) + v × (c − a).</summary>
    private static float? DistanceTo(Ray ray, Vector3 a, Vector3 b, Vector3 c)
    {
        var normal = Vector3.Cross(b - a, c - a);
        var facing = -Vector3.Dot(ray.direction, normal);
        // Zero for a ray parallel to the triangle's plane or a triangle without area; the
        // divisions below need another value.
        if (facing == 0)
            return null;
        var across = Vector3.Cross(ray.origin - a, ray.direction);
        var (u, v) = (Vector3.Dot(c - a, across) / facing, -Vector3.Dot(b - a, across) / facing);
        var distance = Vector3.Dot(ray.origin - a, normal) / facing;
        return u >= 0 && v >= 0 && u + v <= 1 && distance >= 0 ? distance : null;
    }
}
