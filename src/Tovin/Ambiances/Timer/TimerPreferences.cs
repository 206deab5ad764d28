using Avalonia.Media;

namespace Tovin.Ambiances;

/// <summary>How the user likes the dial, and the durations that he or she started last.</summary>
public static class TimerPreferences
{
    private const int LAST_DURATIONS_MAX = 5;
    private const string DirectionKey = "timer_fill_cw";
    private const string ColorKey = "timer_color";
    private const string HistoryKey = "timer_last_durs";
    private const string LegacySoundKey = "timer_sound";

    public static bool fillClockwise
    {
        get => PlayerPrefs.GetString(DirectionKey, "1") == "1";
        set => Store(DirectionKey, value ? "1" : "0");
    }

    /// <summary>None while the dial has the colour of the skin.</summary>
    public static Color? color => UtilsColor.HexaToColor(PlayerPrefs.GetString(ColorKey), out var stored) ? stored : null;

    /// <summary>In seconds, the newest first.</summary>
    public static List<int> lastDurations =>
    [
        .. (DicTools.GetValue(JSON.Deserialize(PlayerPrefs.GetString(HistoryKey, "{}")) as Dictionary<string, object?> ?? [], "durations") as List<object?> ?? [])
            .Where(value => value is long or int or double or float).Select(value => Convert.ToDouble(value))
            .Where(seconds => seconds is > 0 and <= Countdown.FullSeconds && double.IsInteger(seconds))
            .Select(seconds => (int)seconds).Take(LAST_DURATIONS_MAX),
    ];

    /// <summary>Lets the user choose the dial's colour, and keeps it.</summary>
    public static void PickColor(Action onPicked)
    {
        var picker = Shell.current!.popups.OpenPopup<PopupColorPicker>();
        picker.InitColor(color ?? VisualTimer.skinColor);
        picker.onColorChanged += picked =>
        {
            Store(ColorKey, UtilsColor.ToHTML(picked));
            onPicked();
        };
    }

    public static void PushDuration(float duration)
    {
        var seconds = (int)Math.Round(duration);
        if (seconds <= 0)
            return;
        var durations = lastDurations.Prepend(seconds).Distinct().Take(LAST_DURATIONS_MAX).Cast<object?>().ToList();
        Store(HistoryKey, JSON.Serialize(new Dictionary<string, object?> { ["durations"] = durations }));
    }

    /// <summary>Earlier versions had one switch for all sounds of the timer.</summary>
    public static void Migrate()
    {
        if (!PlayerPrefs.HasKey(LegacySoundKey))
            return;
        if (PlayerPrefs.GetString(LegacySoundKey, "1") == "0")
            TimerSoundBank.endSounds.chosen = TimerSoundBank.checkpointSounds.chosen = TimerSoundBank.NONE_INDEX;
        PlayerPrefs.DeleteKey(LegacySoundKey);
        PlayerPrefs.Save();
    }

    private static void Store(string key, string value)
    {
        PlayerPrefs.SetString(key, value);
        PlayerPrefs.Save();
    }
}
