using Microsoft.EntityFrameworkCore;
using Microsoft.EntityFrameworkCore.Infrastructure;
using Microsoft.EntityFrameworkCore.Metadata;
using Microsoft.EntityFrameworkCore.Migrations;
using Microsoft.EntityFrameworkCore.Migrations.Operations;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend;

/// <summary>
/// Brings the tables up to date with the classes: creates the tables, columns and indexes that are missing.
/// It never drops or changes one, so rows written by an older version stay.
/// </summary>
static class Schema
{
    /// <summary>Changes with every change of this assembly, so an unchanged one skips all the work, which takes most of a start.</summary>
    private static readonly int Version = BitConverter.ToInt32(typeof(Schema).Module.ModuleVersionId.ToByteArray());

    private static readonly string SetVersion = $"PRAGMA user_version = {Version}";

    public static async Task UpdateAsync(IServiceProvider services, CancellationToken cancellationToken)
    {
        if (await Database.ReadNumberAsync(services.GetRequiredService<DataFolder>(), "PRAGMA user_version", cancellationToken) == Version)
            return;
        await using var scope = services.CreateAsyncScope();
        var db = scope.ServiceProvider.GetRequiredService<Database>();
        await db.Database.ExecuteSqlRawAsync("PRAGMA journal_mode = WAL", cancellationToken);
        await using var transaction = await db.Database.BeginTransactionAsync(cancellationToken);
        var existing = await db.Database.SqlQuery<string>(
            $"SELECT m.name AS Value FROM sqlite_master m UNION ALL SELECT m.name || '.' || c.name FROM sqlite_master m, pragma_table_info(m.name) c WHERE m.type = 'table'")
            .ToHashSetAsync(StringComparer.OrdinalIgnoreCase, cancellationToken);
        var model = db.GetService<IDesignTimeModel>().Model;
        var missing = db.GetService<IMigrationsModelDiffer>().GetDifferences(null, model.GetRelationalModel())
            .SelectMany(operation => Missing(operation, existing, model)).ToList();
        foreach (var command in db.GetService<IMigrationsSqlGenerator>().Generate(missing, model))
            await db.Database.ExecuteSqlRawAsync(command.CommandText.Replace("{", "{{").Replace("}", "}}"), cancellationToken);
        await db.Database.ExecuteSqlRawAsync(SetVersion, cancellationToken);
        await transaction.CommitAsync(cancellationToken);
    }

    private static IEnumerable<MigrationOperation> Missing(MigrationOperation operation, HashSet<string> existing, IModel model) => operation switch
    {
        CreateTableOperation table when existing.Contains(table.Name) =>
            table.Columns.Where(column => !existing.Contains($"{table.Name}.{column.Name}")).Select(column => WithDefault(column, model)),
        CreateIndexOperation index when existing.Contains(index.Name) => [],
        _ => [operation],
    };

    /// <summary>Rows that are already there get the value that a new object of their class has.</summary>
    private static AddColumnOperation WithDefault(AddColumnOperation column, IModel model)
    {
        if (column.IsNullable)
            return column;
        var property = model.GetRelationalModel().FindTable(column.Table, null)!.FindColumn(column.Name)!.PropertyMappings[0].Property;
        var value = property.PropertyInfo!.GetValue(Activator.CreateInstance(property.DeclaringType.ClrType));
        column.DefaultValue = property.GetTypeMapping().Converter is { } converter ? converter.ConvertToProvider(value) : value;
        return column;
    }
}
