namespace Tovin.Accounts;

/// <summary>
/// Erases what this computer keeps of a deleted account. Like the server it waits 30 days, in which a sign-in brings
/// everything back: recordings and ready messages exist nowhere else.
/// </summary>
public static class DeletedAccounts
{
    private const string DueKey = "erase_after_day";
    private const int DaysOfGrace = 30;

    private static int today => DateOnly.FromDateTime(Clock.UtcNow).DayNumber;

    public static bool Holds(Account account) => PlayerPrefs.HasKey(account.KeyOf(DueKey));

    /// <summary>The deletion may have been taken back on another computer, so nothing goes without the server's word. The next start asks again.</summary>
    /// <param name="folders">Those of the data folder that have a folder for each user.</param>
    /// <param name="caches">Copies of everybody's pictures and sounds. They go whole, and the others' are fetched again.</param>
    public static async Task EraseOverdueAsync(string[] folders, string[] caches)
    {
        foreach (var dueKey in PlayerPrefs.FindKeys(key => key.StartsWith(DueKey + "_", StringComparison.Ordinal) && PlayerPrefs.GetInt(key) < today))
        {
            var storageName = dueKey[(DueKey.Length + 1)..];
            if (Account.UserIdOf(storageName) is { } userId && await new WebServiceAccountErased(userId).ReadAsync() is { isErased: true })
                Erase(storageName, [.. folders.Select(folder => Path.Combine(AppPaths.data, folder, storageName)), .. caches]);
        }
    }

    internal static void Add(Account account)
    {
        PlayerPrefs.SetInt(account.KeyOf(DueKey), today + DaysOfGrace);
        PlayerPrefs.Save();
    }

    internal static void TakeBack(Account account)
    {
        if (!Holds(account))
            return;
        PlayerPrefs.DeleteKey(account.KeyOf(DueKey));
        PlayerPrefs.Save();
    }

    /// <summary>The preferences go last, and with them the date: after a failure the next start tries again.</summary>
    private static void Erase(string storageName, string[] folders)
    {
        var erased = folders.Where(Directory.Exists).Select(TryErase).ToList();
        if (erased.Contains(false))
            return;
        PlayerPrefs.FindKeys(key => $"{key}_".Contains($"_{storageName}_", StringComparison.Ordinal)).ForEach(PlayerPrefs.DeleteKey);
        PlayerPrefs.Save();
    }

    /// <summary>Windows keeps a file that is in use. The others go all the same.</summary>
    private static bool TryErase(string folder)
    {
        var isErased = true;
        foreach (var file in Directory.GetFiles(folder, "*", SearchOption.AllDirectories))
            isErased &= Try(() => File.Delete(file));
        return isErased && Try(() => Directory.Delete(folder, recursive: true));
    }

    private static bool Try(Action erase)
    {
        try
        {
            erase();
            return true;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[DeletedAccounts] Not erased: " + error.Message);
            return false;
        }
    }
}
