namespace Tovin.Foundation;

/// <summary>Finds members of enumerations by name, whatever the letter case.</summary>
public static class UtilsEnum
{
    public static bool FromString<T>(out T e, string? value) where T : struct, Enum =>
        ParseTools.TryParseEnum(value, true, out e);
}
