namespace Tovin.Device;

/// <summary>What a source can play: a clip in memory, or a file of any length.</summary>
public interface ISound
{
    /// <summary>Frames a second. A frame is a moment of sound, with one sample a channel.</summary>
    int rate { get; }

    /// <summary>Seconds.</summary>
    double length { get; }

    /// <summary>Gives one voice the frames from the first one that it wants.</summary>
    internal IFrames Open(long first, bool loop);
}

/// <summary>The frames of a sound as one voice plays them. Those of a loop are numbered on from round to round.</summary>
internal interface IFrames
{
    /// <summary>False while some of these are still being decoded. Those before them are not asked for again.</summary>
    bool Has(long first, long last);

    bool IsOver(long frame);

    /// <summary>The sample of the left (0) or right (1) side; 0 beyond the sound.</summary>
    float Read(long frame, int side);

    void Close();
}
