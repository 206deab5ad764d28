using Microsoft.Data.Sqlite;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>Applies the migrations that a database has not had yet, after putting a copy of it aside.</summary>
static class Schema
{
    /// <summary>As long as a deleted account is kept: no copy holds it for much longer.</summary>
    private static readonly TimeSpan CopyLife = TimeSpan.FromDays(30);

    /// <summary>Stands in a database that this very build has found up to date. Asking the migrations would take most of a start.</summary>
    private static readonly int Build = BitConverter.ToInt32(typeof(Schema).Module.ModuleVersionId.ToByteArray());

    /// <exception cref="StorageException">A newer version has upgraded the database.</exception>
    public static async Task UpdateAsync(DataFolder folder, DateTime now, CancellationToken cancellationToken)
    {
        // A copy that was put back has the number, but not the log beside it, without which readers and writers wait for each other.
        const string Mark = "SELECT iif(journal_mode = 'wal', user_version, 0) FROM pragma_user_version, pragma_journal_mode";
        if (await Database.ReadNumberAsync(folder, Mark, cancellationToken) == Build)
            return;
        await using var draft = Database.InMemory();
        await UpgradeAsync(folder, draft, now, cancellationToken);
    }

    /// <param name="draft">An empty database in memory, which knows the migrations.</param>
    public static async Task UpgradeAsync(DataFolder folder, Database draft, DateTime now, CancellationToken cancellationToken)
    {
        await using var file = Database.Connect(folder);
        var tables = file.Texts("SELECT name FROM sqlite_master WHERE type = 'table'");
        var applied = tables.Contains("__EFMigrationsHistory") ? file.Texts("SELECT MigrationId FROM __EFMigrationsHistory") : [];
        var known = draft.Database.GetMigrations().ToList();
        if (applied.Except(known).Any())
            throw new StorageException(StorageFault.NewerVersion, folder.Root);

        if (known.Except(applied).FirstOrDefault() is { } next)
        {
            // SQLite cannot make every migration in one transaction. So they change a draft, which then replaces the file's
            // content in one: an upgrade that fails or is cut off leaves the database as it was.
            await draft.Database.OpenConnectionAsync(cancellationToken);
            var memory = (SqliteConnection)draft.Database.GetDbConnection();
            var copy = tables.Count > 0 ? KeepCopy(file, Path.Combine(folder.Backups, $"before-{next}.db"), now) : null;
            if (applied.Count > 0)
                file.BackupDatabase(memory);
            else if (copy is not null)
                await EarlyDatabase.ReadAsync(copy, draft, cancellationToken);
            await draft.Database.MigrateAsync(cancellationToken);
            if (copy is not null)
                KeepCounters(copy, memory);
            memory.BackupDatabase(file);
        }
        file.Execute($"PRAGMA journal_mode = WAL; PRAGMA user_version = {Build}");
    }

    public static void EraseOldCopies(DataFolder folder, DateTime now)
    {
        foreach (var copy in Directory.GetFiles(folder.Backups, "before-*").Where(copy => File.GetLastWriteTimeUtc(copy) < now - CopyLife))
            DataFolder.TryDelete(copy);
    }

    /// <summary>
    /// Most changes of a column make its table anew, which then counts on from the highest id that is left in it. But ids of
    /// deleted rows must not come back: programs keep a user's messages and recordings under the number of the account.
    /// </summary>
    private static void KeepCounters(string copy, SqliteConnection draft) => draft.Execute("""
        ATTACH $0 AS former;
        DELETE FROM main.sqlite_sequence AS counter WHERE seq < (SELECT seq FROM former.sqlite_sequence WHERE name = counter.name);
        INSERT INTO main.sqlite_sequence SELECT * FROM former.sqlite_sequence WHERE name NOT IN (SELECT name FROM main.sqlite_sequence);
        DETACH former
        """, copy);

    /// <summary>One file with all that is committed, also what still stands in the log. It gets its name only when it is whole.</summary>
    private static string KeepCopy(SqliteConnection file, string copy, DateTime now)
    {
        var part = copy + ".part";
        File.Delete(part);
        file.Execute("VACUUM INTO $0", part);
        File.SetLastWriteTimeUtc(part, now);
        File.Move(part, copy, overwrite: true);
        return copy;
    }
}
