using Tovin.Scenes.Model;

namespace Tovin.Scenes.Raycasting;

/// <summary>Makes all colliders on its object and below it count as one target.</summary>
public sealed class RaycastedCollidersContainer : Component
{
    /// <summary>A reset fills it with all that are there at that moment, inactive ones too.</summary>
    public Collider[] collidersToRayCast { get; set; } = [];

    public bool PocessCollider(Collider? c) => c.IsAlive() && collidersToRayCast.Contains(c);

    protected internal override void OnReset() => collidersToRayCast = sceneObject.GetComponentsInChildren<Collider>(includeInactive: true);
}
