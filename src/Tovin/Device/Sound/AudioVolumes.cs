namespace Tovin.Device;

/// <summary>How loud each kind of sound is, as the user has set it.</summary>
public static class AudioVolumes
{
    public enum Channel
    {
        Sfx = 0,
        Alerts = 1,
        Ambiance = 2,
        Voice = 3,
        Notifications = 4,
        Timer = 5,
        DetectionNoise = 6,
        DetectionLight = 7,
    }

    public static Signal<(Channel channel, float volume)> onChanged { get; } = new();

    /// <summary>From 0 to 1.</summary>
    public static float Get(Channel channel) => Math.Clamp(PlayerPrefs.GetFloat(GetKey(channel), 1), 0, 1);

    public static void Set(Channel channel, float volume)
    {
        volume = Math.Clamp(volume, 0, 1);
        PlayerPrefs.SetFloat(GetKey(channel), volume);
        PlayerPrefsExt.SetDirty();
        onChanged.Raise((channel, volume));
    }

    /// <summary>Ears hear in ratios: half the way down the slider is a tenth of the amplitude, its end is silence.</summary>
    public static float ToAmplitude(float volume)
    {
        volume = Math.Clamp(volume, 0, 1);
        return volume < 0.01f ? 0 : MathF.Pow(10, (40 * volume - 40) / 20);
    }

    /// <summary>Lets a source follow a channel from now on. The first channel stays.</summary>
    public static void Bind(Source? source, Channel channel)
    {
        if (source == null || source.channel != null)
            return;
        source.channel = channel;
        source.ApplyVolume();
    }

    /// <summary>Sets a source's volume once, by a channel that it does not follow.</summary>
    public static void Apply(Source? source, Channel channel, float baseVolume)
    {
        if (source != null)
            source.volume = Math.Clamp(baseVolume, 0, 1) * ToAmplitude(Get(channel));
    }

    private static string GetKey(Channel channel) => "Volume_" + channel;
}
