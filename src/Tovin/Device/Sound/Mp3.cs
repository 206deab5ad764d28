using System.Buffers;
using NLayer;

namespace Tovin.Device;

/// <summary>Decodes MP3 from memory. It takes longer than a frame lasts, so it belongs on a worker.</summary>
internal static class Mp3
{
    /// <summary>Half an hour in stereo: a small file must not be able to fill the memory.</summary>
    private const int MostSamples = 30 * 60 * 48000 * 2;

    /// <summary>A file begins with its tags or with the mark of a frame.</summary>
    public static bool IsMp3(ReadOnlySpan<byte> file) => file.StartsWith("ID3"u8) || file is [0xFF, >= 0xE0, ..];

    /// <exception cref="FormatException">The file is damaged or too long.</exception>
    public static (float[] Samples, int Channels, int Rate) Decode(ReadOnlySpan<byte> file)
    {
        try
        {
            using var decoder = new MpegFile(new MemoryStream(file.ToArray()));
            var samples = new ArrayBufferWriter<float>(32 * 1024);
            var piece = new float[16 * 1024];
            while (samples.WrittenCount <= MostSamples && decoder.ReadSamples(piece, 0, piece.Length) is > 0 and var count)
                samples.Write(piece.AsSpan(0, count));
            return samples.WrittenCount is 0 or > MostSamples
                ? throw new FormatException("The MP3 file holds no sound, or too much.")
                : (samples.WrittenSpan.ToArray(), decoder.Channels, decoder.SampleRate);
        }
        catch (Exception error) when (error is not FormatException) // the decoder has no error of its own for damaged data
        {
            throw new FormatException("The MP3 file is damaged.", error);
        }
    }
}
