/*
 * Turns an MP3 stream into interleaved float samples by way of NLayer. The constructor opens the
 * decoder at the stream's beginning and, for a later start, moves it there by time; after that
 * each call of Decode goes on where the last one stopped. The decoder and the frame count share
 * one stream, so its position must be put back after any other use. What NLayer throws comes out
 * of Try as a FormatException.
 */
using NLayer;

namespace Tovin.Device;

/// <summary>Decodes MP3.</summary>
internal sealed class Mp3Decoder : SoundDecoder
{
    private readonly Stream _file;
    private readonly MpegFile _decoder;
    private bool _isPastEnd;

    public Mp3Decoder(Stream file, double start)
    {
        _file = file;
        file.Position = 0;
        // Only a later start needs to seek, so only then does the decoder get the bare stream.
        _decoder = Try(() => new MpegFile(start > 0 ? file : new OneWay(file)));
        (channels, rate) = (_decoder.Channels, _decoder.SampleRate);
        if (start > 0)
            Try(() => GoTo(start));
    }

    public override long frames
    {
        get
        {
            // The running decoder reads on from this position, so counting with a second decoder
            // must not leave it moved.
            var place = _file.Position;
            _file.Position = 0;
            using var whole = Try(() => new MpegFile(_file));
            var length = Try(() => whole.Length);
            _file.Position = place;
            // The length counts bytes of decoded floats: 352800 in stereo are 88200 samples, or
            // 44100 frames. A file of 1000 bytes is believed up to 48000 frames.
            return Math.Clamp(length / sizeof(float) / channels, 0, MostFramesAByte * _file.Length);
        }
    }

    protected override int Decode(float[] samples)
    {
        if (_isPastEnd)
            return 0;
        var count = Try(() => _decoder.ReadSamples(samples, 0, samples.Length));
        // Nothing read at position 0 means there was never any sound; further on, it is the
        // ordinary end.
        return count > 0 || _decoder.Position > 0 ? count : throw new FormatException("The MP3 file holds no sound.");
    }

    public override void Dispose()
    {
        _decoder.Dispose();
        base.Dispose();
    }

    /// <summary>A file that was cut short still tells its whole length.</summary>
    private bool GoTo(double start)
    {
        // Caught here, before Try would call the file damaged: a start past the end just makes
        // Decode answer 0.
        try
        {
            _decoder.Time = TimeSpan.FromSeconds(start);
        }
        catch (ArgumentOutOfRangeException)
        {
            _isPastEnd = true;
        }
        return !_isPastEnd;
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

    /// <summary>Where it can go back and forth, the decoder looks through the whole file before its first sound.</summary>
    private sealed class OneWay(Stream file) : Stream
    {
        public override bool CanRead => true;

        public override bool CanSeek => false;

        public override bool CanWrite => false;

        public override long Length => file.Length;

        public override long Position { get => file.Position; set => file.Position = value; }

        public override int Read(byte[] buffer, int offset, int count) => file.Read(buffer, offset, count);

        public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();

        public override void SetLength(long value) => throw new NotSupportedException();

        public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();

        public override void Flush()
        {
        }
    }
}
