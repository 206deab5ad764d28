namespace Tovin.Toolbox.Files;

/// <summary>Tells a GIF from other files.</summary>
public static class GifFiles
{
    /// <summary>By its name, else by its first bytes. What cannot be read is none.</summary>
    public static bool IsGifFile(string path)
    {
        if (path.EndsWith(".gif", StringComparison.OrdinalIgnoreCase))
            return true;
        try
        {
            using var file = File.OpenRead(path);
            Span<byte> head = stackalloc byte[4];
            file.ReadExactly(head);
            return head.SequenceEqual("GIF8"u8);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or ArgumentException)
        {
            return false;
        }
    }
}
