using Avalonia;
using Avalonia.Media.Imaging;

namespace Tovin.Ambiances;

/// <summary>Decodes the cached files on workers. What cannot be read is logged and answered with none.</summary>
internal static class AmbianceMedia
{
    /// <summary>The pictures of a large library take turns, so that they fill neither the processors nor the memory.</summary>
    private static readonly TaskScheduler Workers = new ConcurrentExclusiveSchedulerPair(TaskScheduler.Default, 3).ConcurrentScheduler;

    /// <summary>A picture, or the first frame of an animated one. The caller disposes of it.</summary>
    public static Task<Bitmap?> ReadStillAsync(string path, AmbianceAsset.Kind kind, int largestSide, CancellationToken cancellation) => ReadAsync(
        path,
        bytes => Shrink(
            (kind == AmbianceAsset.Kind.ImageAnimated ? GifDecoder.DecodeFirstFrame(bytes) : PhotoPicker.Read(new MemoryStream(bytes)).picture)
                ?? throw new FormatException("Image decode failed (unsupported format?)"),
            largestSide),
        cancellation);

    /// <summary>Somebody has pressed "play" and waits, so it takes no turns.</summary>
    public static Task<SoundFile?> OpenSoundAsync(string path, CancellationToken cancellation) =>
        LoadAsync(path, () => new SoundFile(path), TaskCreationOptions.LongRunning, TaskScheduler.Default, cancellation);

    public static Task<T?> ReadAsync<T>(string path, Func<byte[], T> decode, CancellationToken cancellation) where T : class =>
        LoadAsync(path, () => decode(File.ReadAllBytes(path)), TaskCreationOptions.None, Workers, cancellation);

    private static async Task<T?> LoadAsync<T>(
        string path, Func<T> load, TaskCreationOptions options, TaskScheduler workers, CancellationToken cancellation) where T : class
    {
        T? result = null;
        try
        {
            result = await Task.Factory.StartNew(load, cancellation, options, workers);
        }
        catch (Exception error) when (error is FormatException or IOException or UnauthorizedAccessException)
        {
            AppLog.Warning($"[AmbianceMedia] Load failed: {error.Message} path={path}");
        }
        if (cancellation.IsCancellationRequested)
            (result as IDisposable)?.Dispose();
        cancellation.ThrowIfCancellationRequested();
        return result;
    }

    private static Bitmap Shrink(Bitmap picture, int largestSide)
    {
        var size = picture.PixelSize;
        var scale = (double)largestSide / Math.Max(size.Width, size.Height);
        if (scale >= 1)
            return picture;
        using (picture)
            return picture.CreateScaledBitmap(new PixelSize(Math.Max(1, (int)(size.Width * scale)), Math.Max(1, (int)(size.Height * scale))));
    }
}
