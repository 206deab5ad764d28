using SkiaSharp;

namespace Tovin.Backend;

static class Pictures
{
    private const long MaxPixels = 50_000_000;

    /// <summary>A small file can hold a picture that takes hundreds of megabytes while it is drawn.</summary>
    private static readonly FairTurns FairTurns = new(2);

    /// <summary>Draws a JPEG anew, no larger than asked: what else the file held stays behind.</summary>
    public static Task<Stream> RedrawAsync(Stream jpeg, int maxSide, Caller caller, CancellationToken cancellationToken) =>
        FairTurns.TakeAsync($"{caller.Id}", () => Redraw(jpeg, maxSide), cancellationToken);

    private static Stream Redraw(Stream jpeg, int maxSide)
    {
        using var codec = SKCodec.Create(jpeg); // reads the head only
        if (codec is not { EncodedFormat: SKEncodedImageFormat.Jpeg } || (long)codec.Info.Width * codec.Info.Height > MaxPixels)
            throw Unreadable();
        var scale = Math.Min(1f, maxSide / (float)Math.Max(codec.Info.Width, codec.Info.Height));
        var size = new SKImageInfo(Math.Max(1, (int)(codec.Info.Width * scale)), Math.Max(1, (int)(codec.Info.Height * scale)));
        // Most pixels of a large picture need not be drawn at all: the format knows eighths of its size, of which this is the next larger.
        var drawn = codec.GetScaledDimensions(scale + (1 / 16f));
        using var picture = SKBitmap.Decode(codec, codec.Info.WithSize(drawn)) ?? throw Unreadable();
        using var resized = picture.Resize(size, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return resized.Encode(SKEncodedImageFormat.Jpeg, 85).AsStream(streamDisposesData: true);
    }

    private static Failure Unreadable() => Failure.Invalid("Cette image ne peut pas être lue.");
}
