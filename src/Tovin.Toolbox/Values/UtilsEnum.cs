using Tovin.Foundation;

namespace Tovin.Toolbox.Values;

/// <summary>Finds members of enumerations by name, whatever the letter case.</summary>
public static class UtilsEnum
{
    public static bool FromString<T>(out T e, string? value) where T : struct, Enum =>
        ParseTools.TryParseEnum(value, true, out e);

    /// <exception cref="ArgumentException">The text names no member.</exception>
    public static T FromString<T>(string value) where T : struct, Enum =>
        FromString(out T member, value) ? member : throw new ArgumentException($"\"{value}\" is no member of {typeof(T).Name}.", nameof(value));
}
