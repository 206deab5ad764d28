namespace Tovin.Device;

/// <summary>A decoded sound in memory: samples from -1 to 1, channels interleaved.</summary>
public sealed class Clip : ISound
{
    /// <summary>Half an hour in stereo: a small file must not be able to fill the memory.</summary>
    private const int MostSamples = 30 * 60 * 48000 * 2;

    public Clip(float[] samples, int channels, int rate)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(channels, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(rate, 1);
        this.samples = samples;
        this.channels = channels;
        this.rate = rate;
    }

    /// <summary>Decodes a WAV or MP3 file that has been read whole. That takes longer than a frame lasts, so an MP3 belongs on a worker.</summary>
    /// <exception cref="FormatException">The file is damaged, too long or of a kind that cannot be played.</exception>
    public Clip(byte[] file)
        : this(SoundDecoder.Open(new MemoryStream(file)))
    {
    }

    /// <summary>Takes all that a decoder has.</summary>
    /// <exception cref="FormatException">That is damaged, or too much.</exception>
    internal Clip(SoundDecoder decoder) => (samples, channels, rate) = (ReadAll(decoder), decoder.channels, decoder.rate);

    public float[] samples { get; }

    public int channels { get; }

    public int rate { get; }

    public int frames => samples.Length / channels;

    public double length => (double)frames / rate;

    IFrames ISound.Open(long first, bool loop) => new Frames(this, loop);

    private static float[] ReadAll(SoundDecoder decoder)
    {
        // An array that grows leaves several times the sound behind, and the window stands still while that is collected.
        var samples = new float[Math.Min(decoder.frames * decoder.channels, MostSamples)];
        var (piece, count) = (decoder.MakePiece(), 0);
        while (decoder.Read(piece) is > 0 and var read)
        {
            if (count + read > MostSamples)
                throw new FormatException("The file holds too much sound.");
            if (count + read > samples.Length)
                Array.Resize(ref samples, 2 * (count + read));
            piece.AsSpan(0, read).CopyTo(samples.AsSpan(count));
            count += read;
        }
        Array.Resize(ref samples, count);
        return samples;
    }

    private sealed class Frames(Clip clip, bool loop) : IFrames
    {
        public bool Has(long first, long last) => true;

        public bool IsOver(long frame) => clip.frames == 0 || (!loop && frame >= clip.frames);

        public float Read(long frame, int side)
        {
            if (loop)
                frame = (frame + clip.frames) % clip.frames;
            return frame >= 0 && frame < clip.frames ? clip.samples[frame * clip.channels + Math.Min(side, clip.channels - 1)] : 0;
        }

        public void Close()
        {
        }
    }
}
