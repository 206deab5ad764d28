namespace Tovin.Device;

/// <summary>Decodes a sound from one place to its end, a piece at a time. It takes its time and belongs on a worker.</summary>
internal abstract class SoundDecoder : IDisposable
{
    /// <summary>At the lowest bit rate. The length that a file tells of itself may be a lie.</summary>
    protected const long MostFramesAByte = 48;

    private const int PieceSamples = 16 * 1024;

    private Stream? _owned;

    public int channels { get; protected init; }

    /// <summary>Frames a second.</summary>
    public int rate { get; protected init; }

    /// <summary>All frames of the sound, as far as the file tells. An MP3 may have to be looked through for it.</summary>
    public abstract long frames { get; }

    /// <summary>
    /// Opens a WAV or MP3 file, or one of the disk that the system's video library can decode, and disposes of its stream in the end,
    /// unless that is to be left open.
    /// </summary>
    /// <param name="start">Seconds from the beginning.</param>
    /// <exception cref="FormatException">It is damaged or of another kind.</exception>
    public static SoundDecoder Open(Stream file, double start = 0, bool leaveOpen = false)
    {
        var owned = leaveOpen ? null : file;
        try
        {
            Span<byte> head = stackalloc byte[12];
            file.Position = 0;
            head = head[..file.ReadAtLeast(head, head.Length, throwOnEndOfStream: false)];
            SoundDecoder decoder = head.StartsWith("RIFF"u8) && head.EndsWith("WAVE"u8) ? new WaveDecoder(file, start)
                : file is FileStream onDisk && Vlc.IsNeededFor(head, onDisk.Name) ? new VlcDecoder(onDisk, start)
                : IsMp3(head) ? new Mp3Decoder(file, start)
                : throw new FormatException("Not a sound file that can be played.");
            decoder._owned = owned;
            return decoder;
        }
        catch
        {
            owned?.Dispose();
            throw;
        }
    }

    /// <summary>Fills with the next samples, channels interleaved, in whole frames. Answers how many there were, 0 at the end.</summary>
    /// <exception cref="FormatException">The file is damaged.</exception>
    public int Read(float[] samples)
    {
        var count = Decode(samples);
        foreach (ref var sample in samples.AsSpan(0, count))
            sample = float.IsNaN(sample) ? 0 : Math.Clamp(sample, -1, 1); // out of a damaged file comes noise many times as loud as any sound
        return count;
    }

    public virtual void Dispose() => _owned?.Dispose();

    /// <summary>Room for some whole frames.</summary>
    public float[] MakePiece() => new float[Math.Max(1, PieceSamples / channels) * channels];

    /// <summary>What <see cref="Read"/> answers, however loud.</summary>
    protected abstract int Decode(float[] samples);

    /// <summary>A file begins with its tags or with the mark of a frame, which in AAC names no layer.</summary>
    private static bool IsMp3(ReadOnlySpan<byte> head) => head.StartsWith("ID3"u8) || head is [0xFF, >= 0xE0 and var kind, ..] && (kind & 6) != 0;
}
