using Avalonia.Media;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Social;

/// <summary>Which badges stand beside a person's name: categories, emergency contact, role of the account.</summary>
public static class RoleBadge
{
    public const SkinColorDefinitions SKIN_RELATIONSHIP = SkinColorDefinitions.Palette2_300;
    public const SkinColorDefinitions SKIN_ACCOUNT_ROLE = SkinColorDefinitions.Palette1_400;

    public const string ROLE_SUPER_ADMIN = "super_admin";
    public const string ROLE_ADMIN = "admin";
    public const string ROLE_TEACHER = "teacher";
    public const string ROLE_STAFF = "staff";

    public static readonly Color INK_DARK = Color.FromRgb(8, 18, 26);

    private const string AdminKey = "RoleBadge_Admin";

    /// <summary>The text id of the highest role; a student has none.</summary>
    public static string? LocKey(IReadOnlyCollection<string?>? roles) => roles switch
    {
        null => null,
        _ when roles.Contains(ROLE_SUPER_ADMIN) || roles.Contains(ROLE_ADMIN) => AdminKey,
        _ when roles.Contains(ROLE_TEACHER) => "RoleBadge_Enseignant",
        _ when roles.Contains(ROLE_STAFF) => "RoleBadge_Staff",
        _ => null,
    };

    public static string? Label(IReadOnlyCollection<string?>? roles) => LocKey(roles) is { } id ? L.Get(id) : null;

    /// <summary>The text id of a type of emergency contact; none for other links.</summary>
    public static string? TypeLocKey(string? type) => type switch
    {
        Relationship.TYPE_TUTOR => "RoleBadge_Tuteur",
        Relationship.TYPE_CAREGIVER => "RoleBadge_Aidant",
        Relationship.TYPE_REFERENT => "RoleBadge_Referent",
        _ => null,
    };

    public static string? CategoryLabel(ContactCategory? category) => category?.DisplayName;

    public static Color? CategoryColor(ContactCategory? category) =>
        string.IsNullOrEmpty(category?.Color) ? null : UtilsColor.FromHTML(category.Color, Colors.White);

    /// <summary>The badges of one link in their order, without those that the user has switched off.</summary>
    public static IEnumerable<Badge> Badges(string? type, IReadOnlyCollection<string?>? roles, IEnumerable<int>? categoryIds)
    {
        foreach (var category in (categoryIds ?? []).Select(ContactCategoryCache.ById))
        {
            if (category is { ShowBadge: true, IsAssignable: true } && CategoryLabel(category) is { Length: > 0 } label)
                yield return new Badge(label, SKIN_RELATIONSHIP, CategoryColor(category));
        }
        if (TypeLocKey(type) != null && ContactCategoryCache.ByKind(ContactCategory.KIND_EMERGENCY) is var emergency and not { ShowBadge: false })
            yield return new Badge(L.Get("MenuContacts_Tab_Urgences"), SKIN_RELATIONSHIP, CategoryColor(emergency));
        var role = LocKey(roles);
        if (role == AdminKey && BadgeSettings.AdminShown)
            yield return new Badge(L.Get(role), SKIN_ACCOUNT_ROLE, BadgeSettings.AdminColorHex != "" ? BadgeSettings.AdminColor : null);
        else if (role is not (null or AdminKey))
            yield return new Badge(L.Get(role), SKIN_ACCOUNT_ROLE);
    }

    /// <summary>Dark or white, whichever has the greater contrast to the ground.</summary>
    public static Color InkOn(Color background)
    {
        var light = background.Luminance() + 0.05;
        return light / (INK_DARK.Luminance() + 0.05) >= 1.05 / light ? INK_DARK : Colors.White;
    }

    /// <summary>A text on the colour that the user chose, or else on one of the skin.</summary>
    public readonly record struct Badge(string Label, SkinColorDefinitions Skin, Color? Color = null);
}
