using SkiaSharp;
using static Tovin.Ambiances.AmbianceAsset;

namespace Tovin.Ambiances;

/// <summary>A file as it is sent to the library.</summary>
public sealed record AssetFile(FileContent content, string name, string mime)
{
    public const int MAX_IMAGE_DIMENSION = 1024;

    /// <summary>The largest file that the server takes.</summary>
    public const int MostBytes = 64_000_000;

    private const long MostPixels = 120_000_000;

    /// <summary>Reads a file that the user has picked, a photo no larger than it is needed. It belongs on a worker.</summary>
    public static AssetFile Read(string path, Kind kind)
    {
        var file = new AssetFile(FileContent.At(path), Path.GetFileName(path), kind == Kind.ImageAnimated ? "image/gif" : ResolveMime(path, kind));
        return kind == Kind.ImageStatic ? file.ClampImageToMaxDimension(MAX_IMAGE_DIMENSION) : file;
    }

    /// <summary>The extension decides; the server looks at the bytes.</summary>
    public static string ResolveMime(string path, Kind kind) => (Path.GetExtension(path).ToLowerInvariant(), kind) switch
    {
        (".mp3", _) => "audio/mpeg",
        (".wav", _) => "audio/wav",
        (".aac", _) => "audio/aac",
        (".m4a", _) => "audio/mp4",
        (".png", _) => "image/png",
        (".jpg" or ".jpeg", _) => "image/jpeg",
        (".webp", _) => "image/webp",
        (".gif", _) => "image/gif",
        (_, Kind.Sound) => "audio/mpeg",
        (_, Kind.ImageStatic) => "image/jpeg",
        (_, Kind.ImageAnimated) => "image/gif",
        _ => "application/octet-stream",
    };

    /// <summary>A picture that is small enough, or cannot be decoded, stays as it is.</summary>
    public AssetFile ClampImageToMaxDimension(int maxDim)
    {
        using var data = SKData.Create(content.length);
        using (var stream = content.open())
            stream.ReadExactly(data.Span); // not left to the decoder, through whose native code no failure of the disk can pass
        using var codec = SKCodec.Create(data);
        if (codec == null || Math.Max(codec.Info.Width, codec.Info.Height) <= maxDim || (long)codec.Info.Width * codec.Info.Height > MostPixels)
            return this;
        using var stored = SKBitmap.Decode(codec, new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Bgra8888, SKAlphaType.Premul));
        if (stored == null)
            return this;
        using var resized = Resize(stored, codec.EncodedOrigin, maxDim);
        var isJpeg = mime is "image/jpeg" or "image/jpg";
        using var encoded = resized.Encode(isJpeg ? SKEncodedImageFormat.Jpeg : SKEncodedImageFormat.Png, 85);
        return new(FileContent.Of(encoded.ToArray()), Path.ChangeExtension(name, isJpeg ? ".jpg" : ".png"), isJpeg ? "image/jpeg" : "image/png");
    }

    /// <summary>The new file does not say how the camera was held, so the picture is turned upright.</summary>
    private static SKBitmap Resize(SKBitmap stored, SKEncodedOrigin origin, int maxDim)
    {
        var (width, height) = origin >= SKEncodedOrigin.LeftTop ? (stored.Height, stored.Width) : (stored.Width, stored.Height);
        var scale = maxDim / (float)Math.Max(width, height);
        var resized = new SKBitmap(Scaled(width), Scaled(height), SKColorType.Bgra8888, SKAlphaType.Premul);
        stored.SetImmutable(); // or the image would be a copy
        using var picture = SKImage.FromBitmap(stored);
        using var canvas = new SKCanvas(resized);
        canvas.Clear();
        canvas.Scale((float)resized.Width / width, (float)resized.Height / height);
        canvas.Concat(PhotoPicker.ToUpright(origin, width, height));
        canvas.DrawImage(picture, 0, 0, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return resized;

        int Scaled(int side) => Math.Max(1, (int)MathF.Round(side * scale));
    }
}
