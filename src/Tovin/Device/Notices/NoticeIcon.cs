using Avalonia;
using Avalonia.Media.Imaging;

namespace Tovin.Device;

/// <summary>The program's icon beside its notices. Desktops take it from a file, and not from one of the window's kind.</summary>
internal static class NoticeIcon
{
    /// <summary>Empty when it cannot be written.</summary>
    public static string Find()
    {
        try
        {
            var file = AppPaths.GetFile(AppPaths.cache, "notice.png");
            if (File.Exists(file))
                return file;
            using var packaged = PackagedFiles.Open("Tovin.ico");
            using var icon = new Bitmap(packaged);
            using var small = icon.CreateScaledBitmap(new PixelSize(64, 64));
            small.Save(file, PngBitmapEncoderOptions.Default);
            return file;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return "";
        }
    }
}
