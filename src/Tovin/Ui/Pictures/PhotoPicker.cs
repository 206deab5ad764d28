/*
 * Gets a picture from the camera popup or from a file and answers it as a Photo whose bitmap is at
 * most 1024 pixels on its longer side. The camera path asks for permission, waits for the popup to
 * hand over a frame, and tries to store a copy on disk. The file path opens a stream and has Read
 * decode it on a worker thread. Both end in Draw, which turns, shrinks and lays the picture on
 * white. Giving up answers a Photo with both fields null.
 */
using Avalonia;
using Avalonia.Media.Imaging;
using Avalonia.Platform;
using Avalonia.Platform.Storage;
using SkiaSharp;

namespace Tovin.Ui;

/// <summary>A picture that the user gave, or the text id that says why there is none; neither when he or she gave up.</summary>
public readonly record struct Photo(Bitmap? picture, string? errorId = null);

/// <summary>Lets the user give the program a picture, from the camera or from a file.</summary>
public static class PhotoPicker
{
    private const int LargestSide = 1024;
    private const long LargestFile = 100_000_000;
    private const long MostPixels = 100_000_000;

    /// <summary>Takes a picture. A copy stays in the user's pictures folder.</summary>
    public static async Task<Photo> TakePhotoAsync()
    {
        if (!await AppPermissions.RequestAsync(AppPermissions.Kind.Camera))
            return new Photo(null, "PopupCamera_NotAllowed");
        var popup = Shell.current!.popups.OpenPopup<PopupCamera>();
        var taken = new TaskCompletionSource<CameraFrame?>();
        // Both events feed the same task. PopupCamera.Take raises onTaken and then closes the
        // popup, so a result may already be there when onClosed comes; TrySetResult then does
        // nothing, where SetResult would throw.
        popup.onTaken += taken.SetResult;
        popup.onClosed += () => taken.TrySetResult(null);
        if (await taken.Task is not { } frame)
            return default;
        using var picture = SKImage.FromPixelCopy(new SKImageInfo(frame.Width, frame.Height, SKColorType.Bgra8888, SKAlphaType.Opaque), frame.Pixels);
        var photo = Draw(picture, SKEncodedOrigin.TopLeft);
        SaveCopy(photo);
        return new Photo(photo);
    }

    /// <summary>Has the user choose a picture file.</summary>
    public static async Task<Photo> GetPhotoFromGalleryAsync()
    {
        var storage = Shell.current!.window.StorageProvider;
        var files = await storage.OpenFilePickerAsync(new FilePickerOpenOptions
        {
            Title = L.Get("PopupProfil_Gallery"),
            FileTypeFilter = [FilePickerFileTypes.ImageAll],
            SuggestedStartLocation = await storage.TryGetWellKnownFolderAsync(WellKnownFolder.Pictures),
        });
        if (files is not [var file, ..])
            return default;
        try
        {
            await using var content = await file.OpenReadAsync();
            // The await has to stay inside the try: returning the bare task would dispose the
            // stream while Read still uses it, and its exceptions would pass by the catch below.
            return await Task.Run(() => Read(content));
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[PhotoPicker] The file cannot be read", exception);
            return new Photo(null, "PhotoPicker_Unreadable");
        }
    }

    /// <summary>Reads a picture, upright and no larger than it is needed.</summary>
    internal static Photo Read(Stream content)
    {
        if (content.Length > LargestFile)
            return new Photo(null, "PhotoPicker_TooLarge");
        using var codec = SKCodec.Create(content);
        if (codec == null)
            return new Photo(null, "PhotoPicker_Unreadable");
        // Large photos can be read at a part of their size; what is still too large after that would fill the memory.
        var size = codec.GetScaledDimensions(Math.Min(1, 2f * LargestSide / Math.Max(codec.Info.Width, codec.Info.Height)));
        // The cast comes before the multiplication, since 50,000 x 50,000 = 2,500,000,000 does not
        // fit an int and would slip past the limit as a negative number.
        if ((long)size.Width * size.Height > MostPixels)
            return new Photo(null, "PhotoPicker_TooLarge");
        using var stored = SKBitmap.Decode(codec, new SKImageInfo(size.Width, size.Height, SKColorType.Bgra8888, SKAlphaType.Premul));
        if (stored == null)
            return new Photo(null, "PhotoPicker_Unreadable");
        using var picture = SKImage.FromBitmap(stored);
        return new Photo(Draw(picture, codec.EncodedOrigin));
    }

    /// <summary>Draws a picture anew: turned as the camera was held, on white where it lets through.</summary>
    private static Bitmap Draw(SKImage picture, SKEncodedOrigin origin)
    {
        // From LeftTop on, the origins swap the sides, so width and height are those of the
        // upright picture. A 4096 x 2048 picture stored as RightTop becomes 2048 x 4096, gets the
        // scale 0.25 and is drawn as 512 x 1024.
        var (width, height) = origin >= SKEncodedOrigin.LeftTop ? (picture.Height, picture.Width) : (picture.Width, picture.Height);
        var scale = Math.Min(1, LargestSide / (float)Math.Max(width, height));
        // In a very thin picture a side can fall below one pixel: 5000 x 1 gives a height of about
        // 0.2, which the cast makes 0 and Math.Max lifts to 1.
        using var drawn = new SKBitmap(Math.Max(1, (int)(width * scale)), Math.Max(1, (int)(height * scale)), SKColorType.Bgra8888, SKAlphaType.Premul);
        using var canvas = new SKCanvas(drawn);
        canvas.Clear(SKColors.White);
        canvas.Scale(scale);
        // The matrix added last acts first: the picture is turned at its full size, then shrunk.
        // That is why ToUpright gets the unscaled sides.
        canvas.Concat(ToUpright(origin, width, height));
        canvas.DrawImage(picture, 0, 0, new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear));
        return new Bitmap(PixelFormat.Bgra8888, AlphaFormat.Premul, drawn.GetPixels(), new PixelSize(drawn.Width, drawn.Height), new Vector(96, 96), drawn.RowBytes);
    }

    /// <summary>
    /// Width and height are the upright ones. For RightTop a stored point (x, y) goes to (width -
    /// y, x), so with a width of 2048 the stored corner (0, 0) lands at (2048, 0), the upper right.
    /// </summary>
    internal static SKMatrix ToUpright(SKEncodedOrigin origin, int width, int height) => origin switch
    {
        SKEncodedOrigin.TopRight => new SKMatrix(-1, 0, width, 0, 1, 0, 0, 0, 1),
        SKEncodedOrigin.BottomRight => new SKMatrix(-1, 0, width, 0, -1, height, 0, 0, 1),
        SKEncodedOrigin.BottomLeft => new SKMatrix(1, 0, 0, 0, -1, height, 0, 0, 1),
        SKEncodedOrigin.LeftTop => new SKMatrix(0, 1, 0, 1, 0, 0, 0, 0, 1),
        SKEncodedOrigin.RightTop => new SKMatrix(0, -1, width, 1, 0, 0, 0, 0, 1),
        SKEncodedOrigin.RightBottom => new SKMatrix(0, -1, width, -1, 0, height, 0, 0, 1),
        SKEncodedOrigin.LeftBottom => new SKMatrix(0, 1, 0, -1, 0, height, 0, 0, 1),
        _ => SKMatrix.Identity,
    };

    /// <summary>
    /// Keeps the picture as Draw reduced it, not the full camera frame. A file error is only
    /// logged, since the caller has its photo either way.
    /// </summary>
    private static void SaveCopy(Bitmap photo)
    {
        try
        {
            var folder = Directory.CreateDirectory(Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.Create));
            photo.Save(Path.Combine(folder.FullName, $"Tovin {Clock.Now:yyyy-MM-dd HH.mm.ss}.jpg"), new JpegBitmapEncoderOptions { Quality = 90 });
        }
        catch (Exception exception) when (exception is IOException or UnauthorizedAccessException or ArgumentException)
        {
            AppLog.Warning("[PhotoPicker] The photo could not be kept in the pictures folder", exception);
        }
    }
}
