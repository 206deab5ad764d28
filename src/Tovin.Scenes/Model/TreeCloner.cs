/*
 * Builds the copy in two passes over a map from source elements to their twins: first objects and
 * components, then the components' settings. The map must be complete before references are
 * redirected, because a setting may point to an element later in the tree. The copied root stays
 * inactive until settings, parent and place are set; its activity is restored last.
 */
using System.Collections;
using System.Reflection;

namespace Tovin.Scenes.Model;

/// <summary>
/// Copies a tree of objects. Of a component its settings are copied: public fields and public auto-properties that can be set.
/// Those that point into the tree point into the copy; listeners and private state start afresh.
/// </summary>
internal sealed class TreeCloner
{
    private readonly Dictionary<SceneElement, SceneElement> _copies = [];

    public static SceneObject Clone(SceneObject source, Transform? parent, Action<Transform> place)
    {
        ObjectDisposedException.ThrowIf(source.isDestroyed, source);
        var cloner = new TreeCloner();
        foreach (var below in source.transform.SelfAndDescendants())
            cloner.CopyObject(below.sceneObject, isRoot: below == source.transform);
        foreach (var (component, twin) in cloner._copies.Where(pair => pair.Key is Component))
            cloner.CopySettings(component, twin);

        var copy = (SceneObject)cloner._copies[source];
        copy.name = source.name + "(Clone)";
        // The settings already hold the local placement, so it is kept as it is. Placing comes
        // after, since world coordinates convert through the parent.
        copy.transform.SetParent(parent, worldPositionStays: false);
        place(copy.transform);
        copy.SetActive(source.activeSelf);
        return copy;
    }

    /// <summary>
    /// Works on fields, so no accessor runs: Renderer.materials, whose getter would replace the
    /// shared materials, has no backing field and drops out. Transform.parent drops out for its
    /// private setter.
    /// </summary>
    private static IEnumerable<FieldInfo> SettingsOf(Type type) => type.GetFields(BindingFlags.Public | BindingFlags.Instance)
        .Concat(type.GetProperties().Where(property => property.SetMethod is { IsPublic: true }).Select(BackingField).OfType<FieldInfo>())
        .Where(field => !field.IsInitOnly && !field.FieldType.IsSubclassOf(typeof(Delegate)));

    /// <summary>
    /// Asked of the declaring type, because reflection does not return a base class's private
    /// fields through a derived type.
    /// </summary>
    private static FieldInfo? BackingField(PropertyInfo property) =>
        property.DeclaringType!.GetField($"<{property.Name}>k__BackingField", BindingFlags.NonPublic | BindingFlags.Instance);

    private void CopyObject(SceneObject source, bool isRoot)
    {
        var copy = new SceneObject(source.name, (Transform)Activator.CreateInstance(source.transform.GetType())!) { layer = source.layer };

        // The root stays inactive until the tree is whole, so that no component is called too early.
        copy.SetActive(source.activeSelf && !isRoot);
        // The walk gives parents first, so the parent's copy is already in the map.
        if (!isRoot)
            copy.transform.SetParent((Transform)_copies[source.transform.parent!], worldPositionStays: false);
        _copies[source] = copy;
        foreach (var component in source.GetComponents<Component>())
            _copies[component] = component is Transform ? copy.transform : copy.AddComponent(component.GetType());
    }

    private void CopySettings(SceneElement source, SceneElement copy)
    {
        foreach (var field in SettingsOf(source.GetType()))
            field.SetValue(copy, CopyValue(field.GetValue(source)));
    }

    /// <summary>
    /// An element outside the tree, such as a mesh, stays shared. Arrays and lists are copied so
    /// that changing one component's items leaves the other's alone.
    /// </summary>
    private object? CopyValue(object? value) => value switch
    {
        SceneElement element => _copies.GetValueOrDefault(element, element),
        Array { Rank: 1 } array => CopyItems((IList)array.Clone()),
        IList list when list.GetType() is { IsGenericType: true } type && type.GetGenericTypeDefinition() == typeof(List<>) =>
            CopyItems((IList)Activator.CreateInstance(type, list)!),
        _ => value,
    };

    private IList CopyItems(IList items)
    {
        for (var i = 0; i < items.Count; i++)
            items[i] = CopyValue(items[i]);
        return items;
    }
}
