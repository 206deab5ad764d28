using System.Diagnostics.CodeAnalysis;
using System.Globalization;

namespace Tovin.Foundation;

/// <summary>
/// Turns a JSON value into a type. The default stands only for a missing value; one of the wrong kind raises an error,
/// so that an answer that cannot be understood counts as a failed call. Never depends on the user's language.
/// </summary>
public static class ConvertTools
{
    public static short ToInt16(object? oValue, short nDefault = 0) =>
        oValue is null ? nDefault : Convert.ToInt16(oValue, CultureInfo.InvariantCulture);

    public static uint ToUInt32(object? oValue, uint nDefault = 0) =>
        oValue is null ? nDefault : Convert.ToUInt32(oValue, CultureInfo.InvariantCulture);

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

    public static double ToDouble(object? oValue, double fDefault = 0) => oValue switch
    {
        null => fDefault,
        string text => double.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture),
        _ => Convert.ToDouble(oValue, CultureInfo.InvariantCulture),
    };

    /// <summary>An object or array gives the default, too.</summary>
    public static bool ToBool(object? oValue, bool bDefault = false) => oValue switch
    {
        char unit => unit != 0,
        IConvertible and not DateTime => Convert.ToBoolean(oValue, CultureInfo.InvariantCulture),
        _ => bDefault,
    };

    /// <summary>A text of one character, or a character's number. Everything else gives the default.</summary>
    public static char ToChar(object? oValue, char cDefault = '\0')
    {
        try
        {
            return oValue is null ? cDefault : Convert.ToChar(oValue, CultureInfo.InvariantCulture);
        }
        catch (Exception error) when (error is FormatException or InvalidCastException or OverflowException)
        {
            return cDefault;
        }
    }

    /// <summary>A missing value gives the earliest date.</summary>
    public static DateTime ToDateTime(object? oValue) => Convert.ToDateTime(oValue, CultureInfo.InvariantCulture);

    /// <summary>0 for Monday to 6 for Sunday.</summary>
    public static int ToMondayIdx(DayOfWeek day) => ((int)day + 6) % 7;

    /// <summary>An object or array gives the default, too.</summary>
    [return: NotNullIfNotNull(nameof(sDefault))]
    public static string? ToString(object? oValue, string? sDefault = null) =>
        oValue is IConvertible ? Convert.ToString(oValue, CultureInfo.InvariantCulture) ?? sDefault : sDefault;
}
