/*
 * Turns clips into WAV bytes with 16-bit samples and reads such files back. Write and the
 * recorder's AudioClipToWav share ToBytes and differ only in the rounding they ask for. Read takes
 * its numbers from the fixed offsets at which ToBytes puts them, so a change to the header has to
 * be made in both.
 */
using System.Buffers.Binary;

namespace Tovin.Voice;

/// <summary>The program's own sound files: a header of 44 bytes, then the samples in 16 bits.</summary>
public static class WavSerializer
{
    private const int HeaderSize = 44;
    private const short Pcm = 1;

    public static void Write(Clip clip, string path)
    {
        ArgumentNullException.ThrowIfNull(clip);
        SafeFile.Write(path, ToBytes(clip, MidpointRounding.ToEven));
    }

    /// <summary>Reads back what was written here. Other sound files are for <see cref="Clip"/>.</summary>
    /// <exception cref="InvalidDataException">The file is damaged or cut short.</exception>
    public static Clip Read(string path)
    {
        var file = File.ReadAllBytes(path).AsSpan();
        if (file.Length < HeaderSize)
            throw new InvalidDataException("WAV too short: " + path);
        int channels = BinaryPrimitives.ReadInt16LittleEndian(file[22..]);
        var rate = BinaryPrimitives.ReadInt32LittleEndian(file[24..]);
        var dataLength = BinaryPrimitives.ReadInt32LittleEndian(file[40..]);
        // A length beyond the end of the file means it was cut short; extra bytes after the
        // samples are accepted.
        if (channels < 1 || rate < 1 || dataLength < 0 || dataLength > file.Length - HeaderSize)
            throw new InvalidDataException("WAV damaged: " + path);
        // Rounds down to whole frames: 10 bytes in stereo are 5 samples, of which 4 are read.
        var samples = new float[dataLength / 2 / channels * channels];
        // Dividing by 32768 keeps the result from -1 to just under 1.
        for (var i = 0; i < samples.Length; i++)
            samples[i] = BinaryPrimitives.ReadInt16LittleEndian(file[(HeaderSize + 2 * i)..]) / 32768f;
        return new Clip(samples, channels, rate);
    }

    internal static byte[] ToBytes(Clip clip, MidpointRounding rounding)
    {
        var dataLength = clip.samples.Length * 2;
        var bytes = new byte[HeaderSize + dataLength];
        // The stream writes straight into the array and cannot grow, so HeaderSize must match what
        // is written below.
        using var file = new BinaryWriter(new MemoryStream(bytes));
        file.Write("RIFF"u8);
        // Counts what follows this number, hence without the first 8 bytes.
        file.Write(HeaderSize - 8 + dataLength);
        file.Write("WAVEfmt "u8);
        file.Write(16); // the length of the six numbers that follow
        file.Write(Pcm);
        file.Write((short)clip.channels);
        file.Write(clip.rate);
        file.Write(clip.rate * clip.channels * 2);
        file.Write((short)(clip.channels * 2));
        file.Write((short)16);
        file.Write("data"u8);
        file.Write(dataLength);
        // Clamped before the cast, so that a sample of 1.2 becomes 32767 instead of wrapping round
        // to a negative number.
        foreach (var sample in clip.samples)
            file.Write((short)Math.Clamp(MathF.Round(sample * short.MaxValue, rounding), short.MinValue, short.MaxValue));
        return bytes;
    }
}
