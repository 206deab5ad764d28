using Avalonia;
using Avalonia.Media.Imaging;

namespace Tovin.Device;

/// <summary>A video file, ready to be shown. Used on the UI thread, where its events are raised too.</summary>
public interface IVideo : IDisposable
{
    const int MAX_TEXTURE_SIDE = 1600;

    /// <summary>That of a phone's screen, for a video that does not tell its own.</summary>
    static readonly PixelSize UsualSize = new(1080, 2336);

    /// <summary>
    /// Reads a file; throws a <see cref="FormatException"/> when it is damaged or this computer cannot play videos.
    /// Tests put one of their own here.
    /// </summary>
    static Func<byte[], CancellationToken, Task<IVideo>> open { get; set; } = (file, cancellation) => VlcVideo.OpenAsync(file, cancellation);

    /// <summary>There is a new frame in the picture.</summary>
    event Action? onFrame;

    event Action? onEnded;

    /// <summary>With the reason, for the log.</summary>
    event Action<string>? onFailed;

    Bitmap picture { get; }

    /// <summary>Its whole sound, which it does not play itself. None in a silent video.</summary>
    Clip? sound { get; }

    /// <summary>The size of the picture for a video of this size.</summary>
    static PixelSize PictureSize(int width, int height)
    {
        var size = width < 1 || height < 1 ? UsualSize : new PixelSize(width, height);
        var scale = Math.Min(1, (double)MAX_TEXTURE_SIDE / Math.Max(size.Width, size.Height));
        return new(Math.Max(1, (int)Math.Round(size.Width * scale)), Math.Max(1, (int)Math.Round(size.Height * scale)));
    }

    /// <summary>Runs from the beginning, wherever it stood.</summary>
    void Start();

    void SetPaused(bool paused);
}
