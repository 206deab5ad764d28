/*
 * Checks how the server tells storage faults apart at its start and what it does about them. Tests
 * start BackendHost directly on a temporary folder, spoil or replace tovin.db while no server
 * runs, and start again. StartAsync has to refuse a damaged database, while StartAnewAsync puts it
 * aside and makes a new one. Ask and AccountIdsAsync read the outcome, the first by plain SQL and
 * the second through a running server.
 */
using Microsoft.Data.Sqlite;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend.Tests;

public sealed class StorageTests : IDisposable
{
    private readonly BackendSettings _settings = new()
    {
        DataFolder = Directory.CreateTempSubdirectory("tovin-").FullName,
        Address = "http://127.0.0.1:0",
    };

    private string DatabasePath => Path.Combine(_settings.DataFolder, "tovin.db");

    private static CancellationToken Token => TestContext.Current.CancellationToken;

    public void Dispose() => Directory.Delete(_settings.DataFolder, recursive: true);

    [Theory]
    [InlineData("overwritten")]
    [InlineData("hole in the middle")]
    [InlineData("emptied")]
    [InlineData("removed")]
    public async Task Damaged_database_is_left_alone_until_a_new_one_is_asked_for(string damage)
    {
        // The first start creates the database along with accounts whose ids can be told from
        // those of a later one.
        var before = await AccountIdsAsync(BackendHost.StartAsync);
        var bytes = File.ReadAllBytes(DatabasePath);
        // The hole blanks 10,000 bytes and keeps the length: in a file of 100,000 bytes, those
        // from 80,000 to 89,999. The last two cases both give an empty file, which is then deleted
        // for "removed".
        bytes = damage switch
        {
            "overwritten" => [.. bytes.Reverse()],
            "hole in the middle" => [.. bytes[..^20_000], .. new byte[10_000], .. bytes[^10_000..]],
            _ => [],
        };
        File.WriteAllBytes(DatabasePath, bytes);
        if (damage == "removed")
            File.Delete(DatabasePath);

        Assert.Equal(StorageFault.Damaged, (await Assert.ThrowsAsync<StorageException>(() => BackendHost.StartAsync(_settings, Token))).fault);

        var after = await AccountIdsAsync(BackendHost.StartAnewAsync);
        // The new database has as many accounts as the old one, but none may reuse an old id.
        Assert.Equal(before.Count, after.Except(before).Count());
        var aside = Assert.Single(Directory.GetDirectories(_settings.DataFolder, "damaged-*"));
        // Equal bytes prove that neither the refused start nor the new one altered the damaged
        // file before it was put aside.
        if (damage != "removed")
            Assert.Equal(bytes, File.ReadAllBytes(Path.Combine(aside, "tovin.db")));
        Assert.Equal(after, await AccountIdsAsync(BackendHost.StartAnewAsync)); // a sound one is never set aside
    }

    [Fact]
    public async Task Copy_made_at_work_takes_the_place_of_the_database()
    {
        var copy = DatabasePath + ".copy";
        var host = await BackendHost.StartAsync(_settings, Token);
        // VACUUM INTO writes a complete copy while the server runs. The copy takes the database's
        // place only once the server has stopped.
        Ask("VACUUM INTO $0", copy);
        await host.StopAsync(Token);
        File.Move(copy, DatabasePath, overwrite: true);

        host = await BackendHost.StartAsync(_settings, Token);
        var mode = Ask("PRAGMA journal_mode");
        await host.StopAsync(Token);

        Assert.Equal(["wal"], mode); // without its log, one slow writer would hold up all readers
    }

    [Fact]
    public async Task Database_that_cannot_be_written_is_not_called_damaged()
    {
        Directory.CreateDirectory(DatabasePath); // unlike a missing right, this stops an administrator too

        // StartAnewAsync is used because it is the call that replaces a damaged database. It must
        // report the fault here instead.
        Assert.Equal(StorageFault.ReadOnly, (await Assert.ThrowsAsync<StorageException>(() => BackendHost.StartAnewAsync(_settings, Token))).fault);
    }

    [Fact]
    public void Full_disk_is_known_from_the_database_and_from_a_file()
    {
        using var connection = new SqliteConnection("Data Source=:memory:");
        connection.Open();
        // A database held to a single page has no room for the page that a new table needs, so
        // SQLite reports it as full without a full disk.
        using var command = new SqliteCommand("PRAGMA max_page_count = 1", connection);
        command.ExecuteNonQuery();
        command.CommandText = "CREATE TABLE Notes (Id)";

        // The fault sits inside a DbUpdateException, as EF Core throws it, so FaultOf has to look
        // at the inner exception.
        Assert.Equal(StorageFault.DiskFull, StorageException.FaultOf(new DbUpdateException("", Record.Exception(() => command.ExecuteNonQuery()))));
        // On Linux, each write to /dev/full fails for want of room.
        if (OperatingSystem.IsLinux())
            Assert.Equal(StorageFault.DiskFull, StorageException.FaultOf(Record.Exception(() => File.WriteAllText("/dev/full", "x"))));
    }

    private List<string> Ask(string sql, params object[] values)
    {
        using var connection = new SqliteConnection($"Data Source={DatabasePath};Pooling=False");
        connection.Open();
        return connection.Texts(sql, values);
    }

    /// <summary>
    /// Taking the start as a function lets both ways of starting be compared. The ids are sorted so
    /// that lists can be equal, and the host is stopped before returning so that the caller may
    /// change the file.
    /// </summary>
    private async Task<List<int>> AccountIdsAsync(Func<BackendSettings, CancellationToken, Task<BackendHost>> start)
    {
        await using var host = await start(_settings, Token);
        await using var scope = host.Services.CreateAsyncScope();
        var ids = await scope.ServiceProvider.GetRequiredService<Database>().Accounts.Select(account => account.Id).Order().ToListAsync(Token);
        await host.StopAsync(Token);
        return ids;
    }
}
