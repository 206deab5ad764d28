namespace Tovin.Device;

/// <summary>One run of a sound through the mixer. A source makes a new one whenever it starts or jumps.</summary>
/// <param name="start">Seconds from the sound's beginning.</param>
internal sealed class Voice(ISound sound, double start, bool loop, Action<Voice> onEnded)
{
    /// <summary>Loudness changes take a hundredth of a second: a sudden one is heard as a crack.</summary>
    private const float LargestChange = 100f / ISoundOutput.Rate;

    private readonly IFrames _frames = sound.Open((long)(start * sound.rate), loop);
    private readonly double _step = (double)sound.rate / ISoundOutput.Rate;
    private double _position = (long)(start * sound.rate);
    private float? _heard = start > 0 ? 0 : null;
    private volatile float _gain;
    private volatile bool _leaving;
    private volatile Action<Voice>? _onEnded = onEnded;

    public float gain { set => _gain = value; }

    /// <summary>Seconds from the sound's beginning.</summary>
    public double time
    {
        get
        {
            var (played, length) = (Volatile.Read(ref _position) / sound.rate, sound.length);
            return length <= 0 ? played : loop ? played % length : Math.Min(played, length);
        }
    }

    /// <summary>Fades out and is gone, without telling that it ended or holding on to its source meanwhile.</summary>
    public void Leave()
    {
        (_onEnded, _leaving) = (null, true);
        _frames.Close();
    }

    /// <summary>Adds its sound to what the others play. False when it is over.</summary>
    public bool MixInto(Span<float> stereo, bool paused)
    {
        if (!_frames.Has((long)_position - 1, (long)(_position + stereo.Length / 2 * _step) + 2))
            return !_leaving; // it goes on where it is as soon as more is decoded
        var heard = _heard ?? (paused ? 0 : _gain);
        for (var i = 0; i < stereo.Length; i += 2)
        {
            var wanted = _leaving || paused ? 0 : _gain;
            heard += Math.Clamp(wanted - heard, -LargestChange, LargestChange);
            if (_frames.IsOver((long)_position) || _leaving && heard == 0)
            {
                _onEnded?.Invoke(this);
                return false;
            }
            if (paused && heard == 0)
                break;
            stereo[i] += heard * Read(0);
            stereo[i + 1] += heard * Read(1);
            _position += _step;
        }
        _heard = heard;
        return true;
    }

    /// <summary>The sample at the present position, on a smooth curve through its neighbours when it lies between two.</summary>
    private float Read(int side)
    {
        var frame = (long)_position;
        var part = (float)(_position - frame);
        var b = _frames.Read(frame, side);
        if (part == 0)
            return b;
        var a = _frames.Read(frame - 1, side);
        var c = _frames.Read(frame + 1, side);
        var d = _frames.Read(frame + 2, side);
        return b + 0.5f * part * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));
    }
}
