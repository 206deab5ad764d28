/*
 * Reads uncompressed WAV sound as interleaved floats. The constructor looks up the format chunk,
 * checks it, then finds the data chunk and moves the stream to the start that was asked for. From
 * there Decode reads straight on, and the bytes left keep it from running into chunks behind the
 * sound. Nobody else may move the stream in the meantime, as its position is not set again.
 */
using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Tovin.Device;

/// <summary>Reads a WAV file.</summary>
internal sealed class WaveDecoder : SoundDecoder
{
    private const int Pcm = 1;
    private const int Float = 3;
    private const int Extensible = 0xFFFE;

    private readonly Stream _file;
    private readonly int _kind;
    private readonly int _sampleSize;
    private long _left;
    private byte[] _bytes = [];

    public WaveDecoder(Stream file, double start)
    {
        _file = file;
        Span<byte> format = stackalloc byte[26];
        // 26 bytes reach just past the subformat's first two. A shorter chunk is read as far as it
        // goes, and a missing one gives 0 bytes and fails the check below.
        format = format[..(int)Math.Min(GoTo("fmt "u8), format.Length)];
        file.ReadExactly(format);
        if (format.Length < 16)
            throw new FormatException("The sound file does not say how it is stored.");
        channels = BinaryPrimitives.ReadUInt16LittleEndian(format[2..]);
        rate = BinaryPrimitives.ReadInt32LittleEndian(format[4..]);
        if (channels < 1 || rate < 1)
            throw new FormatException("The sound file has no channels or no rate.");
        _kind = BinaryPrimitives.ReadUInt16LittleEndian(format);
        // The extensible format keeps the real kind at the head of its subformat, at byte 24.
        if (_kind == Extensible && format.Length == 26)
            _kind = BinaryPrimitives.ReadUInt16LittleEndian(format[24..]);
        int bits = BinaryPrimitives.ReadUInt16LittleEndian(format[14..]);
        if ((_kind, bits) is not ((Pcm, 8 or 16 or 24 or 32) or (Float, 32)))
            throw new FormatException($"Sound of kind {_kind} with {bits} bits cannot be played.");
        _sampleSize = bits / 8;
        var length = GoTo("data"u8);
        frames = length / (_sampleSize * channels);
        // Skips whole frames, so that channels stay in their places: 1.5 seconds at 44100 in
        // 16-bit stereo are 66150 frames, or 264600 bytes. A start past the end skips all frames,
        // and Decode answers 0.
        var skipped = Math.Min((long)Math.Round(start * rate), frames) * _sampleSize * channels;
        file.Position += skipped;
        _left = length - skipped;
    }

    public override long frames { get; }

    protected override int Decode(float[] samples)
    {
        // Only whole frames are taken. With 10 bytes left in 16-bit stereo that makes 4 samples,
        // and the last 2 bytes are never played.
        var count = (int)Math.Min(samples.Length, _left / _sampleSize / channels * channels);
        if (_bytes.Length < count * _sampleSize)
            _bytes = new byte[count * _sampleSize];
        var bytes = _bytes.AsSpan(0, count * _sampleSize);
        _file.ReadExactly(bytes);
        _left -= bytes.Length;
        if (_kind == Float)
            MemoryMarshal.Cast<byte, float>(bytes).CopyTo(samples);
        else
            Convert(bytes, samples);
        return count;
    }

    /// <summary>Goes to the content of a chunk and tells its length, 0 when it is missing. A recording cut short names more bytes than it has.</summary>
    private long GoTo(ReadOnlySpan<byte> name)
    {
        Span<byte> header = stackalloc byte[8];
        // Each search begins anew behind the 12 bytes of the file's head, so the chunks may come
        // in any order.
        for (_file.Position = 12; _file.ReadAtLeast(header, header.Length, throwOnEndOfStream: false) == header.Length;)
        {
            var length = Math.Min(BinaryPrimitives.ReadUInt32LittleEndian(header[4..]), _file.Length - _file.Position);
            if (header[..4].SequenceEqual(name))
                return length;
            // Chunks are padded to an even length: 5 bytes of content take up 6. Stopping at the
            // file's end lets the next header come up short, which ends the loop.
            _file.Position = Math.Min(_file.Position + length + (length & 1), _file.Length);
        }
        return 0;
    }

    private void Convert(ReadOnlySpan<byte> bytes, float[] samples)
    {
        for (var i = 0; i < bytes.Length / _sampleSize; i++)
        {
            var sample = bytes.Slice(i * _sampleSize, _sampleSize);
            // Each size is scaled to the range from -1 to just under 1. Single bytes are unsigned
            // with silence at 128, so 0 gives -1. Three bytes go to the top of an int to get their
            // sign right: 00 00 80 becomes -2147483648, hence -1.
            samples[i] = _sampleSize switch
            {
                1 => (sample[0] - 128) / 128f,
                2 => BinaryPrimitives.ReadInt16LittleEndian(sample) / 32768f,
                3 => ((sample[0] << 8) | (sample[1] << 16) | (sample[2] << 24)) / 2147483648f,
                _ => BinaryPrimitives.ReadInt32LittleEndian(sample) / 2147483648f,
            };
        }
    }
}
