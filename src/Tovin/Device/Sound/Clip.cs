using System.Buffers.Binary;
using System.Runtime.InteropServices;

namespace Tovin.Device;

/// <summary>A decoded sound: samples from -1 to 1, channels interleaved.</summary>
public sealed class Clip
{
    private const int Pcm = 1;
    private const int Float = 3;
    private const int Extensible = 0xFFFE;

    public Clip(float[] samples, int channels, int rate)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(channels, 1);
        ArgumentOutOfRangeException.ThrowIfLessThan(rate, 1);
        this.samples = samples;
        this.channels = channels;
        this.rate = rate;
    }

    /// <summary>Decodes a WAV or MP3 file that has been read whole.</summary>
    /// <exception cref="FormatException">The file is damaged or of a kind that cannot be played.</exception>
    public Clip(ReadOnlySpan<byte> file)
    {
        if (Mp3.IsMp3(file))
        {
            (samples, channels, rate) = Mp3.Decode(file);
            return;
        }
        if (file.Length < 12 || !file[..4].SequenceEqual("RIFF"u8) || !file[8..12].SequenceEqual("WAVE"u8))
            throw new FormatException("Not a sound file that can be played.");
        var format = FindChunk(file, "fmt "u8);
        if (format.Length < 16)
            throw new FormatException("The sound file does not say how it is stored.");
        channels = BinaryPrimitives.ReadUInt16LittleEndian(format[2..]);
        rate = BinaryPrimitives.ReadInt32LittleEndian(format[4..]);
        if (channels < 1 || rate < 1)
            throw new FormatException("The sound file has no channels or no rate.");
        int kind = BinaryPrimitives.ReadUInt16LittleEndian(format);
        if (kind == Extensible && format.Length >= 26)
            kind = BinaryPrimitives.ReadUInt16LittleEndian(format[24..]);
        samples = ReadSamples(FindChunk(file, "data"u8), kind, BinaryPrimitives.ReadUInt16LittleEndian(format[14..]));
    }

    public float[] samples { get; }

    public int channels { get; }

    /// <summary>Frames a second.</summary>
    public int rate { get; }

    /// <summary>Moments of sound, each with one sample a channel.</summary>
    public int frames => samples.Length / channels;

    /// <summary>Seconds.</summary>
    public double length => (double)frames / rate;

    /// <summary>The content of a chunk, empty when it is missing. A recording cut short names more bytes than it has.</summary>
    private static ReadOnlySpan<byte> FindChunk(ReadOnlySpan<byte> file, ReadOnlySpan<byte> name)
    {
        var rest = file[12..];
        while (rest.Length >= 8)
        {
            var size = BinaryPrimitives.ReadUInt32LittleEndian(rest[4..]);
            var content = rest[8..];
            var length = (int)Math.Min(size, (uint)content.Length);
            if (rest[..4].SequenceEqual(name))
                return content[..length];
            rest = content[Math.Min(length + (length & 1), content.Length)..];
        }
        return [];
    }

    private static float[] ReadSamples(ReadOnlySpan<byte> data, int kind, int bits)
    {
        var size = bits / 8;
        if ((kind, bits) is not ((Pcm, 8 or 16 or 24 or 32) or (Float, 32)))
            throw new FormatException($"Sound of kind {kind} with {bits} bits cannot be played.");
        var samples = new float[data.Length / size];
        if (kind == Float)
        {
            MemoryMarshal.Cast<byte, float>(data[..(samples.Length * size)]).CopyTo(samples);
            return samples;
        }
        for (var i = 0; i < samples.Length; i++)
        {
            var sample = data.Slice(i * size, size);
            samples[i] = bits switch
            {
                8 => (sample[0] - 128) / 128f,
                16 => BinaryPrimitives.ReadInt16LittleEndian(sample) / 32768f,
                24 => ((sample[0] << 8) | (sample[1] << 16) | (sample[2] << 24)) / 2147483648f,
                _ => BinaryPrimitives.ReadInt32LittleEndian(sample) / 2147483648f,
            };
        }
        return samples;
    }
}
