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
        Move(beside, file);
    }

    /// <summary>
    /// Keeps the other windows of the program away from the files that they share, while one reads such a file and writes it anew.
    /// Whoever takes long has been stopped in the middle: then the work goes on without a turn.
    /// </summary>
    public static IDisposable? TakeTurn()
    {
        for (var tries = 0; tries < 100; tries++)
        {
            try
            {
                return new FileStream(Path.Combine(AppPaths.data, "writing.lock"), FileMode.OpenOrCreate, FileAccess.Read, FileShare.None);
            }
            catch (IOException error) when (error is not DirectoryNotFoundException)
            {
                Thread.Sleep(5);
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                return null; // nothing can be written there, which the writing itself will say
            }
        }
        return null;
    }

    /// <summary>Reads a text that must not pass for lost because it is held for a moment.</summary>
    public static string Read(string file)
    {
        var text = "";
        Insist(() => text = File.ReadAllText(file));
        return text;
    }

    /// <summary>Gives a file or a folder, which is whole now, the name under which it is looked for.</summary>
    public static void Move(string beside, string place) => Insist(() =>
    {
        if (Directory.Exists(beside))
            Directory.Move(beside, place);
        else
            File.Move(beside, place, overwrite: true);
    });

    /// <summary>On Windows a virus scanner or a back-up may hold a file for a moment. Only what stays so is a failure.</summary>
    private static void Insist(Action action)
    {
        for (var pause = 10; ; pause *= 2)
        {
            try
            {
                action();
                return;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException && pause <= 80)
            {
                Thread.Sleep(pause);
            }
        }
    }
}
