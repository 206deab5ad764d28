/*
 * Converts lists of loosely typed JSON values into arrays, vectors, quaternions and colours, and a
 * colour back into a list. An overload that takes a dictionary and key fetches the list with
 * GetValueList and hands it to the overload that takes a list, so both follow the same rules.
 * Plain arrays convert each element through ConvertTools or ParseTools and may have any length,
 * while the fixed-size types go through FirstFloats, which checks the length first.
 */
using System.Numerics;

namespace Tovin.Foundation;

// JSON arrays as typed arrays, vectors and colours. Each is null when there is no array, or too short a one.
public static partial class DicTools
{
    public static int[]? GetValueListAsIntArray(Dictionary<string, object?>? dic, string sKey) =>
        GetValueListAsIntArray(GetValueList(dic, sKey));

    /// <summary>
    /// An empty list gives an empty array, not null. A null element becomes 0, and a fraction
    /// rounds to the nearest even number at a half: 2.5 gives 2, 3.5 gives 4.
    /// </summary>
    public static int[]? GetValueListAsIntArray(List<object?>? list) =>
        list?.Select(element => ConvertTools.ToInt32(element)).ToArray();

    public static float[]? GetValueListAsFloatArray(Dictionary<string, object?>? dic, string sKey) =>
        GetValueListAsFloatArray(GetValueList(dic, sKey));

    public static float[]? GetValueListAsFloatArray(List<object?>? list) =>
        list?.Select(element => ConvertTools.ToFloat(element)).ToArray();

    public static bool[]? GetValueListAsBoolArray(Dictionary<string, object?>? dic, string sKey) =>
        GetValueListAsBoolArray(GetValueList(dic, sKey));

    /// <summary>
    /// Null, an object or an array becomes false and a number other than 0 true, but a text other
    /// than "true" or "false" raises an error.
    /// </summary>
    public static bool[]? GetValueListAsBoolArray(List<object?>? list) =>
        list?.Select(element => ConvertTools.ToBool(element)).ToArray();

    public static string?[]? GetValueListAsStringArray(Dictionary<string, object?>? dic, string sKey) =>
        GetValueListAsStringArray(GetValueList(dic, sKey));

    /// <summary>Null elements stay null.</summary>
    public static string?[]? GetValueListAsStringArray(List<object?>? list) =>
        list?.Select(element => ConvertTools.ToString(element)).ToArray();

    public static T[]? GetValueListAsEnumArray<T>(Dictionary<string, object?>? dic, string sKey) where T : struct, Enum =>
        GetValueListAsEnumArray<T>(GetValueList(dic, sKey));

    /// <summary>A text that names no member gives the zero value; an element that is no text raises an error.</summary>
    public static T[]? GetValueListAsEnumArray<T>(List<object?>? list) where T : struct, Enum =>
        list?.Select(element => ParseTools.ParseEnumSafe<T>((string?)element)).ToArray();

    public static Vector2? GetValueListAsVector2(Dictionary<string, object?>? dic, string sKey) =>
        GetValueListAsVector2(GetValueList(dic, sKey));

    public static Vector2? GetValueListAsVector2(List<object?>? list) =>
        FirstFloats(list, 2) is { } parts ? new Vector2(parts) : null;

    public static Vector3? GetValueListAsVector3(Dictionary<string, object?>? dic, string sKey) =>
        GetValueListAsVector3(GetValueList(dic, sKey));

    public static Vector3? GetValueListAsVector3(List<object?>? list) =>
        FirstFloats(list, 3) is { } parts ? new Vector3(parts) : null;

    public static Quaternion? GetValueListAsQuaternion(Dictionary<string, object?>? dic, string sKey) =>
        GetValueListAsQuaternion(GetValueList(dic, sKey));

    /// <summary>
    /// The list pattern needs exactly four elements, which FirstFloats guarantees by cutting off
    /// the rest.
    /// </summary>
    public static Quaternion? GetValueListAsQuaternion(List<object?>? list) =>
        FirstFloats(list, 4) is [var x, var y, var z, var w] ? new Quaternion(x, y, z, w) : null;

    public static Vector4? GetValueListAsColor(Dictionary<string, object?>? dic, string sKey) =>
        GetValueListAsColor(GetValueList(dic, sKey));

    /// <summary>Red, green, blue and opacity, as exact as they were written.</summary>
    public static Vector4? GetValueListAsColor(List<object?>? list) =>
        FirstFloats(list, 4) is { } parts ? new Vector4(parts) : null;

    /// <summary>
    /// The default replaces only a missing or short array; an element that is no number still
    /// raises an error.
    /// </summary>
    public static Vector4 GetValueListAsColor(Dictionary<string, object?>? dic, string sKey, Vector4 defaultColor) =>
        GetValueListAsColor(dic, sKey) ?? defaultColor;

    public static Vector4 GetValueListAsColor(List<object?>? list, Vector4 defaultColor) => GetValueListAsColor(list) ?? defaultColor;

    /// <summary>
    /// Keeps the order that GetValueListAsColor reads, so a colour survives the round trip
    /// unchanged.
    /// </summary>
    public static List<object?> GetColorAsValueList(Vector4 color) => [color.X, color.Y, color.Z, color.W];

    /// <summary>
    /// Cuts before it converts, so surplus elements cannot raise an error: with a count of 4, [1,
    /// 2, 3, 4, "x"] gives 1 to 4, and [1, 2, 3] gives null. For a null list the comparison is
    /// false.
    /// </summary>
    private static float[]? FirstFloats(List<object?>? list, int count) =>
        list?.Count >= count ? GetValueListAsFloatArray(list[..count]) : null;
}
