namespace Tovin.Device;

/// <summary>Writes the next moments of sound: <see cref="ISoundOutput.Rate"/> frames a second, left and right interleaved.</summary>
public delegate void SoundFill(Span<float> stereo);

/// <summary>Where the mixed sound of the program goes.</summary>
public interface ISoundOutput
{
    const int Rate = 48000;

    /// <summary>Opens the device, which calls <paramref name="fill"/> on a thread of its own until it is closed.</summary>
    /// <exception cref="InvalidOperationException">There is no device, or it cannot be opened.</exception>
    void Open(SoundFill fill);

    /// <summary>
    /// Whether the open device has gone silent for good, though it goes on asking for sound. After an opening that
    /// has failed: whether somebody still holds on to devices that are gone, so that it may succeed in a moment.
    /// </summary>
    bool IsLost() => false;

    void Close();
}
