namespace Tovin.Foundation;

/// <summary>Which of the programs that run on one data folder this one is. Each may have another person signed in.</summary>
public static class ProgramCopy
{
    private const int MostCopies = 16;

    private static FileStream? _claim;

    /// <summary>1 for the first, and for a program that runs alone.</summary>
    public static int number { get; private set; } = 1;

    /// <summary>Whether no other program uses the data folder now.</summary>
    public static bool isAlone => Enumerable.Range(1, MostCopies).All(other => other == number || IsFree(other));

    /// <summary>Takes the lowest number that is free. The system gives it back when the program ends, however it ends.</summary>
    public static void Claim()
    {
        for (number = 1; number < MostCopies; number++)
        {
            var file = FileOf(number);
            try
            {
                _claim = new FileStream(file, FileMode.OpenOrCreate, FileAccess.Read, FileShare.None);
                return;
            }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException)
            {
                if (error is UnauthorizedAccessException || !File.Exists(file))
                    return; // the folder is at fault, not another program
            }
        }
    }

    private static string FileOf(int copy) => Path.Combine(AppPaths.data, $"window-{copy}.lock");

    private static bool IsFree(int copy)
    {
        try
        {
            if (File.Exists(FileOf(copy)))
                new FileStream(FileOf(copy), FileMode.Open, FileAccess.Read, FileShare.None).Dispose();
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return false;
        }
    }

    /// <summary>Whoever starts the program again while this one is still tidying up is the first again.</summary>
    public static void Release() => _claim?.Dispose();
}
