using System.Text;

namespace Tovin.Foundation;

/// <summary>Replaces files so that a crash or a full disk leaves the earlier content whole.</summary>
public static class SafeFile
{
    /// <summary>Writes a text that only its owner can read.</summary>
    public static void Write(string file, string text) => Write(file, Encoding.UTF8.GetBytes(text));

    /// <summary>Writes bytes that only their owner can read.</summary>
    public static void Write(string file, ReadOnlySpan<byte> bytes)
    {
        // Two windows may save the same file at the same moment: neither must put the other's half in its place.
        var beside = ProgramCopy.number == 1 ? $"{file}.new" : $"{file}.{ProgramCopy.number}.new";
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows())
            options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        try
        {
            using var stream = new FileStream(beside, options);
            stream.Write(bytes);
            stream.Flush(flushToDisk: true);
        }
        catch (IOException) when (File.Exists(beside))
        {
            File.Delete(beside); // it has taken the last room on the disk
            throw;
        }
        File.Move(beside, file, overwrite: true);
    }
}
