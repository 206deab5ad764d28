using System.Numerics;
using Tovin.Scenes.Model;
using Tovin.Scenes.Raycasting;
using Tovin.Scenes.Viewing;

namespace Tovin.Scenes.Geometry;

/// <summary>Whether drawn parts can be seen, and how much room they take.</summary>
public static class UtilsRenderer
{
    private const float SmallestSquaredExtent = 9.9999994e-11f;

    /// <summary>Whether a camera has at least one of them in its view.</summary>
    public static bool AreVisible(IEnumerable<Renderer> renderers) => renderers.Any(renderer =>
        renderer.isActiveAndEnabled && renderer.scene.FindComponents<Camera>().Any(camera => camera.enabled && camera.Sees(renderer.bounds)));

    /// <summary>Whether the box is more than a point.</summary>
    public static bool AreBoundsExtended(Bounds box) => box.extents.LengthSquared() >= SmallestSquaredExtent;

    /// <summary>The box around the active parts of an object and all below it, else its position; with a margin on every side.</summary>
    public static Bounds GetBounds(SceneObject root, float margin, bool useColliders)
    {
        var drawn = root.GetComponentsInChildren<Renderer>().Where(part => part.enabled).Select(part => part.bounds);
        var solid = root.GetComponentsInChildren<Collider>().Where(part => useColliders && part.enabled).Select(part => part.bounds);
        var box = drawn.Concat(solid).Where(AreBoundsExtended)
            .DefaultIfEmpty(new Bounds(root.transform.position, Vector3.Zero))
            .Aggregate((all, next) => all.Enclosing(next));
        return box with { extents = box.extents + new Vector3(margin) };
    }
}
