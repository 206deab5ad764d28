namespace Tovin.Gallery;

/// <summary>A microphone that hears a quiet hum in syllables, all of it the moment it is opened.</summary>
public sealed class SampleMicrophone : IMicrophone
{
    private int _openCount;

    public double seconds { get; set; } = 2.5;

    public bool isMissing { get; set; }

    public bool isOpen => Volatile.Read(ref _openCount) > 0;

    public static float[] Hum(double seconds, int rate) =>
    [
        .. from i in Enumerable.Range(0, (int)(seconds * rate))
           let time = (float)i / rate
           select 0.2f * MathF.Sin(MathF.Tau * 220 * time) * MathF.Sin(7 * time) * MathF.Sin(2.3f * time),
    ];

    public MicrophoneCapture Open(int rate, SoundHeard heard)
    {
        if (isMissing)
            throw new InvalidOperationException("No such device");
        heard(Hum(seconds, rate));
        Interlocked.Increment(ref _openCount);
        return new MicrophoneCapture("Sample", () => Interlocked.Decrement(ref _openCount));
    }
}
