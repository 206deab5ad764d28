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
    public static async Task EraseOverdueAsync(params string[] folders)
    {
        foreach (var dueKey in PlayerPrefs.FindKeys(key => key.StartsWith(DueKey + "_", StringComparison.Ordinal) && PlayerPrefs.GetInt(key) < today))
        {
            var storageName = dueKey[(DueKey.Length + 1)..];
            if (Account.UserIdOf(storageName) is { } userId && await new WebServiceAccountErased(userId).ReadAsync() is { isErased: true })
                Erase(storageName, folders);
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
        try
        {
            foreach (var parent in folders.Select(folder => new DirectoryInfo(Path.Combine(AppPaths.data, folder))).Where(parent => parent.Exists))
                Array.Find(parent.GetDirectories(), own => own.Name == storageName)?.Delete(recursive: true);
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            AppLog.Warning("[DeletedAccounts] Not erased: " + error.Message);
            return;
        }
        PlayerPrefs.FindKeys(key => $"{key}_".Contains($"_{storageName}_", StringComparison.Ordinal)).ForEach(PlayerPrefs.DeleteKey);
        PlayerPrefs.Save();
    }
}
