using Microsoft.Data.Sqlite;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend;

/// <summary>A database from before the migrations. It has the tables and columns of the first one, or some of them.</summary>
static class EarlyDatabase
{
    /// <summary>Gives an empty, open database the first migration and all rows of the early one.</summary>
    public static async Task ReadAsync(string file, Database db, CancellationToken cancellationToken)
    {
        await db.Database.MigrateAsync(nameof(Data.Migrations.First), cancellationToken);
        var connection = (SqliteConnection)db.Database.GetDbConnection();
        connection.Execute("PRAGMA foreign_keys = OFF; ATTACH $0 AS early", file); // rows come table by table, children before their parents too
        foreach (var table in connection.Texts("""
            SELECT name FROM main.sqlite_master WHERE type = 'table' AND name <> 'sqlite_sequence'
            INTERSECT SELECT name FROM early.sqlite_master
            """))
            CopyRows(table, connection, db);
        connection.Execute("DETACH early; PRAGMA foreign_keys = ON");
    }

    private static void CopyRows(string table, SqliteConnection connection, Database db)
    {
        var had = connection.Texts("SELECT name FROM pragma_table_info($0, 'early') INTERSECT SELECT name FROM pragma_table_info($0, 'main')", table);
        var lacked = connection.Texts("SELECT name FROM pragma_table_info($0, 'main') WHERE [notnull]", table).Except(had).ToList();
        var columns = string.Join(", ", had.Concat(lacked).Select(column => $"[{column}]"));
        var values = string.Join(", ", had.Select(column => $"[{column}]").Concat(lacked.Select((_, index) => $"${index}")));
        connection.Execute(
            $"INSERT INTO main.[{table}] ({columns}) SELECT {values} FROM early.[{table}]", [.. lacked.Select(column => FirstValue(db, table, column))]);
    }

    /// <summary>What a new object of the table's class has there.</summary>
    private static object FirstValue(Database db, string table, string column)
    {
        var property = db.Model.GetRelationalModel().FindTable(table, null)!.FindColumn(column)!.PropertyMappings[0].Property;
        var value = property.PropertyInfo!.GetValue(Activator.CreateInstance(property.DeclaringType.ClrType));
        return (property.GetTypeMapping().Converter is { } converter ? converter.ConvertToProvider(value) : value)!;
    }
}
