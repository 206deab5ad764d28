namespace Tovin.Foundation;

/// <summary>The folders that belong to the program. Only their owner can look inside.</summary>
public static class AppPaths
{
    /// <summary>The folder of everything that must be kept. The environment variable TOVIN_DATA moves it.</summary>
    public static string data => Create(
        Environment.GetEnvironmentVariable("TOVIN_DATA") is { Length: > 0 } folder
            ? Path.GetFullPath(folder)
            : Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Tovin"));

    /// <summary>The folder of what can be fetched or made again.</summary>
    public static string cache => Create(Path.Combine(data, "Cache"));

    /// <summary>The path of a file below a folder, whose own folder is made when it is missing.</summary>
    /// <exception cref="ArgumentException">The name leads out of the folder.</exception>
    public static string GetFile(string folder, string name)
    {
        var root = Path.TrimEndingDirectorySeparator(Path.GetFullPath(folder)) + Path.DirectorySeparatorChar;
        var file = Path.GetFullPath(Path.Combine(root, name));
        if (!file.StartsWith(root, StringComparison.Ordinal) || Path.EndsInDirectorySeparator(file))
            throw new ArgumentException($"Not a file inside {folder}: {name}", nameof(name));
        Create(Path.GetDirectoryName(file)!);
        return file;
    }

    private static string Create(string folder)
    {
        try
        {
            if (OperatingSystem.IsWindows())
                Directory.CreateDirectory(folder);
            else
                Directory.CreateDirectory(folder, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.UserExecute);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            // Whoever writes there is told. On a full or locked disk the program must still get far enough to say so.
        }
        return folder;
    }
}
