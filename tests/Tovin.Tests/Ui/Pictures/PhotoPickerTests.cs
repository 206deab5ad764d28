using Avalonia.Headless.XUnit;
using SkiaSharp;

namespace Tovin.Tests;

public class PhotoPickerTests
{
    /// <summary>A red band at the top of the stored picture shows where the top of the scene is.</summary>
    [AvaloniaTheory]
    [InlineData(1, 1024, 512, 0.5, 0.1)]
    [InlineData(3, 1024, 512, 0.5, 0.9)]
    [InlineData(6, 512, 1024, 0.9, 0.5)]
    [InlineData(8, 512, 1024, 0.1, 0.5)]
    public void Photos_stand_upright_however_the_camera_was_held(byte orientation, int width, int height, double redX, double redY)
    {
        var picture = PhotoPicker.Read(new MemoryStream(Photo(orientation))).picture!;

        Assert.Equal((width, height), (picture.PixelSize.Width, picture.PixelSize.Height));
        using var content = new MemoryStream();
        picture.Save(content, Avalonia.Media.Imaging.PngBitmapEncoderOptions.Default);
        using var pixels = SKBitmap.Decode(content.ToArray());
        Assert.Equal((true, false), (IsRed(redX, redY), IsRed(1 - redX, 1 - redY)));

        bool IsRed(double x, double y) => pixels.GetPixel((int)(x * width), (int)(y * height)) is { Red: > 200, Blue: < 60 };
    }

    [Fact]
    public void What_is_no_picture_or_would_fill_the_memory_is_refused()
    {
        Assert.Equal("PhotoPicker_Unreadable", PhotoPicker.Read(new MemoryStream("no picture"u8.ToArray())).errorId);

        // A PNG that claims 60,000 points a side.
        byte[] huge = [0x89, .. "PNG\r\n\u001a\n"u8, 0, 0, 0, 13, .. "IHDR"u8, 0, 0, 0xEA, 0x60, 0, 0, 0xEA, 0x60, 8, 2, 0, 0, 0, 0x0F, 0xB0, 0xE2, 0x15, 0, 0, 0, 0, .. "IDAT"u8];
        Assert.Equal("PhotoPicker_TooLarge", PhotoPicker.Read(new MemoryStream(huge)).errorId);
    }

    /// <summary>A JPEG twice as wide as high, with the camera's note of how it was held.</summary>
    private static byte[] Photo(byte orientation)
    {
        using var picture = new SKBitmap(2048, 1024);
        using (var canvas = new SKCanvas(picture))
        {
            canvas.Clear(SKColors.Blue);
            canvas.DrawRect(0, 0, 2048, 300, new SKPaint { Color = SKColors.Red });
        }
        var jpeg = picture.Encode(SKEncodedImageFormat.Jpeg, 90).ToArray();
        byte[] note = [0xFF, 0xE1, 0, 34, .. "Exif\0\0MM\0*\0\0\0\b\0\u0001"u8, 1, 0x12, 0, 3, 0, 0, 0, 1, 0, orientation, 0, 0, 0, 0, 0, 0];
        return [.. jpeg[..2], .. note, .. jpeg[2..]];
    }
}
