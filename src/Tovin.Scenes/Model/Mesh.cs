using System.Numerics;

namespace Tovin.Scenes.Model;

/// <summary>A shape made of triangles. Each list beside the vertices is empty or has one entry a vertex.</summary>
public sealed class Mesh : SceneElement
{
    public Vector3[] vertices { get; set; } = [];

    /// <summary>Three indices into the vertices a triangle; the vertices must be set first.</summary>
    public int[] triangles
    {
        get;
        set => field = value.Length % 3 == 0 && value.All(index => index >= 0 && index < vertices.Length)
            ? value
            : throw new ArgumentException("Each triangle needs three of the mesh's vertices.", nameof(value));
    } = [];

    public Vector2[] uv { get; set; } = [];

    public Vector2[] uv2 { get; set; } = [];

    public Vector3[] normals { get; set; } = [];

    public ColorF[] colors { get; set; } = [];

    public int vertexCount => vertices.Length;

    public Bounds bounds => Bounds.Around(vertices);
}

/// <summary>Gives its object a shape.</summary>
public class MeshFilter : Component
{
    public Mesh? sharedMesh { get; set; }
}
