using System.Globalization;

namespace Tovin.Foundation;

/// <summary>Reads texts without ever failing.</summary>
public static class ParseTools
{
    public const NumberStyles floatingPointStyles = NumberStyles.Float | NumberStyles.AllowThousands;

    public static int ParseIntSafe(string? sValue, int nDefault = 0) =>
        int.TryParse(sValue, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : nDefault;

    public static uint ParseUIntSafe(string? sValue, uint nDefault = 0) =>
        uint.TryParse(sValue, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : nDefault;

    public static long ParseLongSafe(string? sValue, long nDefault = 0) =>
        long.TryParse(sValue, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) ? number : nDefault;

    public static double ParseDoubleSafe(string? sValue, double fDefault = 0) =>
        double.TryParse(sValue, floatingPointStyles, CultureInfo.InvariantCulture, out var number) ? number : fDefault;

    /// <param name="bUseCulture">Reads the number as the user writes it.</param>
    public static float ParseFloatSafe(string? sValue, float fDefault = 0, bool bUseCulture = false) =>
        float.TryParse(sValue, floatingPointStyles, bUseCulture ? Region.current : CultureInfo.InvariantCulture, out var number)
            ? number
            : fDefault;

    /// <summary>Reads "1", "0", and "true" and "false" in any letter case.</summary>
    public static bool ParseBoolSafe(string? sValue, bool bDefault = false) => sValue switch
    {
        "0" => false,
        "1" => true,
        _ => bool.TryParse(sValue, out var flag) ? flag : bDefault,
    };

    public static T ParseEnumSafe<T>(string? sEnum, T eDefault = default) where T : struct, Enum =>
        TryParseEnum(sEnum, false, out T member) ? member : eDefault;

    public static T ParseEnumSafeNoCase<T>(string? sEnum, T eDefault = default) where T : struct, Enum =>
        TryParseEnum(sEnum, true, out T member) ? member : eDefault;

    /// <summary>Finds a member by its exact name or by its number; flags may be joined with commas.</summary>
    public static bool TryParseEnum<T>(string? sEnum, out T result) where T : struct, Enum =>
        TryParseEnum(sEnum, false, out result);

    internal static bool TryParseEnum<T>(string? sEnum, bool ignoreCase, out T result) where T : struct, Enum
    {
        // A number that no member has would be an index outside every table.
        if (Enum.TryParse(sEnum, ignoreCase, out result) && (Enum.IsDefined(result) || IsMadeOfFlags(result)))
            return true;
        result = default;
        return false;
    }

    /// <summary>The platform writes flags that all have a name as a list, and any other value as a number.</summary>
    private static bool IsMadeOfFlags(Enum value) => value.ToString().Contains(',');
}
