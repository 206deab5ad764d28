/*
 * Checks that upgrades of the database keep its rows, copy it first and undo themselves on
 * failure. Tests put a database into _folder through a plain SQLite connection, let the server or
 * UpgradeAsync work on it, then look at the tables and at the copies named before-*.
 * OpenCurrentAsync prepares a database of this version with the early rows, on which the made-up
 * later migrations are tried. The plain connections bypass the server's model, so they can read
 * any state of the tables.
 */
using Microsoft.Data.Sqlite;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend.Tests;

public sealed class MigrationTests : IDisposable
{
    /// <summary>A database as the versions without migrations left it, with fewer tables and columns than the last of them.</summary>
    private const string Early = """
        CREATE TABLE Accounts (Id INTEGER PRIMARY KEY AUTOINCREMENT, Email TEXT NOT NULL, Pseudo TEXT NOT NULL, PseudoKey TEXT NOT NULL);
        CREATE TABLE UsageEvents (Id INTEGER PRIMARY KEY AUTOINCREMENT, AccountId INTEGER NOT NULL REFERENCES Accounts, Type TEXT NOT NULL);
        INSERT INTO Accounts VALUES (7, 'ida@example.org', 'Ida', 'ida'), (8, 'max@example.org', 'Max', 'max');
        INSERT INTO UsageEvents VALUES (3, 7, 'TALK');
        DELETE FROM Accounts WHERE Id = 8;
        """;

    /// <summary>
    /// xUnit makes an instance for each test, so no two tests share this folder.
    /// </summary>
    private readonly string _folder = Directory.CreateTempSubdirectory("tovin-").FullName;

    private static CancellationToken Token => TestContext.Current.CancellationToken;

    private string[] Copies => Directory.GetFiles(_folder, "before-*", SearchOption.AllDirectories);

    public void Dispose()
    {
        if (Directory.Exists(_folder))
            Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void Model_has_no_change_without_its_migration()
    {
        using var db = Database.InMemory();

        Assert.False(db.Database.HasPendingModelChanges(), "The model has changed: run tools/add-migration.");
    }

    [Fact]
    public async Task Early_database_keeps_its_rows_and_ids_and_is_copied_first()
    {
        using var cutOff = Open(); // while it is open, the rows stand in the log alone, as after a crash
        cutOff.Execute("PRAGMA journal_mode = WAL;" + Early);

        await using var backend = await StartAsync();

        var ida = await backend.ReadAsync(db => db.Accounts.SingleAsync(Token));
        // The early table has neither reminders nor campuses, so 3 and 0 are what the upgrade
        // fills in for an existing row.
        Assert.Equal((7, "Ida", 3, 0), (ida.Id, ida.Pseudo, ida.PauseRemindersPerDay, ida.CampusIds.Count));
        Assert.Equal("TALK", (await backend.ReadAsync(db => db.UsageEvents.SingleAsync(Token))).Type);
        // Id 8 was given to Max and deleted. The next must be 9, not 8, although 7 is the highest
        // id still present.
        Assert.Equal(9, (await backend.AddAccountAsync()).Id);
        cutOff.Close();
        // Finding Ida in the copy shows that it includes rows that stood only in the log.
        using (var copy = Open(Assert.Single(Copies)))
            Assert.Equal(["Ida"], copy.Texts("SELECT Pseudo FROM Accounts"));

        // A clean-up dated 31 days ahead must remove the copy.
        await new StartupFeature().CleanAsync(backend.Services, backend.Time.GetUtcNow().UtcDateTime.AddDays(31), Token);
        Assert.Empty(Copies);
    }

    [Fact]
    public async Task Upgrade_that_fails_leaves_the_database_as_it_was()
    {
        using var file = Open();
        // The early table has no unique rule, so a second account with the same address and key
        // can be inserted. The upgrade must then throw.
        file.Execute(Early + "INSERT INTO Accounts VALUES (9, 'ida@example.org', 'Ida', 'ida')");

        await Assert.ThrowsAsync<SqliteException>(StartAsync);

        // Neither a migrations history nor a half-made table may remain. SQLite sorts capitals
        // before small letters, hence sqlite_sequence comes last.
        Assert.Equal(["Accounts", "UsageEvents", "sqlite_sequence"], file.Texts("SELECT name FROM sqlite_master ORDER BY name"));
        Assert.Equal(["Ida", "Ida"], file.Texts("SELECT Pseudo FROM Accounts"));
    }

    [Fact]
    public async Task Later_migration_keeps_rows_and_gives_no_id_again_and_is_copied_first()
    {
        using var file = await OpenCurrentAsync();

        await UpgradeAsync<LaterMigration>();

        Assert.Equal(["Ida, TALK"], file.Texts("SELECT Nickname || ', ' || Type FROM Accounts JOIN UsageEvents ON AccountId = Accounts.Id"));
        // The table has been made anew, yet its counter must survive: 8 was used and deleted in
        // the early rows, so the next id is 9.
        Assert.Equal(["9"], file.Texts("INSERT INTO Accounts (Nickname) VALUES ('Zoé') RETURNING CAST(Id AS TEXT)"));
        using var copy = Open(Assert.Single(Copies));
        Assert.Equal(["Ida"], copy.Texts("SELECT Pseudo FROM Accounts"));
    }

    [Fact]
    public async Task Later_migration_that_fails_half_way_leaves_a_database_that_this_version_serves()
    {
        // Indexes that SQLite makes by itself have no SQL text and are left out. The rest is the
        // whole schema, to be compared after the failure.
        using var file = await OpenCurrentAsync();
        var tables = file.Texts("SELECT sql FROM sqlite_master WHERE sql NOT NULL");

        var failure = await Assert.ThrowsAsync<SqliteException>(UpgradeAsync<FailingMigration>);

        // The name shows that the second statement failed, after the drop of UsageEvents had been
        // committed. Rolling back a transaction could not bring that table back, yet the schema
        // must be the same as before.
        Assert.Contains("Nowhere", failure.Message);
        Assert.Equal(tables, file.Texts("SELECT sql FROM sqlite_master WHERE sql NOT NULL"));
        // The changed user_version plays the part of another build, and the start after it must
        // still serve the old rows.
        file.Execute("PRAGMA user_version = 1");
        await using var backend = await StartAsync();
        Assert.Equal("TALK", (await backend.ReadAsync(db => db.UsageEvents.SingleAsync(Token))).Type);
    }

    [Fact]
    public async Task Another_build_copies_nothing_and_an_older_one_keeps_off()
    {
        await StartAndStopAsync();
        using var file = Open();
        file.Execute("PRAGMA user_version = 1");

        await StartAndStopAsync();
        Assert.Empty(Copies);

        // The history now names a migration that this version does not know, so the start must
        // refuse. The user_version is set again because the start in between may have changed it.
        file.Execute("PRAGMA user_version = 1; INSERT INTO __EFMigrationsHistory VALUES ('99990101000000_Later', '10.0')");
        Assert.Equal(StorageFault.NewerVersion, (await Assert.ThrowsAsync<StorageException>(StartAsync)).fault);
    }

    private Task<TestBackend> StartAsync() => TestBackend.StartAsync(settings => settings with { DataFolder = _folder });

    /// <summary>The early rows in a database that has had all migrations of this version.</summary>
    private async Task<SqliteConnection> OpenCurrentAsync()
    {
        var file = Open();
        file.Execute(Early);
        await StartAndStopAsync();
        // Upgrading the early rows has made a copy of its own. It is deleted so that tests can
        // expect exactly one from the later upgrade. The open connection passes to the caller, who
        // must dispose of it.
        Array.ForEach(Copies, File.Delete);
        return file;
    }

    /// <summary>
    /// Upgrades without a running server, so the folder must not be in use by one. The database is
    /// closed even when the upgrade throws, before the draft and the claim on the folder are
    /// released, so that the same test can start a server on it afterwards.
    /// </summary>
    private async Task UpgradeAsync<T>() where T : LaterMigration
    {
        using var folder = await DataFolder.ClaimAsync(_folder, Token);
        await using var draft = MigrationsWith<T>.Draft();
        try
        {
            await Schema.UpgradeAsync(folder, draft, new DateTime(2030, 1, 1, 0, 0, 0, DateTimeKind.Utc), Token);
        }
        finally
        {
            Database.Close(folder);
        }
    }

    private async Task StartAndStopAsync()
    {
        // Port 0 lets the system choose a free one, so servers running side by side do not clash.
        // Sample data is off to keep the early rows the only ones.
        var host = await BackendHost.StartAsync(new() { DataFolder = _folder, Address = "http://127.0.0.1:0", SampleData = false }, Token);
        await host.StopAsync(Token);
    }

    private SqliteConnection Open(string? file = null)
    {
        // Without pooling, closing the connection really closes the file. A pooled one would keep
        // it open and could get in the way of later steps and of deleting the folder.
        var connection = new SqliteConnection($"Data Source={file ?? Path.Combine(_folder, "tovin.db")};Pooling=False");
        connection.Open();
        return connection;
    }
}
