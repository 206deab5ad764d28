/*
 * Turns the server's nested record of a school into get-only properties, filled once at
 * construction; UserData makes one only when its record has an establishment. Both campus lists
 * are built separately, so a chosen campus is a different object from its counterpart in the full
 * list: match them by id, not by reference.
 */
namespace Tovin.Accounts;

/// <summary>A university or school, with the campuses that the user chose.</summary>
public sealed class UserEstablishment(Dictionary<string, object?>? data = null)
{
    public int id { get; } = DicTools.GetValueInt32(data, "id");

    public string? name { get; } = DicTools.GetValueString(data, "name");

    public string? slug { get; } = DicTools.GetValueString(data, "slug");

    public string? city { get; } = DicTools.GetValueString(data, "city");

    public List<UserCampus> campuses { get; } = ReadCampuses(data, "campuses");

    public List<UserCampus> campusesSelected { get; } = ReadCampuses(data, "campuses_selected");

    /// <summary>
    /// A missing list becomes an empty one, and entries that are not objects are dropped.
    /// </summary>
    private static List<UserCampus> ReadCampuses(Dictionary<string, object?>? data, string key) =>
        [.. (DicTools.GetValueList(data, key) ?? []).OfType<Dictionary<string, object?>>().Select(campus => new UserCampus(campus))];
}

/// <summary>One site of an establishment.</summary>
public sealed class UserCampus(Dictionary<string, object?>? data = null)
{
    public int id { get; } = DicTools.GetValueInt32(data, "id");

    public string? name { get; } = DicTools.GetValueString(data, "name");

    public string? city { get; } = DicTools.GetValueString(data, "city");
}
