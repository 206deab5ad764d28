using Avalonia;
using Avalonia.Media.Imaging;

namespace Tovin.Ui;

/// <summary>Cuts pictures to shape.</summary>
public static class TextureTools
{
    /// <summary>The largest square in the middle of a picture, as a new picture.</summary>
    public static Bitmap MakeSquare(Bitmap sourceTex)
    {
        var size = sourceTex.PixelSize;
        var side = Math.Min(size.Width, size.Height);
        var part = new PixelRect((size.Width - side) / 2, (size.Height - side) / 2, side, side);

        var square = new WriteableBitmap(part.Size, sourceTex.Dpi, sourceTex.Format, sourceTex.AlphaFormat);
        using var pixels = square.Lock();
        sourceTex.CopyPixels(part, pixels.Address, pixels.RowBytes * side, pixels.RowBytes);
        return square;
    }
}
