using System.Runtime.InteropServices;
using Avalonia;
using Avalonia.Controls;
using Avalonia.Headless;
using Avalonia.Headless.XUnit;
using Avalonia.Input;
using Avalonia.Media;
using Avalonia.Media.Imaging;
using Avalonia.Platform;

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

    [AvaloniaTheory]
    [InlineData(90, 2, "415263")]
    [InlineData(180, 3, "654321")]
    [InlineData(-90, 2, "362514")]
    public void TurnsClockwiseWhateverTheDensity(float degrees, int width, string expected)
    {
        // Two rows of three pixels, numbered in their lowest byte.
        using var numbered = new WriteableBitmap(new PixelSize(3, 2), new Vector(300, 300), PixelFormat.Bgra8888, AlphaFormat.Premul);
        using (var pixels = numbered.Lock())
            Marshal.Copy(Enumerable.Range(1, 6).Select(number => 0xFF << 24 | number).ToArray(), 0, pixels.Address, 6);

        var turned = UtilsTexture.RotateTexture(numbered, degrees);

        Assert.Equal((width, expected), (turned.PixelSize.Width, string.Concat(Pixels(turned).Select(pixel => (byte)pixel))));
    }

    [AvaloniaFact]
    public void ScalesToFitOrToFill()
    {
        var photo = Photo(80, 20);
        var filled = UtilsTexture.ResizeAndCrop(photo, 8, 10);

        Assert.Equal(new PixelSize(8, 10), filled.PixelSize);
        Assert.All(Pixels(filled), pixel => Assert.Equal(Colors.Lime.ToUInt32(), pixel));
        Assert.Same(photo, UtilsTexture.ResizeAndCrop(photo, 80, 20));
        Assert.Equal(["10, 2", "1, 1", "160, 40"], new[] { 10, 1, 160 }.Select(size => UtilsTexture.ScaleDownMin(photo, size).PixelSize.ToString()));
    }

    [AvaloniaFact]
    public void TheCaptureKeySavesOnePictureOfTheWindow()
    {
        var window = new Window { Width = 300, Height = 60, Content = new Panel { Background = Brushes.Lime, Children = { new ShowVersion() } } };
        window.Show();
        var lifetime = new Lifetime();
        window.Closed += (_, _) => lifetime.End();
        _ = new CaptureManager(window, lifetime);
        _ = new CaptureManager(window, lifetime);

        foreach (var key in new[] { PhysicalKey.F5, PhysicalKey.F6, PhysicalKey.F6 })
            window.KeyPressQwerty(key, RawInputModifiers.None);
        window.Close();

        var pixels = Pixels(new Bitmap(Assert.Single(Directory.GetFiles(Path.Combine(AppPaths.data, "Screenshots"), "screenCapture_*_(*).png"))));
        var (left, versionCorner) = (pixels[10 * 300], pixels[10 * 300 + 299]);
        Assert.Equal((Colors.Lime.ToUInt32(), true), (left, versionCorner != left));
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
