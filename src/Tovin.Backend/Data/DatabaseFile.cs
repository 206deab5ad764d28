using System.Globalization;

namespace Tovin.Backend;

/// <summary>The file of the database: whether it is sound, and how a new one takes the place of one that is not.</summary>
static class DatabaseFile
{
    /// <summary>
    /// Programs keep preferences and caches under the number of an account. So that nobody inherits those of a lost
    /// database, each new one of a folder counts its accounts from this much higher.
    /// </summary>
    private const int AccountsPerGeneration = 1_000_000;

    /// <exception cref="StorageException">The folder has had a database, and it is not what it was.</exception>
    public static async Task CheckAsync(DataFolder folder, CancellationToken cancellationToken)
    {
        if (new FileInfo(folder.Database) is not { Exists: true, Length: > 0 })
        {
            if (IsInUse(folder))
                throw new StorageException(StorageFault.Damaged, folder.Root);
            return;
        }
        if (Database.IsReadOnly(folder))
            throw new StorageException(StorageFault.ReadOnly, folder.Root);
        if (await Database.ReadNumberAsync(folder, "SELECT quick_check = 'ok' FROM pragma_quick_check", cancellationToken) == 0)
            throw new StorageException(StorageFault.Damaged, folder.Root);
        if (IsInUse(folder) && await Database.ReadNumberAsync(folder, "SELECT count(*) FROM sqlite_master", cancellationToken) == 0)
            throw new StorageException(StorageFault.Damaged, folder.Root);
    }

    /// <summary>Whether a back-end has ever served this database. From then on it is never taken for a new one.</summary>
    public static bool IsInUse(DataFolder folder) => File.Exists(InUseMark(folder));

    public static void MarkInUse(DataFolder folder) => File.WriteAllText(InUseMark(folder), "");

    /// <summary>Gives a new database numbers for its accounts that no former one of this folder has used.</summary>
    public static async Task NumberAccountsAsync(DataFolder folder, CancellationToken cancellationToken)
    {
        if (Generation(folder) is > 0 and var generation)
            await Database.ReadNumberAsync(folder, $"""
                INSERT INTO sqlite_sequence SELECT 'Accounts', {generation * AccountsPerGeneration}
                WHERE NOT EXISTS (SELECT 1 FROM sqlite_sequence WHERE name = 'Accounts');
                SELECT changes()
                """, cancellationToken);
    }

    /// <summary>Moves the database and its users' files into a folder of their own, and answers it. Nothing is erased.</summary>
    public static string SetAside(DataFolder folder, DateTimeOffset now)
    {
        var generation = Generation(folder) + 1;
        var aside = Directory.CreateDirectory(Path.Combine(folder.Root, FormattableString.Invariant($"damaged-{now:yyyy-MM-dd}-{generation}"))).FullName;
        File.WriteAllText(GenerationFile(folder), generation.ToString(CultureInfo.InvariantCulture));
        foreach (var subfolder in new[] { folder.Files, folder.Outbox })
            Directory.Move(subfolder, Path.Combine(aside, Path.GetFileName(subfolder)));
        foreach (var file in new[] { folder.Database + "-wal", folder.Database + "-shm", folder.Database }.Where(File.Exists))
            File.Move(file, Path.Combine(aside, Path.GetFileName(file)));
        File.Delete(InUseMark(folder));
        return aside;
    }

    private static string InUseMark(DataFolder folder) => Path.Combine(folder.Root, "server.used");

    private static string GenerationFile(DataFolder folder) => Path.Combine(folder.Root, "server.generation");

    /// <summary>How many databases this folder has lost.</summary>
    private static int Generation(DataFolder folder) =>
        File.Exists(GenerationFile(folder)) && int.TryParse(File.ReadAllText(GenerationFile(folder)), out var generation) ? generation : 0;
}
