using Microsoft.Data.Sqlite;

namespace Tovin.Backend;

/// <summary>Statements past the model, for the work on the file itself. Their values are <c>$0</c>, <c>$1</c> and so on.</summary>
static class Sql
{
    public static void Execute(this SqliteConnection connection, string sql, params object[] values)
    {
        using var command = Command(connection, sql, values);
        command.ExecuteNonQuery();
    }

    /// <summary>The first column of all rows.</summary>
    public static List<string> Texts(this SqliteConnection connection, string sql, params object[] values)
    {
        using var command = Command(connection, sql, values);
        using var rows = command.ExecuteReader();
        List<string> texts = [];
        while (rows.Read())
            texts.Add(rows.GetString(0));
        return texts;
    }

    private static SqliteCommand Command(SqliteConnection connection, string sql, object[] values)
    {
        var command = new SqliteCommand(sql, connection);
        command.Parameters.AddRange(values.Select((value, index) => new SqliteParameter($"${index}", value)));
        return command;
    }
}
