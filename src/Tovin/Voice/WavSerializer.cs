/*
 * Write puts a 44-byte header before the samples, and Read checks a file's length against that
 * same layout before Clip decodes the bytes.
 */
namespace Tovin.Voice;

/// <summary>Writes clips as plain WAV files of 16 bits, and reads them back.</summary>
public static class WavSerializer
{
    private const int HeaderLength = 44;

    public static void Write(Clip clip, string path)
    {
        ArgumentNullException.ThrowIfNull(clip);
        var dataLength = clip.samples.Length * sizeof(short);
        using var file = new BinaryWriter(File.Create(path));
        file.Write("RIFF"u8);
        // The RIFF size leaves out its own first 8 bytes: 100 samples make 200 data bytes, so 236
        // is written.
        file.Write(HeaderLength - 8 + dataLength);
        file.Write("WAVEfmt "u8);
        file.Write(16);
        file.Write((short)1);
        file.Write((short)clip.channels);
        file.Write(clip.rate);
        file.Write(clip.rate * clip.channels * sizeof(short));
        file.Write((short)(clip.channels * sizeof(short)));
        file.Write((short)16);
        file.Write("data"u8);
        file.Write(dataLength);
        // A sample of 1 becomes 32767; a louder one is clamped, as it would not fit a short.
        foreach (var sample in clip.samples)
            file.Write((short)Math.Clamp(MathF.Round(sample * short.MaxValue), short.MinValue, short.MaxValue));
    }

    /// <summary>Unlike the decoder of <see cref="Clip"/>, it refuses a file that was cut short.</summary>
    public static Clip Read(string path)
    {
        var file = File.ReadAllBytes(path);
        // The length is tested first, so that the four bytes of the data size exist when they are
        // read.
        if (file.Length < HeaderLength || BitConverter.ToUInt32(file, HeaderLength - 4) > file.Length - HeaderLength)
            throw new InvalidDataException("WAV too short: " + path);
        return new Clip(file);
    }
}
