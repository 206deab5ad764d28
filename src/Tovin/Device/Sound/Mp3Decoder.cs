using NLayer;

namespace Tovin.Device;

/// <summary>Decodes MP3.</summary>
internal sealed class Mp3Decoder : SoundDecoder
{
    private readonly Stream _file;
    private readonly MpegFile _decoder;

    public Mp3Decoder(Stream file, double start)
    {
        _file = file;
        _decoder = Try(() => new MpegFile(file));
        (channels, rate) = (_decoder.Channels, _decoder.SampleRate);
        if (start > 0)
            Try(() => _decoder.Time = TimeSpan.FromSeconds(start));
    }

    public override long frames => Try(() => Math.Clamp(_decoder.Length / sizeof(float) / channels, 0, MostFramesAByte * _file.Length));

    public override int Read(float[] samples)
    {
        var count = Try(() => _decoder.ReadSamples(samples, 0, samples.Length));
        return count > 0 || _decoder.Position > 0 ? count : throw new FormatException("The MP3 file holds no sound.");
    }

    public override void Dispose()
    {
        _decoder.Dispose();
        base.Dispose();
    }

    private static T Try<T>(Func<T> act)
    {
        try
        {
            return act();
        }
        catch (Exception error) // the decoder has none of its own for damaged data
        {
            throw new FormatException("The MP3 file is damaged.", error);
        }
    }
}
