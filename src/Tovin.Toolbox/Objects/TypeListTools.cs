namespace Tovin.Toolbox.Objects;

/// <summary>Finds in a list of types one that an object is an instance of.</summary>
public static class TypeListTools
{
    public static Type? FirstAssignableTypeInListForObject(IEnumerable<Type> types, object? obj) =>
        types.FirstOrDefault(type => type.IsInstanceOfType(obj));

    public static bool HasAssignableTypeInListForObject(IEnumerable<Type> types, object? obj) =>
        FirstAssignableTypeInListForObject(types, obj) is not null;

    public static Type? FirstAssignableTypeForObject(this IEnumerable<Type> types, object? obj) => FirstAssignableTypeInListForObject(types, obj);

    public static bool HasAssignableTypeForObject(this IEnumerable<Type> types, object? obj) => HasAssignableTypeInListForObject(types, obj);
}
