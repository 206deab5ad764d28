/*
 * Lets the administrators' badge stand among the contact categories, although its colour and
 * visibility live in PlayerPrefs and not on the server. AdminBadgeCategory reads both through
 * BadgeSettings at each access, so the single instance never holds an outdated value.
 */
using Avalonia.Media;

namespace Tovin.Social;

/// <summary>The badge of administrators, listed as if it were one more category.</summary>
public sealed class AdminBadgeCategory : ISocialCategory
{
    public const string KIND = "local:admin";

    private AdminBadgeCategory()
    {
    }

    public static AdminBadgeCategory Instance { get; } = new();

    /// <summary>
    /// With 0 the row gets no arrows and the entry is left out of the order sent to the server.
    /// </summary>
    public int Id => 0;

    public string Name => L.Get("RoleBadge_Admin");

    public string DisplayName => Name;

    public string Kind => KIND;

    public int Count => 0;

    /// <summary>
    /// Keeps the delete button hidden and the name locked in the editor.
    /// </summary>
    public bool IsSystem => true;

    public bool IsAll => false;

    public string Color => BadgeSettings.AdminColorHex;

    public bool ShowBadge => BadgeSettings.AdminShown;

    public static void Save(string colorHex, bool showBadge) => (BadgeSettings.AdminColorHex, BadgeSettings.AdminShown) = (colorHex, showBadge);
}

/// <summary>How the badge of administrators looks on this computer, whoever is signed in.</summary>
public static class BadgeSettings
{
    public const string PREF_ADMIN_COLOR = "badge.admin.color";
    public const string PREF_ADMIN_SHOW = "badge.admin.show";

    public static readonly Color ADMIN_DEFAULT_COLOR = Color.FromRgb(0x5B, 0x72, 0xD8);

    /// <summary>Empty until a colour has been chosen.</summary>
    public static string AdminColorHex
    {
        get => PlayerPrefs.GetString(PREF_ADMIN_COLOR);
        set
        {
            PlayerPrefs.SetString(PREF_ADMIN_COLOR, value);
            PlayerPrefs.Save();
        }
    }

    public static bool AdminShown
    {
        // Shown until it is switched off, since a missing entry reads as 1.
        get => PlayerPrefs.GetInt(PREF_ADMIN_SHOW, 1) != 0;
        set
        {
            PlayerPrefs.SetInt(PREF_ADMIN_SHOW, value ? 1 : 0);
            PlayerPrefs.Save();
        }
    }

    /// <summary>
    /// Falls back to the default while no colour is stored.
    /// </summary>
    public static Color AdminColor => UtilsColor.FromHTML(AdminColorHex, ADMIN_DEFAULT_COLOR);
}
