namespace Tovin.Device;

/// <summary>One run of a clip through the mixer. A source makes a new one whenever it starts or jumps.</summary>
internal sealed class Voice(Clip clip, double start, Action<Voice> onEnded)
{
    /// <summary>Loudness changes take a hundredth of a second: a sudden one is heard as a crack.</summary>
    private const float LargestChange = 100f / ISoundOutput.Rate;

    private readonly double _step = (double)clip.rate / ISoundOutput.Rate;
    private double _position = start * clip.rate;
    private float? _heard = start > 0 ? 0 : null;
    private volatile float _gain;
    private volatile bool _loop;
    private volatile bool _leaving;
    private volatile Action<Voice>? _onEnded = onEnded;

    public float gain { set => _gain = value; }

    public bool loop { set => _loop = value; }

    /// <summary>Seconds from the clip's beginning.</summary>
    public double time => Math.Min(Volatile.Read(ref _position) / clip.rate, clip.length);

    /// <summary>Fades out and is gone, without telling that it ended or holding on to its source meanwhile.</summary>
    public void Leave() => (_onEnded, _leaving) = (null, true);

    /// <summary>Adds its sound to what the others play. False when it is over.</summary>
    public bool MixInto(Span<float> stereo, bool paused)
    {
        var right = Math.Min(1, clip.channels - 1);
        var heard = _heard ?? (paused ? 0 : _gain);
        for (var i = 0; i < stereo.Length; i += 2)
        {
            var wanted = _leaving || paused ? 0 : _gain;
            heard += Math.Clamp(wanted - heard, -LargestChange, LargestChange);
            if (_position >= clip.frames && !Rewind() || _leaving && heard == 0)
            {
                _onEnded?.Invoke(this);
                return false;
            }
            if (paused && heard == 0)
                break;
            stereo[i] += heard * Read(0);
            stereo[i + 1] += heard * Read(right);
            _position += _step;
        }
        _heard = heard;
        return true;
    }

    private bool Rewind()
    {
        if (!_loop || clip.frames == 0)
            return false;
        _position %= clip.frames;
        return true;
    }

    /// <summary>The sample at the present position, on a smooth curve through its neighbours when it lies between two.</summary>
    private float Read(int channel)
    {
        var frame = (int)_position;
        var part = (float)(_position - frame);
        var b = At(frame, channel);
        if (part == 0)
            return b;
        var a = At(frame - 1, channel);
        var c = At(frame + 1, channel);
        var d = At(frame + 2, channel);
        return b + 0.5f * part * (c - a + part * (2 * a - 5 * b + 4 * c - d + part * (3 * (b - c) + d - a)));
    }

    private float At(int frame, int channel)
    {
        if (_loop)
            frame = (frame + clip.frames) % clip.frames;
        return frame >= 0 && frame < clip.frames ? clip.samples[frame * clip.channels + channel] : 0;
    }
}
