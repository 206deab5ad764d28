using System.Data.Common;
using Microsoft.Data.Sqlite;
using Microsoft.EntityFrameworkCore;
using Microsoft.EntityFrameworkCore.Design;
using Microsoft.EntityFrameworkCore.Diagnostics;
using Microsoft.EntityFrameworkCore.Infrastructure;
using Microsoft.EntityFrameworkCore.Storage;
using Microsoft.EntityFrameworkCore.Storage.ValueConversion;
using SQLitePCL;

namespace Tovin.Backend;

/// <summary>A row that belongs to one account and ends with it.</summary>
interface IOwned
{
    int Id { get; }

    int AccountId { get; }
}

/// <summary>The database. Each resource declares its tables in its own folder, in a part of this class.</summary>
sealed partial class Database(DbContextOptions<Database> options) : DbContext(options)
{
    /// <summary>SQLite counts the memory that it uses behind one lock for all threads. Nobody asks for the figure, and saves wait for each other.</summary>
    static Database()
    {
        Batteries_V2.Init();
        raw.sqlite3_config(raw.SQLITE_CONFIG_MEMSTATUS, 0);
    }

    public static void Configure(DbContextOptionsBuilder options, DataFolder folder) => Configure(options, ConnectionString(folder));

    /// <summary>A database without a file. It holds its rows while its connection is open.</summary>
    public static Database InMemory()
    {
        var options = new DbContextOptionsBuilder<Database>();
        Configure(options, "Data Source=:memory:");
        return new(options.Options);
    }

    public static SqliteConnection Connect(DataFolder folder)
    {
        var connection = new SqliteConnection(ConnectionString(folder));
        connection.Open();
        return connection;
    }

    /// <summary>Asks for one number without the model, whose making takes longer than all the rest of a start.</summary>
    public static async Task<long> ReadNumberAsync(DataFolder folder, string sql, CancellationToken cancellationToken)
    {
        await using var connection = Connect(folder);
        await using var command = connection.CreateCommand();
        command.CommandText = sql;
        return (long)(await command.ExecuteScalarAsync(cancellationToken))!;
    }

    /// <summary>SQLite opens a file that it may not write without a word, and fails only at the first change.</summary>
    public static bool IsReadOnly(DataFolder folder)
    {
        using var connection = Connect(folder);
        return raw.sqlite3_db_readonly(connection.Handle, "main") == 1;
    }

    /// <summary>Closes the connections that are kept for the next caller, and with them the file.</summary>
    public static void Close(DataFolder folder)
    {
        using var connection = new SqliteConnection(ConnectionString(folder));
        SqliteConnection.ClearPool(connection);
    }

    private static string ConnectionString(DataFolder folder) => new SqliteConnectionStringBuilder { DataSource = folder.Database }.ToString();

    private static void Configure(DbContextOptionsBuilder options, string connectionString) => options
        .UseSqlite(connectionString)
        // Whoever gets the exception knows whether it is an error, and logs it then.
        .ConfigureWarnings(log => log.Ignore(
            RelationalEventId.CommandError, RelationalEventId.ConnectionError, RelationalEventId.TransactionError,
            CoreEventId.SaveChangesFailed, CoreEventId.QueryIterationFailed))
        // A test compares model and migrations; a first start need not make two more models for that.
        .ConfigureWarnings(log => log.Ignore(RelationalEventId.PendingModelChangesWarning))
        .AddInterceptors(new ConnectionSetup(), new WriterQueue());

    /// <summary>Begins a transaction as soon as it is this caller's turn to write.</summary>
    public Task<IDbContextTransaction> BeginInTurnAsync() =>
        options.FindExtension<CoreOptionsExtension>()!.Interceptors!.OfType<WriterQueue>().Single().BeginAsync(Database);

    protected override void ConfigureConventions(ModelConfigurationBuilder conventions) =>
        conventions.Properties<DateTime>().HaveConversion<UtcConverter>();

    protected override void OnModelCreating(ModelBuilder model)
    {
        // A deleted account is hidden from everybody; a sign-in looks behind the filter.
        model.Entity<Account>().HasQueryFilter(account => account.DeletedAt == null);

        foreach (var type in model.Model.GetEntityTypes().Where(type => type.ClrType.IsAssignableTo(typeof(IOwned))).ToList())
            model.Entity(type.ClrType).HasOne(typeof(Account)).WithMany().HasForeignKey(nameof(IOwned.AccountId)).OnDelete(DeleteBehavior.Cascade);
    }

    /// <summary>SQLite keeps no time zone. All times are UTC.</summary>
    private sealed class UtcConverter() : ValueConverter<DateTime, DateTime>(time => time, time => DateTime.SpecifyKind(time, DateTimeKind.Utc));

    /// <summary>For a writer of another program, such as a backup tool: SQLite notices its end sooner than the driver's own retries.</summary>
    private sealed class ConnectionSetup : DbConnectionInterceptor
    {
        public override void ConnectionOpened(DbConnection connection, ConnectionEndEventData eventData) =>
            raw.sqlite3_busy_timeout(((SqliteConnection)connection).Handle, 15_000);

        public override Task ConnectionOpenedAsync(DbConnection connection, ConnectionEndEventData eventData, CancellationToken cancellationToken = default)
        {
            ConnectionOpened(connection, eventData);
            return Task.CompletedTask;
        }
    }
}

/// <summary>How <c>tools/add-migration</c> gets at the model.</summary>
sealed class DatabaseAtDesignTime : IDesignTimeDbContextFactory<Database>
{
    public Database CreateDbContext(string[] args) => Database.InMemory();
}

/// <summary>Rows of the caller. What belongs to somebody else does not exist for the caller.</summary>
static class OwnedRows
{
    public static IQueryable<T> Of<T>(this IQueryable<T> rows, Caller caller) where T : class, IOwned =>
        rows.Where(row => row.AccountId == caller.Id);

    public static async Task<T> GetAsync<T>(this IQueryable<T> rows, Caller caller, int id) where T : class, IOwned =>
        await rows.Of(caller).FirstOrDefaultAsync(row => row.Id == id) ?? throw Failure.NotFound();
}
