/*
 * Keeps the ids of hidden documents in PlayerPrefs, as one string per section, joined by SEPARATOR
 * under KEY_PREFIX plus the section. Nothing is cached, so a query reads and splits the string
 * again. Hide, Unhide and Reconcile write the whole list back through Save, and only when it
 * changes.
 */
namespace Tovin.Documents;

/// <summary>Which campus documents are hidden on this computer, by section.</summary>
public static class CampusInfosHideList
{
    public const string SECTION_WEBADMIN = "webadmin";
    public const string SECTION_BUILD = "build";
    public const string KEY_PREFIX = "CampusInfosHideList.";
    /// <summary>
    /// Ids must not contain it: "a|b" would be read back as two ids.
    /// </summary>
    public const char SEPARATOR = '|';

    public static List<string> GetHidden(string section) =>
        PlayerPrefs.GetString(KEY_PREFIX + section) is { Length: > 0 } ids ? [.. ids.Split(SEPARATOR)] : [];

    public static bool IsHidden(string section, string? id) => !string.IsNullOrEmpty(id) && GetHidden(section).Contains(id);

    public static int CountHidden(string section) => GetHidden(section).Count;

    public static void Hide(string section, string? id)
    {
        if (!string.IsNullOrEmpty(id) && !IsHidden(section, id))
            Save(section, [.. GetHidden(section), id]);
    }

    public static void Unhide(string section, string? id)
    {
        if (IsHidden(section, id))
            Save(section, GetHidden(section).Where(hidden => hidden != id));
    }

    public static void UnhideAll(string section)
    {
        PlayerPrefs.DeleteKey(KEY_PREFIX + section);
        PlayerPrefs.Save();
    }

    /// <summary>Forgets what no longer exists.</summary>
    public static void Reconcile(string section, IEnumerable<string?> currentIds)
    {
        // An empty currentIds removes every hidden id, so the section's documents must be known
        // before this is called.
        var hidden = GetHidden(section);
        if (hidden.RemoveAll(id => !currentIds.Contains(id)) > 0)
            Save(section, hidden);
    }

    private static void Save(string section, IEnumerable<string> ids)
    {
        PlayerPrefs.SetString(KEY_PREFIX + section, string.Join(SEPARATOR, ids));
        PlayerPrefs.Save();
    }
}
