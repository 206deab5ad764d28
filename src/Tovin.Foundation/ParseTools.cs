using System.Globalization;

namespace Tovin.Foundation;

/// <summary>Reads texts without ever failing.</summary>
public static class ParseTools
{
    public static int ParseIntSafe(string? sValue, int nDefault = 0) =>
        int.TryParse(sValue, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : nDefault;

    /// <summary>Finds a member by its exact name or by its number.</summary>
    public static bool TryParseEnum<T>(string? sEnum, out T result) where T : struct, Enum =>
        TryParseEnum(sEnum, false, out result);

    internal static bool TryParseEnum<T>(string? sEnum, bool ignoreCase, out T result) where T : struct, Enum
    {
        // A number that no member has would be an index outside every table.
        if (Enum.TryParse(sEnum, ignoreCase, out result) && Enum.IsDefined(result))
            return true;
        result = default;
        return false;
    }
}
