using Tovin.Scenes.Model;

namespace Tovin.Scenes.Raycasting;

/// <summary>Makes all colliders on its object and below it count as one target.</summary>
public sealed class RaycastedCollidersContainer : Component
{
    /// <summary>Inactive ones count too.</summary>
    public bool PocessCollider(Collider? c) => c.IsAlive() && c.transform.IsChildOf(transform);
}
