/*
 * Checks how MaterialModifier swaps shaders, colours and materials below a root object. Made and
 * Draw build named materials and the renderers that use them. A central question is which material
 * object changes: the shared one, a common replacement or a renderer's own copy. Tests of the
 * replacing methods call InitDictionary first, because replacements are remembered by material
 * name between calls.
 */
using Tovin.Scenes.Materials;
using Tovin.Scenes.Model;

namespace Tovin.Scenes.Tests.Materials;

public class MaterialModifierTests : SceneTest
{
    private readonly Shader _old = new("old", "_Color");
    private readonly Shader _new = new("new", "_TintColor");
    private readonly SceneObject _root = new("root");

    [Fact]
    public void MaterialsOfOneNameShareOneReplacement()
    {
        var (wood, foreign) = (Made("wood", _old), Made("wood", new Shader("other")));
        // The child's wood is a separate material of the same name, and its object is inactive.
        // Both renderers must still end up with one and the same replacement.
        var (upper, lower) = (Draw(_root, wood, null, foreign), Draw(Child(_root), Made("wood", _old)));
        lower.sceneObject.SetActive(false);
        MaterialModifier.InitDictionary();
        MaterialModifier.ReplaceMaterialShader(_root, _old, _new, ColorF.red);

        // An empty slot and a material with another shader stay as they are, in their places.
        Assert.Equal([lower.sharedMaterial, null, foreign], upper.sharedMaterials);
        // The replacement is a new material; the original wood keeps its old shader.
        Assert.Equal((_new, ColorF.red, _old), (lower.sharedMaterial!.shader, lower.sharedMaterial.GetColor("_TintColor"), wood.shader));
    }

    [Fact]
    public void OptimisingPicksByColorAndLeavesColorsAlone()
    {
        var (blue, white) = (Made("blue", _old), Made("white", _old));
        // Alpha plays no part in the match, so half-transparent blue still counts as blue.
        blue.SetColor("_Color", ColorF.blue with { a = 0.5f });
        var renderer = Draw(_root, blue, white);
        MaterialModifier.InitDictionary();
        MaterialModifier.OptimiseMaterialShader(_root, _old, _new, ColorF.blue);

        Assert.Equal([_new, _old], renderer.sharedMaterials.Select(material => material!.shader));
        // The blue only selects the material and is not carried over to the new shader's colour.
        Assert.Equal(ColorF.white, renderer.sharedMaterial!.GetColor("_TintColor"));
    }

    [Fact]
    public void ChangesStayOnTheObjectsThatAreMeant()
    {
        var wood = Made("dark wood", _old);
        var upper = Draw(Child(_root), wood);
        var (lower, stone) = (Draw(Child(upper.sceneObject), wood), Draw(_root, Made("stone", _old)));
        // This reaches only the direct children of the root, so lower, one level deeper, keeps the
        // old shader.
        MaterialModifier.ChangeShaderForEachMat(_root, _new, "dark wood");
        // Part of a name is enough here, and deeper levels are reached: lower turns green on a
        // copy of its own while wood stays white. Upper's new shader declares no _Color, and it
        // still reads white.
        MaterialModifier.ChangeColorMaterial(_root, "wood", ColorF.green);

        Assert.Equal(
            [(_new, ColorF.white), (_old, ColorF.green), (_old, ColorF.white), (_old, ColorF.white)],
            new[] { upper.sharedMaterial!, lower.sharedMaterial!, stone.sharedMaterial!, wood }.Select(one => (one.shader, one.GetColor("_Color"))));

        // The renderer gets wood itself, not a copy, so the comparison by reference holds for
        // stone and fails for lower.
        MaterialModifier.ChangeMaterialByMaterialLM(_root, wood, "stone");
        Assert.Equal((true, false), (stone.sharedMaterial == wood, lower.sharedMaterial == wood));
    }

    [Theory]
    [InlineData("car", "iPhone/Reflective Bumped", "iPhone/Diffuse")]
    [InlineData("car", "iPhone/Reflective Colored", "iPhone/Reflective")]
    [InlineData("Default car", "iPhone/Reflective Bumped", "iPhone/Reflective Bumped")]
    [InlineData("car", "Unlit", "Unlit")]
    public void ReflectiveShadersAreMadeCheaper(string name, string before, string after)
    {
        // The cheaper shaders are found by name, so they have to exist beforehand; KeepAlive below
        // stops the collector from taking them before the call is over.
        Shader[] loaded = [new("iPhone/Diffuse"), new("iPhone/Reflective")];
        var material = Made(name, new Shader(before));
        // There is no root argument: the call searches the existing materials and changes them in
        // place. A name with Default in it is passed over.
        MaterialModifier.FindAndChangeAllUsefullMaterials();
        Assert.Equal(after, material.shader.name);
        GC.KeepAlive(loaded);
    }

    private static Material Made(string name, Shader shader) => new(shader) { name = name };

    private static MeshRenderer Draw(SceneObject owner, params Material?[] materials) =>
        owner.AddComponent(new MeshRenderer { sharedMaterials = materials });
}
