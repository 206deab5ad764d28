namespace Tovin.Device;

/// <summary>No loudspeaker: time passes and sounds end as they should, but nothing is heard.</summary>
public sealed class SilentSoundOutput : ISoundOutput
{
    private static readonly TimeSpan Step = TimeSpan.FromMilliseconds(50);

    private readonly float[] _buffer = new float[ISoundOutput.Rate / 20 * 2];
    private ITimer? _timer;

    public void Open(SoundFill fill) => _timer = Clock.provider.CreateTimer(_ => fill(_buffer), null, Step, Step);

    public void Close() => _timer?.Dispose();
}
