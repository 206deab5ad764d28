namespace Tovin.Device;

/// <summary>Takes the next moments of what a microphone hears: one channel, from -1 to 1.</summary>
public delegate void SoundHeard(ReadOnlySpan<float> samples);

/// <summary>An open microphone. Nothing is heard any more once <paramref name="Close"/> has returned.</summary>
public sealed record MicrophoneCapture(string DeviceName, Action Close)
{
    /// <summary>Whether it hears nothing but silence any more, because it was unplugged or the sound server has gone.</summary>
    public Func<bool> IsLost { get; init; } = () => false;
}

/// <summary>A microphone that several may listen to, each at a rate of their own. Nobody opens it without the user's leave.</summary>
public interface IMicrophone
{
    /// <summary>The program's microphone.</summary>
    static IMicrophone current { get; set; } = new SdlMicrophone();

    /// <summary>Takes its time. Calls <paramref name="heard"/> on a thread of its own until the capture is closed.</summary>
    /// <exception cref="InvalidOperationException">There is no microphone, or it cannot be opened.</exception>
    MicrophoneCapture Open(int rate, SoundHeard heard);

    /// <summary>The same for one who listens all day: the sound may come only ten times a second, which spares the processor.</summary>
    MicrophoneCapture OpenSparingly(int rate, SoundHeard heard) => Open(rate, heard);
}
