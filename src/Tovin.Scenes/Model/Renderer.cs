namespace Tovin.Scenes.Model;

/// <summary>A part of an object that is drawn, with one material a slot.</summary>
public abstract class Renderer : Component
{
    private readonly HashSet<Material> _ownMaterials = [];

    /// <summary>The slots as they are: a change to one of these materials shows on every object that uses it.</summary>
    public Material?[] sharedMaterials { get; set; } = [];

    public Material? sharedMaterial
    {
        get => sharedMaterials.FirstOrDefault();
        set => sharedMaterials = [value, .. sharedMaterials.Skip(1)];
    }

    /// <summary>Materials of this part alone: reading them replaces the shared ones by copies, once.</summary>
    public Material?[] materials
    {
        get => [.. sharedMaterials = [.. sharedMaterials.Select(MakeOwn)]];
        set => sharedMaterials = [.. value];
    }

    public Material? material
    {
        get => sharedMaterial is null ? null : sharedMaterial = MakeOwn(sharedMaterial);
        set => sharedMaterial = value;
    }

    /// <summary>The box around what is drawn, in the world.</summary>
    public abstract Bounds bounds { get; }

    private Material? MakeOwn(Material? slot)
    {
        if (slot is null || _ownMaterials.Contains(slot))
            return slot;
        var copy = new Material(slot);
        _ownMaterials.Add(copy);
        return copy;
    }
}

/// <summary>Draws the mesh of its object.</summary>
public class MeshRenderer : Renderer
{
    public override Bounds bounds => (GetComponent<MeshFilter>()?.sharedMesh?.bounds ?? default).Transformed(transform.localToWorldMatrix);
}
