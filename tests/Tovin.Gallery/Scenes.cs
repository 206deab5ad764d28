using System.Reflection;

namespace Tovin.Gallery;

/// <summary>Everything that can be looked at: the scenes of every class here that has a field <c>public static readonly Scene[] All</c>.</summary>
public static class Scenes
{
    /// <summary>By the name of the class that lists them.</summary>
    public static IReadOnlyDictionary<string, Scene[]> groups { get; } = typeof(Scenes).Assembly.GetTypes()
        .Select(type => (type.Name, Field: type.GetField("All", BindingFlags.Public | BindingFlags.Static)))
        .Where(group => group.Field?.FieldType == typeof(Scene[]))
        .ToDictionary(group => group.Name, group => (Scene[])group.Field!.GetValue(null)!);

    public static IReadOnlyList<Scene> all { get; } = [.. groups.Values.SelectMany(scenes => scenes).OrderBy(scene => scene.Name, StringComparer.Ordinal)];
}
