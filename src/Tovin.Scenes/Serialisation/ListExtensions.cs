namespace Tovin.Scenes.Serialisation;

/// <summary>Lists as the records and their checks need them.</summary>
public static class ListExtensions
{
    /// <summary>The values as a JSON array.</summary>
    public static List<object?> ToObjectsList<T>(this T[] values) where T : struct => [.. values.Select(value => (object?)value)];

    public static bool HasUnfixedError(this IEnumerable<SerializerVersionTools.Error> errors) => errors.Any(error => !error.isFixed);
}
