using System.Numerics;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Raycasting;

/// <summary>Where a ray enters a collider, and how far from its origin that is.</summary>
public readonly record struct RaycastHit(Collider collider, float distance, Vector3 point)
{
    public SceneObject sceneObject => collider.sceneObject;

    /// <summary>Whether what was hit has been destroyed since.</summary>
    internal bool isGone => !collider.IsAlive();

    /// <summary>The group that the collider counts as, if any.</summary>
    internal RaycastedCollidersContainer? container => sceneObject.GetComponentInParent<RaycastedCollidersContainer>();
}
