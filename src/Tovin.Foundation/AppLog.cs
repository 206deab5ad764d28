using System.Globalization;

namespace Tovin.Foundation;

/// <summary>The program's log: on the console and in a file of the data folder.</summary>
public static class AppLog
{
    private const long MaxFileSize = 1_000_000;
    private const int LinesInMemory = 12;

    private static readonly Lock Gate = new();
    private static readonly Queue<string> LastLines = [];

    /// <summary>Raised with the line of each error, on the thread that reports it.</summary>
    public static event Action<string>? onError;

    public static void Info(string text) => Write("INFO", text, null);

    public static void Warning(string text, Exception? exception = null) => Write("WARNING", text, exception);

    public static void Error(string text, Exception? exception = null)
    {
        var line = Write("ERROR", text, exception);
        Try(() => onError?.Invoke(line));
    }

    /// <summary>The newest entries in short, the oldest first.</summary>
    public static string[] GetLastLines()
    {
        lock (Gate)
            return [.. LastLines];
    }

    private static string Write(string level, string text, Exception? exception)
    {
        var time = Clock.Now.ToString("yyyy-MM-dd HH:mm:ss.fff", CultureInfo.InvariantCulture);
        var line = $"{time} {level} {text}{(exception is null ? "" : Environment.NewLine + exception)}";
        lock (Gate)
        {
            LastLines.Enqueue($"{time[11..19]} {level} {text}");
            if (LastLines.Count > LinesInMemory)
                LastLines.Dequeue();
            Try(() => Console.Error.WriteLine(line));
            Try(() => WriteToFile(line));
        }
        return line;
    }

    private static void WriteToFile(string line)
    {
        var file = new FileInfo(AppPaths.GetFile(AppPaths.data, "log.txt"));
        if (file.Exists && file.Length > MaxFileSize)
            File.Move(file.FullName, AppPaths.GetFile(AppPaths.data, "log.old.txt"), overwrite: true);
        File.AppendAllText(file.FullName, line + Environment.NewLine);
    }

    /// <summary>A log that cannot be written must never stop what it reports on.</summary>
    private static void Try(Action action)
    {
        try
        {
            action();
        }
        catch (Exception)
        {
            // There is nowhere left to report it.
        }
    }
}
