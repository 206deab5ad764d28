using System.Diagnostics.CodeAnalysis;

namespace Tovin.Foundation;

/// <summary>
/// Reads one member of a JSON object as a type. The default stands for a missing object, a missing member and null;
/// for values of the wrong kind see <see cref="ConvertTools"/>.
/// </summary>
public static class DicTools
{
    public static object? GetValue(Dictionary<string, object?>? dic, string sKey) => dic?.GetValueOrDefault(sKey);

    [return: NotNullIfNotNull(nameof(sDefault))]
    public static string? GetValueString(Dictionary<string, object?>? dic, string sKey, string? sDefault = null) =>
        ConvertTools.ToString(GetValue(dic, sKey), sDefault);

    public static int GetValueInt32(Dictionary<string, object?>? dic, string sKey, int nDefault = 0) =>
        ConvertTools.ToInt32(GetValue(dic, sKey), nDefault);

    public static long GetValueLong(Dictionary<string, object?>? dic, string sKey, long nDefault = 0) =>
        ConvertTools.ToLong(GetValue(dic, sKey), nDefault);

    public static float GetValueFloat(Dictionary<string, object?>? dic, string sKey, float fDefault = 0) =>
        ConvertTools.ToFloat(GetValue(dic, sKey), fDefault);

    public static bool GetValueBool(Dictionary<string, object?>? dic, string sKey, bool bDefault = false) =>
        ConvertTools.ToBool(GetValue(dic, sKey), bDefault);

    /// <summary>The member of the enumeration that the text names, else the default.</summary>
    public static T GetValueStringAsEnum<T>(Dictionary<string, object?>? dic, string sKey, T eDefault) where T : struct, Enum =>
        ParseTools.TryParseEnum<T>(GetValueString(dic, sKey), out var member) ? member : eDefault;

    /// <summary>The member when it is a JSON array, else null.</summary>
    public static List<object?>? GetValueList(Dictionary<string, object?>? dic, string sKey) =>
        GetValue(dic, sKey) as List<object?>;

    /// <summary>The member when it is a JSON object, else null.</summary>
    public static Dictionary<string, object?>? GetValueDictionary(Dictionary<string, object?>? dic, string sKey) =>
        GetValue(dic, sKey) as Dictionary<string, object?>;

    /// <summary>The texts of a JSON array, null elements staying null; null when the member is no array.</summary>
    public static string?[]? GetValueListAsStringArray(Dictionary<string, object?>? dic, string sKey) =>
        GetValueList(dic, sKey)?.Select(element => ConvertTools.ToString(element)).ToArray();
}
