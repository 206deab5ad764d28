using Tovin.Scenes.Geometry;
using Tovin.Scenes.Model;
using Tovin.Scenes.Viewing;

namespace Tovin.Scenes.Raycasting;

/// <summary>Casts rays into a scene.</summary>
public static class RayCastTools
{
    /// <summary>Every active collider of these layers that the ray enters within the distance, nearest first.</summary>
    public static List<RaycastHit> RaycastAll(Scene scene, Ray ray, float maxDistance, int layerMask)
    {
        List<RaycastHit> hits = [];
        foreach (var collider in scene.FindComponents<Collider>())
        {
            if (collider.enabled && UtilsMask.IsInLayerMask(collider.sceneObject, layerMask)
                && collider.DistanceAlong(ray) is { } distance && distance <= maxDistance)
                hits.Add(new RaycastHit(collider, distance, ray.GetPoint(distance)));
        }
        hits.Sort(SortRaycastHit);
        return hits;
    }

    /// <summary>Orders hits nearest first.</summary>
    public static int SortRaycastHit(RaycastHit a, RaycastHit b) => a.distance.CompareTo(b.distance);
}
