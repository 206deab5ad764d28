namespace Tovin.Ui;

/// <summary>Which skin is on: the one the user chose, light or dark by the rule the user chose.</summary>
public static class SkinAutoManager
{
    private const string SkinKey = "ui_skin";
    private const string ModeKey = "auto_skin_mode";
    private const string ManualDarkKey = "manual_dark_mode";
    private const int NightHour = 20;
    private const int DayHour = 8;

    /// <summary>What decides between light and dark.</summary>
    public enum AutoMode
    {
        None = 0,
        SystemDark = 1,
        TimeBased = 2,
    }

    /// <summary>The id of the chosen skin, empty while the user has chosen none.</summary>
    public static string savedSkinId => PlayerPrefs.GetString(SkinKey);

    /// <summary>The server may switch the choice off. Until it has answered the choice counts: a start at night must not begin with a bright window.</summary>
    public static bool isChoiceAllowed { get; set; } = true;

    /// <summary>The skin being tried out; the change from day to night must not take it away.</summary>
    internal static string? triedSkinId { get; set; }

    /// <summary>Saved at once: whoever chose and closes the program must find the choice again.</summary>
    public static void SaveSkinId(string id) => Save(SkinKey, id);

    public static AutoMode GetAutoMode() => PlayerPrefs.GetString(ModeKey, "system") switch
    {
        "system" => AutoMode.SystemDark,
        "time" => AutoMode.TimeBased,
        _ => AutoMode.None,
    };

    public static void SetAutoMode(AutoMode mode) => Save(ModeKey, mode switch
    {
        AutoMode.SystemDark => "system",
        AutoMode.TimeBased => "time",
        _ => "none",
    });

    public static bool GetManualDarkMode() => PlayerPrefs.GetString(ManualDarkKey, "0") == "1";

    public static void SetManualDarkMode(bool isDark) => Save(ManualDarkKey, isDark ? "1" : "0");

    public static bool ShouldUseDarkMode() => ShouldUseDarkMode(GetAutoMode(), NightHour, DayHour);

    public static bool ShouldUseDarkMode(AutoMode mode, int nightHour, int dayHour) => mode switch
    {
        AutoMode.SystemDark => SystemSettings.isDark,
        AutoMode.TimeBased => Clock.Now.Hour >= nightHour || Clock.Now.Hour < dayHour,
        _ => GetManualDarkMode(),
    };

    /// <summary>The skin of an id, or the first one, in its dark variant when it is wanted and there is one.</summary>
    public static UISkinModel? ResolveSkin(SkinListAssets skinList, string preferredId, bool useDark)
    {
        var entry = skinList.GetEntryById(preferredId) ?? skinList.skins.FirstOrDefault();
        return useDark && entry != null && skinList.GetEntryById(entry.darkVariantId) is { } dark ? dark.model : entry?.model;
    }

    /// <summary>Puts the user's skin on, or the usual one when the server switches the choice off.</summary>
    public static void ApplyUserSkin()
    {
        var skins = SkinListAssets.packaged;
        var model = skins.defaultEntry.model;
        if (isChoiceAllowed)
            model = ResolveSkin(skins, triedSkinId ?? savedSkinId, ShouldUseDarkMode()) ?? model;
        if (UISkinManager.currentModel != model)
            UISkinManager.currentModel = model;
    }

    /// <summary>The system's colours or the time may have changed.</summary>
    public static void RefreshAutoSkin()
    {
        if (GetAutoMode() != AutoMode.None)
            ApplyUserSkin();
    }

    private static void Save(string key, string value)
    {
        PlayerPrefs.SetString(key, value);
        PlayerPrefs.Save();
    }
}
