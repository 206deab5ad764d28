namespace Tovin.Ambiances;

/// <summary>The sounds that are offered for one moment of a countdown, and which of them the user has chosen.</summary>
public sealed class TimerSoundBank(string key, string fileName, int count)
{
    public const int NONE_INDEX = -1;

    public static TimerSoundBank endSounds { get; } = new("timer_end_sound_idx", "timer-end", 4);

    public static TimerSoundBank checkpointSounds { get; } = new("timer_ckpt_sound_idx", "timer-checkpoint", 3);

    private readonly Clip?[] _clips = new Clip?[count];

    public int count => _clips.Length;

    public int chosen
    {
        get => Math.Clamp(PlayerPrefs.GetInt(key), NONE_INDEX, count - 1);
        set
        {
            PlayerPrefs.SetInt(key, value);
            PlayerPrefs.Save();
        }
    }

    /// <summary>None when the user wants no sound.</summary>
    public Clip? chosenClip =>
        chosen == NONE_INDEX ? null : _clips[chosen] ??= new Clip(PackagedFiles.Read($"Sounds/{fileName}-{chosen + 1}.wav"));

    /// <summary>What the source was playing stops.</summary>
    public void PlayChosen(Source source)
    {
        source.clip = chosenClip;
        source.Play();
    }

    /// <summary>Replaces a stored choice that is not on offer by the nearest one that is.</summary>
    public void MendChoice()
    {
        if (PlayerPrefs.GetInt(key) != chosen)
            chosen = chosen;
    }
}
