using System.Diagnostics.CodeAnalysis;

namespace Tovin.Foundation;

/// <summary>
/// Reads one member of a JSON object as a type. The default stands for a missing object, a missing member and null;
/// for values of the wrong kind see <see cref="ConvertTools"/>.
/// </summary>
public static partial class DicTools
{
    public static object? GetValue(Dictionary<string, object?>? dic, string sKey) => dic?.GetValueOrDefault(sKey);

    [return: NotNullIfNotNull(nameof(sDefault))]
    public static string? GetValueString(Dictionary<string, object?>? dic, string sKey, string? sDefault = null) =>
        ConvertTools.ToString(GetValue(dic, sKey), sDefault);

    public static short GetValueInt16(Dictionary<string, object?>? dic, string sKey, short nDefault = 0) =>
        ConvertTools.ToInt16(GetValue(dic, sKey), nDefault);

    public static uint GetValueUInt32(Dictionary<string, object?>? dic, string sKey, uint nDefault = 0) =>
        ConvertTools.ToUInt32(GetValue(dic, sKey), nDefault);

    public static int GetValueInt32(Dictionary<string, object?>? dic, string sKey, int nDefault = 0) =>
        ConvertTools.ToInt32(GetValue(dic, sKey), nDefault);

    public static long GetValueLong(Dictionary<string, object?>? dic, string sKey, long nDefault = 0) =>
        ConvertTools.ToLong(GetValue(dic, sKey), nDefault);

    public static float GetValueFloat(Dictionary<string, object?>? dic, string sKey, float fDefault = 0) =>
        ConvertTools.ToFloat(GetValue(dic, sKey), fDefault);

    public static double GetValueDouble(Dictionary<string, object?>? dic, string sKey, double fDefault = 0) =>
        ConvertTools.ToDouble(GetValue(dic, sKey), fDefault);

    public static char GetValueChar(Dictionary<string, object?>? dic, string sKey, char cDefault = '\0') =>
        ConvertTools.ToChar(GetValue(dic, sKey), cDefault);

    public static bool GetValueBool(Dictionary<string, object?>? dic, string sKey, bool bDefault = false) =>
        ConvertTools.ToBool(GetValue(dic, sKey), bDefault);

    /// <summary>The member of the enumeration that the text names, else the default.</summary>
    public static T GetValueStringAsEnum<T>(Dictionary<string, object?>? dic, string sKey, T eDefault) where T : struct, Enum =>
        GetValueStringAsEnum(GetValueString(dic, sKey), eDefault);

    public static T GetValueStringAsEnum<T>(string? value, T eDefault) where T : struct, Enum => ParseTools.ParseEnumSafe(value, eDefault);

    /// <summary>The text as it stands, whether or not it names a member.</summary>
    public static string? GetValueStringAsEnum<T>(Dictionary<string, object?>? dic, string sKey, string? sDefault = null) where T : struct, Enum =>
        GetValueString(dic, sKey, sDefault);

    /// <summary>The member when it is a JSON array, else null.</summary>
    public static List<object?>? GetValueList(Dictionary<string, object?>? dic, string sKey) =>
        GetValue(dic, sKey) as List<object?>;

    /// <summary>The member when it is a JSON object, else null.</summary>
    public static Dictionary<string, object?>? GetValueDictionary(Dictionary<string, object?>? dic, string sKey) =>
        GetValue(dic, sKey) as Dictionary<string, object?>;
}
