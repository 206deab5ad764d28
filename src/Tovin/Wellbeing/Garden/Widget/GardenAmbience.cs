/*
 * Works out the volumes of two looping sources from three inputs: the levels that Follow derives
 * from the garden, the amplitude of the ambiance channel, and isHeard. A change to one of them
 * ends in Update, which computes both volumes anew, so the inputs may arrive in any order. As
 * isHeard starts out false, nothing plays until the owner sets it.
 */
namespace Tovin.Wellbeing;

/// <summary>The garden's sounds: the greener and livelier, the more birds; the stronger the fountain, the more water.</summary>
public sealed class GardenAmbience
{
    private const float Inaudible = 0.001f;
    private const float BirdsWithoutAnimals = 0.6f;

    /// <summary>
    /// Read here because the listener in the constructor only tells of later changes.
    /// </summary>
    private float _ambientVolume01 = AudioVolumes.ToAmplitude(AudioVolumes.Get(AudioVolumes.Channel.Ambiance));
    private float _birdsLevel;
    private float _fountainLevel;

    public GardenAmbience(Lifetime lifetime)
    {
        birds = new Source(lifetime.closing) { loop = true };
        fountain = new Source(lifetime.closing) { loop = true };
        AudioVolumes.onChanged.Listen(lifetime, change =>
        {
            if (change.channel == AudioVolumes.Channel.Ambiance)
                ApplyAmbientVolume(change.volume);
        });
    }

    public Source birds { get; }

    public Source fountain { get; }

    /// <summary>Silent while this is false.</summary>
    public bool isHeard
    {
        get;
        set
        {
            field = value;
            Update();
        }
    }

    /// <param name="animalShare">The part of all animals that live in the garden.</param>
    public void Follow(int stage, float animalShare, int fountainFlow)
    {
        // Stage 1 has no birds, and the last stage has them in full. Animals scale that from 0.6
        // with none to 1 with all: half of them give 0.8.
        _birdsLevel = (stage - 1f) / (GardenStage.Last - 1) * float.Lerp(BirdsWithoutAnimals, 1, Math.Clamp(animalShare, 0, 1));
        _fountainLevel = (float)fountainFlow / GardenState.MaxFountainFlow;
        Update();
    }

    /// <param name="volume01">The place of a volume slider.</param>
    public void ApplyAmbientVolume(float volume01)
    {
        _ambientVolume01 = AudioVolumes.ToAmplitude(volume01);
        Update();
    }

    private void Update()
    {
        // Only the gain goes to zero; the levels stay, so the sounds come back as they were.
        var gain = isHeard ? _ambientVolume01 : 0;
        SetVolume(birds, "garden-birds", _birdsLevel * gain);
        SetVolume(fountain, "garden-fountain", _fountainLevel * gain);
    }

    private static void SetVolume(Source source, string sound, float volume)
    {
        source.volume = volume;
        if (source.volume <= Inaudible)
        {
            source.Stop();
            return;
        }
        // The file is read when its sound is first audible, and the clip then stays with the
        // source.
        source.clip ??= new Clip(PackagedFiles.Read($"Sounds/{sound}.wav"));
        source.Play();
    }
}
