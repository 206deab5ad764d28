using System.Numerics;
using Tovin.Foundation;
using Tovin.Scenes.Model;
using Tovin.Toolbox.Global;

namespace Tovin.Scenes.Materials;

/// <summary>Swaps materials and shaders on an object and on everything below it, active or not.</summary>
public static class MaterialModifier
{
    private const string MainColor = "_Color";
    private const string TintColor = "_TintColor";
    private const string CubeMap = "_Cube";
    private const string ReflectiveShader = "iPhone/Reflective";
    private const string DiffuseShader = "iPhone/Diffuse";
    private const float SameColorSquaredDistance = 9.9999994e-11f;

    private static readonly string[] BuiltInPrefixes = ["Hidden", "__EDITOR", "__GUI", "Default"];

    /// <summary>The replacements by the name of their source, so that materials of one name share one copy.</summary>
    private static Dictionary<string, Material>? s_materialDico;

    /// <summary>Must come before the shaders of materials are replaced.</summary>
    public static void InitDictionary() => s_materialDico = [];

    public static void ResetDictionary() => s_materialDico?.Clear();

    public static void DestroyDictionary() => s_materialDico = null;

    /// <summary>Replaces each material of the old shader by a copy with the new one.</summary>
    public static void ReplaceMaterialShader(SceneObject root, Shader oldShader, Shader newShader) =>
        ReplaceMaterialShader(root, oldShader, newShader, ColorF.magenta);

    /// <summary>The copies get the colour as well, unless it is magenta.</summary>
    public static void ReplaceMaterialShader(SceneObject root, Shader oldShader, Shader newShader, ColorF newColor) =>
        Replace(root, material => material.shader == oldShader, newShader, newColor);

    /// <summary>Replaces only the materials of that colour, whatever their opacity.</summary>
    public static void OptimiseMaterialShader(SceneObject root, Shader oldShader, Shader newShader, ColorF testColor) =>
        Replace(root, material => material.shader == oldShader && HasColor(material, testColor), newShader, ColorF.magenta);

    public static void ReplaceCubeMapInMaterials(SceneObject root, Texture? cubemap)
    {
        foreach (var material in OwnMaterials(root).Where(material => material.HasProperty(CubeMap)))
            material.SetTexture(CubeMap, cubemap);
    }

    /// <summary>Replaces each first material of that name; every one, for an empty name.</summary>
    public static void ChangeMaterialByMaterialLM(SceneObject root, Material? material, string? name)
    {
        if (!material.IsAlive())
            return;
        foreach (var renderer in Renderers(root))
        {
            if (renderer.sharedMaterial is { } current && (string.IsNullOrEmpty(name) || current.name == name))
                renderer.sharedMaterial = material;
        }
    }

    /// <summary>Colours the materials whose name contains <paramref name="name"/>. While the scene runs, others that share them keep their colour.</summary>
    public static void ChangeColorMaterial(SceneObject root, string? name, ColorF color, string colorProperty = MainColor)
    {
        if (string.IsNullOrEmpty(name))
            return;
        var materials = root.scene.isPlaying ? OwnMaterials(root) : Renderers(root).SelectMany(renderer => renderer.sharedMaterials).OfType<Material>();
        foreach (var material in materials.Where(material => material.name.Contains(name) && material.HasProperty(colorProperty)))
            material.SetColor(colorProperty, color);
    }

    /// <summary>Gives the shader to the topmost objects whose material has that name.</summary>
    public static void ChangeShaderForEachMat(SceneObject root, Shader? shader, string? name) =>
        ChangeTopmostShaders(root, shader, name, material => material.name);

    /// <summary>Gives the shader to the topmost objects whose shader has that name.</summary>
    public static void ChangeShaderForEachShader(SceneObject root, Shader? shader, string? shaderName) =>
        ChangeTopmostShaders(root, shader, shaderName, material => material.shader.name);

    /// <summary>Makes the reflective shaders of all loaded materials cheaper, where the cheaper one is loaded.</summary>
    public static void FindAndChangeAllUsefullMaterials()
    {
        foreach (var material in Scene.current.FindAllLoaded<Material>())
        {
            var isBuiltIn = BuiltInPrefixes.Any(prefix => material.name.StartsWith(prefix, StringComparison.Ordinal));
            if (!isBuiltIn && material.shader.name.StartsWith(ReflectiveShader, StringComparison.Ordinal))
                material.shader = Shader.Find(material.shader.name.Contains("Colored") ? ReflectiveShader : DiffuseShader) ?? material.shader;
        }
    }

    private static Renderer[] Renderers(SceneObject root) => root.GetComponentsInChildren<Renderer>(includeInactive: true);

    private static IEnumerable<Material> OwnMaterials(SceneObject root) => Renderers(root).SelectMany(renderer => renderer.materials).OfType<Material>();

    private static string? ColorPropertyOf(Material material) => new[] { MainColor, TintColor }.FirstOrDefault(material.HasProperty);

    private static bool HasColor(Material material, ColorF color)
    {
        var own = ColorPropertyOf(material) is { } property ? material.GetColor(property) : ColorF.magenta;
        return GlobalTools.AreSimilars(own.r, color.r) && GlobalTools.AreSimilars(own.g, color.g) && GlobalTools.AreSimilars(own.b, color.b);
    }

    private static void Replace(SceneObject root, Func<Material, bool> isMeant, Shader newShader, ColorF newColor)
    {
        var copies = s_materialDico ?? throw new InvalidOperationException($"Call {nameof(InitDictionary)} first.");
        foreach (var renderer in Renderers(root))
            renderer.sharedMaterials = Array.ConvertAll(renderer.sharedMaterials, slot => slot is not null && isMeant(slot) ? CopyOf(slot) : slot);

        Material CopyOf(Material source)
        {
            if (copies.TryGetValue(source.name, out var known))
                return known;
            var copy = new Material(source) { shader = newShader };
            var keepsColor = Vector4.DistanceSquared(newColor.ToVector4(), ColorF.magenta.ToVector4()) < SameColorSquaredDistance;
            if (!keepsColor && ColorPropertyOf(copy) is { } property)
                copy.SetColor(property, newColor);
            return copies[source.name] = copy;
        }
    }

    private static void ChangeTopmostShaders(SceneObject root, Shader? shader, string? name, Func<Material, string> nameOf)
    {
        if (!shader.IsAlive() || string.IsNullOrEmpty(name))
            return;

        var pending = new Stack<Transform>([root.transform]);
        while (pending.TryPop(out var next))
        {
            if (next.GetComponent<Renderer>() is { sharedMaterial: { } shared } renderer && nameOf(shared) == name)
            {
                AppLog.Info($"{shared.shader} change to {shader}");
                renderer.material!.shader = shader;
                continue;
            }
            foreach (var child in next.children.Reverse())
                pending.Push(child);
        }
    }
}
