/*
 * Supplies made-up migrations that come after the server's own, so that tests can upgrade a
 * database beyond the current version. LaterMigration succeeds and FailingMigration breaks off
 * half way; both carry the same id. MigrationsWith<T> takes the place of EF Core's migrations
 * assembly and adds T to the real ones, and its Draft makes a Database that uses it.
 */
using System.Reflection;
using Microsoft.EntityFrameworkCore;
using Microsoft.EntityFrameworkCore.Infrastructure;
using Microsoft.EntityFrameworkCore.Migrations;
using Tovin.Backend.Data.Migrations;

namespace Tovin.Backend.Tests;

/// <summary>What a later version might do: it renames one column of the accounts and changes another, for which SQLite makes the table anew.</summary>
[Migration(Id)]
class LaterMigration : Migration
{
    /// <summary>
    /// The year 9999 makes this id sort after ids with ordinary dates, so the migration runs last.
    /// </summary>
    public const string Id = "99990101000000_Later";

    protected override void Up(MigrationBuilder migration)
    {
        migration.RenameColumn("Pseudo", "Accounts", "Nickname");
        migration.AlterColumn<string>("Email", "Accounts", "TEXT", nullable: true);
    }

    /// <summary>
    /// For the rebuild of the table, EF Core takes the columns from this model. Columns not named
    /// here are gone afterwards, so a row can then be inserted with a Nickname alone.
    /// </summary>
    protected override void BuildTargetModel(ModelBuilder model) => model.Entity("Account", account =>
    {
        account.Property<int>("Id").ValueGeneratedOnAdd();
        account.Property<string>("Email");
        account.Property<string>("Nickname").IsRequired();
        account.HasKey("Id");
        account.ToTable("Accounts");
    });
}

/// <summary>Fails when its first change has been committed.</summary>
[Migration(Id)]
sealed class FailingMigration : LaterMigration
{
    protected override void Up(MigrationBuilder migration)
    {
        migration.DropTable("UsageEvents");
        // EF Core commits the open transaction before a command that suppresses it. The dropped
        // table is therefore already lost when this statement fails on a table that does not
        // exist.
        migration.Sql("DELETE FROM Nowhere", suppressTransaction: true);
    }
}

/// <summary>The server's migrations, and one more.</summary>
sealed class MigrationsWith<T> : IMigrationsAssembly where T : LaterMigration
{
    public Assembly Assembly => typeof(First).Assembly;

    public ModelSnapshot? ModelSnapshot => null;

    /// <summary>
    /// T lives in the test assembly, so the search through the server's assembly does not find it
    /// and it is appended. Ordinal order of the ids is the order in which they are applied, and two
    /// equal ids would throw.
    /// </summary>
    public IReadOnlyDictionary<string, TypeInfo> Migrations => new SortedList<string, TypeInfo>(
        Assembly.DefinedTypes.Where(type => type.IsSubclassOf(typeof(Migration))).Append(typeof(T).GetTypeInfo())
            .ToDictionary(type => type.GetCustomAttribute<MigrationAttribute>()!.Id),
        StringComparer.Ordinal);

    public static Database Draft()
    {
        using var usual = Database.InMemory();
        var options = new DbContextOptionsBuilder<Database>((DbContextOptions<Database>)usual.GetService<IDbContextOptions>());
        return new(options.ReplaceService<IMigrationsAssembly, MigrationsWith<T>>().Options);
    }

    /// <summary>
    /// Matching the end accepts a full id as well as a bare name: "Later" finds
    /// "99990101000000_Later". Without a match the result is null.
    /// </summary>
    public string? FindMigrationId(string nameOrId) => Migrations.Keys.FirstOrDefault(id => id.EndsWith(nameOrId, StringComparison.Ordinal));

    public Migration CreateMigration(TypeInfo migrationClass, string activeProvider)
    {
        var migration = (Migration)Activator.CreateInstance(migrationClass)!;
        migration.ActiveProvider = activeProvider;
        return migration;
    }
}
