using System.Numerics;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Geometry;

/// <summary>Measures what an object and all below it draw. False, with an empty box, when they draw nothing.</summary>
public static class MeshTools
{
    public static bool GetRendererWorldBounds(SceneObject parent, out Bounds box, bool includeInactive = false) =>
        Enclose(parent.GetComponentsInChildren<Renderer>(includeInactive), out box);

    /// <summary>The meshes as they would lie with the parent at the origin and not turned. Its scale still counts.</summary>
    public static bool GetMeshRendererLocalBounds(SceneObject parent, out Bounds box, bool includeInactive = false)
    {
        var frame = parent.transform;
        var placement = (frame.localPosition, frame.localRotation);
        (frame.position, frame.rotation) = (Vector3.Zero, Quaternion.Identity);
        var found = Enclose(parent.GetComponentsInChildren<MeshRenderer>(includeInactive), out box);
        (frame.localPosition, frame.localRotation) = placement;
        return found;
    }

    private static bool Enclose(IReadOnlyList<Renderer> renderers, out Bounds box)
    {
        box = renderers.Select(renderer => renderer.bounds).DefaultIfEmpty().Aggregate((all, next) => all.Enclosing(next));
        return renderers.Count > 0;
    }
}
