namespace Tovin.Ambiances;

/// <summary>What the user has set for one detector. The detector reads it here, so a change holds at once and after a restart.</summary>
public sealed class DetectionSettings(string prefix)
{
    public const int PERIOD_DEFAULT = 2;
    public const int DURATION_DEFAULT = 6;

    /// <summary>From 1 to 10; stored in tens.</summary>
    public int sensitivity
    {
        get => ToLevel(Get("sensibility", 50) / 10.0);
        set => Set("sensibility", value * 10);
    }

    /// <summary>From 1 to 10. A larger stored value is of the former scale, which went to 100.</summary>
    public int threshold
    {
        get => Get("threshold", 50) is var stored && stored <= 10 ? Math.Max(1, stored) : ToLevel(stored / 9.0);
        set => Set("threshold", value);
    }

    /// <summary>The part of the gauge from which on it is too loud or too bright.</summary>
    public float ratioThreshold => threshold * 0.09f;

    /// <summary>Over how many minutes the time is added up.</summary>
    public int period
    {
        get => Math.Clamp(Get("period", PERIOD_DEFAULT), 1, 10);
        set => Set("period", value);
    }

    /// <summary>How many tens of seconds raise the alert; never more than the period holds.</summary>
    public int duration
    {
        get => Math.Clamp(Get("duration", DURATION_DEFAULT), 1, period * 6);
        set => Set("duration", value);
    }

    private static int ToLevel(double value) => (int)Math.Clamp(Math.Round(value), 1, 10);

    private int Get(string name, int usual) => PlayerPrefs.GetInt($"{prefix}_{name}", usual);

    private void Set(string name, int value)
    {
        PlayerPrefs.SetInt($"{prefix}_{name}", value);
        PlayerPrefsExt.SetDirty();
    }
}
