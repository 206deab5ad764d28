using System.Globalization;
using Tovin.Foundation;

namespace Tovin.Toolbox.Values;

/// <summary>
/// The conversions of <see cref="ConvertTools"/>, telling whether they succeeded. A missing value and an unreadable text
/// give false and the default; a value of the wrong kind or out of range still raises an error.
/// </summary>
public static class TryConvertTools
{
    public static bool ToInt16(object? oValue, out short result, short nDefault = 0) =>
        Try(oValue, value => ConvertTools.ToInt16(value), out result, nDefault);

    public static bool ToInt32(object? oValue, out int result, int nDefault = 0) =>
        Try(oValue, value => ConvertTools.ToInt32(value), out result, nDefault);

    public static bool ToLong(object? oValue, out long result, long nDefault = 0) =>
        Try(oValue, value => ConvertTools.ToLong(value), out result, nDefault);

    public static bool ToUInt32(object? oValue, out uint result, uint nDefault = 0) =>
        Try(oValue, value => ConvertTools.ToUInt32(value), out result, nDefault);

    public static bool ToFloat(object? oValue, out float result, float fDefault = 0) =>
        Try(oValue, value => ConvertTools.ToFloat(value), out result, fDefault);

    public static bool ToDouble(object? oValue, out double result, double fDefault = 0) =>
        Try(oValue, value => ConvertTools.ToDouble(value), out result, fDefault);

    public static bool ToBool(object? oValue, out bool result, bool bDefault = false) =>
        Try(oValue, value => Convert.ToBoolean(value, CultureInfo.InvariantCulture), out result, bDefault);

    public static bool ToDateTime(object? oValue, out DateTime result, DateTime dDefault = default) =>
        Try(oValue, value => ConvertTools.ToDateTime(value), out result, dDefault);

    public static bool ToChar(object? oValue, out char result, char cDefault = '\0') =>
        Try(oValue is string { Length: not 1 } ? null : oValue, Convert.ToChar, out result, cDefault);

    public static bool ToString(object? oValue, out string? result, string? sDefault = null) =>
        Try(oValue, value => Convert.ToString(value, CultureInfo.InvariantCulture), out result, sDefault);

    /// <summary>Every integer reads as a double, so one attempt covers both.</summary>
    public static bool ToDoubleFromNumberOrInt(object? oValue, out double result, double fDefault = 0) => ToDouble(oValue, out result, fDefault);

    public static double ToDoubleFromNumberOrInt(object? oValue, double fDefault = 0) => ToDouble(oValue, out var result) ? result : fDefault;

    private static bool Try<T>(object? value, Func<object, T> convert, out T result, T fallback)
    {
        result = fallback;
        if (value is null)
            return false;
        try
        {
            result = convert(value);
            return true;
        }
        catch (FormatException)
        {
            AppLog.Info($"oValue : {value}");
            return false;
        }
    }
}
