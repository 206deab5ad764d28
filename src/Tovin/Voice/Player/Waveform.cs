namespace Tovin.Voice;

/// <summary>The outline of a whole sound: the lowest and the highest sample of each column, channels averaged. Every column reaches the middle line.</summary>
public static class Waveform
{
    public const int Columns = 2048;

    /// <summary>A long file keeps a processor busy for seconds. There is more to do on a computer, so only one is measured at a time.</summary>
    private static readonly SemaphoreSlim _turn = new(1);

    public static (float Low, float High)[] Measure(Clip clip)
    {
        var columns = new (float, float)[Columns];
        Add(columns, clip.samples, clip.channels, 0, clip.frames);
        return columns;
    }

    /// <summary>
    /// Decodes a file once, and keeps what comes of it beside the file. None when it cannot be read.
    /// The work goes on when nobody waits any more: else the outline of a long sound might never be finished.
    /// </summary>
    public static async Task<(float Low, float High)[]?> OfFileAsync(string path, CancellationToken cancel)
    {
        if (await Task.Run(() => ReadKept(path), cancel) is { } kept)
            return kept;
        await _turn.WaitAsync(cancel);
        return await Task.Factory.StartNew(() => MeasureInTurn(path), default, TaskCreationOptions.LongRunning, TaskScheduler.Default).WaitAsync(cancel);
    }

    /// <summary>Where the outline of a file is kept.</summary>
    public static string PathOf(string soundFile) => soundFile + ".outline";

    private static (float Low, float High)[]? MeasureInTurn(string path)
    {
        try
        {
            return ReadKept(path) ?? Measure(path);
        }
        catch (Exception error) when (error is FormatException or IOException or UnauthorizedAccessException)
        {
            AppLog.Warning($"[Waveform] {error.Message} path={path}");
            return null;
        }
        finally
        {
            _turn.Release();
        }
    }

    private static (float Low, float High)[] Measure(string path)
    {
        var columns = new (float Low, float High)[Columns];
        using (var decoder = SoundFile.Decode(path))
        {
            var (piece, first, frames) = (decoder.MakePiece(), 0L, decoder.frames is > 0 and var told ? told : CountFrames(path));
            for (; decoder.Read(piece) is > 0 and var count; first += count / decoder.channels)
                Add(columns, piece.AsSpan(0, count), decoder.channels, first, frames);
        }
        Keep(columns, path);
        return columns;
    }

    /// <summary>For a file that does not tell its length.</summary>
    private static long CountFrames(string path)
    {
        using var decoder = SoundFile.Decode(path);
        var (piece, frames) = (decoder.MakePiece(), 0L);
        while (decoder.Read(piece) is > 0 and var count)
            frames += count / decoder.channels;
        return frames;
    }

    private static void Keep((float Low, float High)[] columns, string path)
    {
        try
        {
            SafeFile.Write(PathOf(path), [.. columns.SelectMany(column => new[] { ToByte(column.Low), ToByte(column.High) })]);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning($"[Waveform] Not kept: {error.Message} path={path}");
        }
    }

    private static void Add((float Low, float High)[] columns, ReadOnlySpan<float> samples, int channels, long first, long allFrames)
    {
        var framesPerColumn = Math.Max(1, (allFrames + Columns - 1) / Columns);
        for (var i = 0; i < samples.Length; i += channels)
        {
            var sum = 0f;
            foreach (var sample in samples.Slice(i, channels))
                sum += sample;
            var value = Math.Clamp(sum / channels, -1, 1);
            ref var column = ref columns[Math.Min((first + i / channels) / framesPerColumn, Columns - 1)];
            column = (Math.Min(column.Low, value), Math.Max(column.High, value));
        }
    }

    private static (float Low, float High)[]? ReadKept(string path)
    {
        try
        {
            return File.GetLastWriteTimeUtc(PathOf(path)) >= File.GetLastWriteTimeUtc(path) && File.ReadAllBytes(PathOf(path)) is { Length: 2 * Columns } bytes
                ? [.. bytes.Chunk(2).Select(column => (ToSample(column[0]), ToSample(column[1])))]
                : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return null; // it is made anew
        }
    }

    private static byte ToByte(float sample) => (byte)(sbyte)MathF.Round(sample * sbyte.MaxValue);

    private static float ToSample(byte stored) => (float)(sbyte)stored / sbyte.MaxValue;
}
