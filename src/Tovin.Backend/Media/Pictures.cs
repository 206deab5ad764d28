using SkiaSharp;

namespace Tovin.Backend;

static class Pictures
{
    private const long MaxPixels = 50_000_000;

    /// <summary>Draws a JPEG anew, no larger than asked: what else the file held stays behind.</summary>
    public static Stream Redraw(Stream jpeg, int maxSide)
    {
        using var codec = SKCodec.Create(jpeg);
        if (codec is not { EncodedFormat: SKEncodedImageFormat.Jpeg } || (long)codec.Info.Width * codec.Info.Height > MaxPixels)
            throw Failure.Invalid("Cette image ne peut pas être lue.");
        using var picture = SKBitmap.Decode(codec) ?? throw Failure.Invalid("Cette image ne peut pas être lue.");
        var scale = Math.Min(1f, maxSide / (float)Math.Max(picture.Width, picture.Height));
        var size = new SKImageInfo(Math.Max(1, (int)(picture.Width * scale)), Math.Max(1, (int)(picture.Height * scale)));
        using var resized = picture.Resize(size, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return resized.Encode(SKEncodedImageFormat.Jpeg, 85).AsStream(streamDisposesData: true);
    }
}
