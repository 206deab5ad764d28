using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Tovin.Foundation;

/// <summary>
/// Turns a JSON value into a type. The default stands only for a missing value; one of the wrong kind raises an error,
/// so that an answer that cannot be understood counts as a failed call. Never depends on the user's language.
/// </summary>
public static class ConvertTools
{
    public static int ToInt32(object? oValue, int nDefault = 0) =>
        oValue is null ? nDefault : Convert.ToInt32(oValue, CultureInfo.InvariantCulture);

    public static long ToLong(object? oValue, long nDefault = 0) =>
        oValue is null ? nDefault : Convert.ToInt64(oValue, CultureInfo.InvariantCulture);

    public static float ToFloat(object? oValue, float fDefault = 0) => oValue switch
    {
        null => fDefault,
        // Without thousands separators: "1,5" must not become 15.
        string text => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture),
        _ => Convert.ToSingle(oValue, CultureInfo.InvariantCulture),
    };

    /// <summary>An object or array gives the default, too.</summary>
    public static bool ToBool(object? oValue, bool bDefault = false) =>
        oValue is IConvertible ? Convert.ToBoolean(oValue, CultureInfo.InvariantCulture) : bDefault;

    /// <summary>An object or array gives the default, too.</summary>
    [return: NotNullIfNotNull(nameof(sDefault))]
    public static string? ToString(object? oValue, string? sDefault = null) =>
        oValue is IConvertible ? Convert.ToString(oValue, CultureInfo.InvariantCulture) ?? sDefault : sDefault;
}
