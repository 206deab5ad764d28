using Avalonia;
using Avalonia.Media;
using Avalonia.Media.Imaging;

namespace Tovin.Ui;

/// <summary>Turns and scales pictures. The source stays as it is.</summary>
public static class UtilsTexture
{
    /// <summary>A view of the whole picture, whose part can be narrowed without copying.</summary>
    public static CroppedBitmap? ToSprite(Bitmap? texture) => texture is null ? null : new(texture, new PixelRect(texture.PixelSize));

    /// <summary>Turns clockwise, in degrees. Width and height change places unless the turn is a half or a whole one.</summary>
    public static Bitmap RotateTexture(Bitmap textureSource, float rotation)
    {
        var source = textureSource.PixelSize;
        var target = rotation % 180 == 0 ? source : new PixelSize(source.Height, source.Width);
        var turn = Matrix.CreateScale(1.0 / source.Width, 1.0 / source.Height)
            * Matrix.CreateRotation(Matrix.ToRadians(rotation), new Point(0.5, 0.5))
            * Matrix.CreateScale(target.Width, target.Height);
        return Draw(textureSource, target, turn, BitmapInterpolationMode.LowQuality);
    }

    /// <summary>Gives the longer side that many pixels; a smaller picture grows.</summary>
    public static Bitmap ScaleDownMin(Bitmap textureSource, int size)
    {
        var source = textureSource.PixelSize;
        var scaled = Scale(source, (double)size / Math.Max(source.Width, source.Height));
        return DrawCentred(textureSource, scaled, scaled);
    }

    /// <summary>Fills a size and cuts off what stands over, evenly. A picture of that size is given back itself.</summary>
    public static Bitmap ResizeAndCrop(Bitmap textureSource, int width, int height)
    {
        var (source, target) = (textureSource.PixelSize, new PixelSize(width, height));
        if (source == target)
            return textureSource;
        return DrawCentred(textureSource, Scale(source, Math.Max((double)width / source.Width, (double)height / source.Height)), target);
    }

    private static PixelSize Scale(PixelSize size, double scale) =>
        new(Math.Max(1, (int)Math.Round(size.Width * scale)), Math.Max(1, (int)Math.Round(size.Height * scale)));

    private static Bitmap DrawCentred(Bitmap source, PixelSize scaled, PixelSize target)
    {
        var placement = Matrix.CreateScale((double)scaled.Width / source.PixelSize.Width, (double)scaled.Height / source.PixelSize.Height)
            * Matrix.CreateTranslation((target.Width - scaled.Width) / 2, (target.Height - scaled.Height) / 2);
        return Draw(source, target, placement, BitmapInterpolationMode.MediumQuality);
    }

    private static Bitmap Draw(Bitmap source, PixelSize size, Matrix placement, BitmapInterpolationMode smoothing)
    {
        var target = new RenderTargetBitmap(size);
        var whole = new Rect(source.PixelSize.ToSize(1));
        using var context = target.CreateDrawingContext();
        using (context.PushRenderOptions(new RenderOptions { BitmapInterpolationMode = smoothing }))
        using (context.PushTransform(placement))
            context.DrawImage(source, whole, whole);
        return target;
    }
}
