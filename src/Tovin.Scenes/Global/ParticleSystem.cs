using Tovin.Scenes.Model;

namespace Tovin.Scenes.Global;

/// <summary>Marks an object as a source of particles for whoever draws the scene.</summary>
public class ParticleSystem : Component
{
    /// <summary>Whether new particles come; those that are there live on.</summary>
    public bool emissionEnabled { get; set; } = true;
}
