using System.Runtime.InteropServices;
using Avalonia;
using Avalonia.Headless.XUnit;
using Avalonia.Media;
using Avalonia.Media.Imaging;

namespace Tovin.Tests.Ui;

public class TextureToolsTests
{
    [AvaloniaTheory]
    [InlineData(30, 20)]
    [InlineData(20, 30)]
    public void CutsTheMiddle(int width, int height)
    {
        var square = TextureTools.MakeSquare(Photo(width, height));

        Assert.Equal(new PixelSize(20, 20), square.PixelSize);
        Assert.All(Pixels(square), pixel => Assert.Equal(Colors.Lime.ToUInt32(), pixel));
    }

    /// <summary>A picture as it comes from a file: red, with a green square of 20 in the middle.</summary>
    private static Bitmap Photo(int width, int height)
    {
        using var drawn = new RenderTargetBitmap(new PixelSize(width, height));
        using (var context = drawn.CreateDrawingContext())
        {
            context.FillRectangle(Brushes.Red, new Rect(0, 0, width, height));
            context.FillRectangle(Brushes.Lime, new Rect((width - 20) / 2, (height - 20) / 2, 20, 20));
        }
        using var file = new MemoryStream();
        drawn.Save(file, PngBitmapEncoderOptions.Default);
        file.Position = 0;
        return new Bitmap(file);
    }

    private static uint[] Pixels(Bitmap picture)
    {
        var pixels = new uint[picture.PixelSize.Width * picture.PixelSize.Height];
        var pinned = GCHandle.Alloc(pixels, GCHandleType.Pinned);
        picture.CopyPixels(new PixelRect(picture.PixelSize), pinned.AddrOfPinnedObject(), pixels.Length * 4, picture.PixelSize.Width * 4);
        pinned.Free();
        return pixels;
    }
}
