using NLayer;

namespace Tovin.Device;

/// <summary>Decodes MP3 from memory. It takes longer than a frame lasts, so it belongs on a worker.</summary>
internal static class Mp3
{
    /// <summary>Half an hour in stereo: a small file must not be able to fill the memory.</summary>
    private const int MostSamples = 30 * 60 * 48000 * 2;

    /// <summary>At the lowest bit rate. The length that a file tells of itself may be a lie.</summary>
    private const long MostSamplesAByte = 48;

    /// <summary>A file begins with its tags or with the mark of a frame.</summary>
    public static bool IsMp3(ReadOnlySpan<byte> file) => file.StartsWith("ID3"u8) || file is [0xFF, >= 0xE0, ..];

    /// <exception cref="FormatException">The file is damaged or too long.</exception>
    public static (float[] Samples, int Channels, int Rate) Decode(ReadOnlySpan<byte> file)
    {
        try
        {
            using var decoder = new MpegFile(new MemoryStream(file.ToArray()));
            // An array that grows leaves several times the sound behind, and the window stands still while that is collected.
            var samples = new float[Math.Clamp(decoder.Length / sizeof(float), 0, Math.Min(MostSamples, MostSamplesAByte * file.Length))];
            var (piece, count) = (new float[16 * 1024], 0);
            while (count <= MostSamples && decoder.ReadSamples(piece, 0, piece.Length) is > 0 and var read)
            {
                if (count + read > samples.Length)
                    Array.Resize(ref samples, 2 * (count + read));
                piece.AsSpan(0, read).CopyTo(samples.AsSpan(count));
                count += read;
            }
            if (count is 0 or > MostSamples)
                throw new FormatException("The MP3 file holds no sound, or too much.");
            Array.Resize(ref samples, count);
            return (samples, decoder.Channels, decoder.SampleRate);
        }
        catch (Exception error) when (error is not FormatException) // the decoder has no error of its own for damaged data
        {
            throw new FormatException("The MP3 file is damaged.", error);
        }
    }
}
