using Microsoft.EntityFrameworkCore;
using Microsoft.EntityFrameworkCore.Metadata;

namespace Tovin.Backend;

/// <summary>Longer work that is written piece by piece, so that others have their turn in between.</summary>
static class DatabaseTurns
{
    /// <summary>After so many rows, others who want to write have their turn.</summary>
    public const int RowsPerTurn = 1_000;

    /// <summary>Writes one piece in a transaction of its own. Within an open transaction it is a part of that one.</summary>
    public static async Task<T> InTurnAsync<T>(this Database db, Func<Task<T>> write)
    {
        await using var transaction = db.Database.CurrentTransaction is null ? await db.BeginInTurnAsync() : null;
        var result = await write();
        await db.SaveChangesAsync();
        if (transaction is not null)
            await transaction.CommitAsync();
        return result;
    }

    /// <inheritdoc cref="InTurnAsync{T}"/>
    public static Task InTurnAsync(this Database db, Func<Task> write) => db.InTurnAsync(async () =>
    {
        await write();
        return true;
    });

    /// <summary>Not within a transaction, which would keep the others waiting to its end.</summary>
    public static async Task DeleteInTurnsAsync<T>(this IQueryable<T> rows, CancellationToken cancellationToken = default) where T : class, IOwned
    {
        while (await rows.OrderBy(row => row.Id).Take(RowsPerTurn).ExecuteDeleteAsync(cancellationToken) == RowsPerTurn)
        {
        }
    }

    /// <summary>The same with all that belongs to an account. What hangs on other rows goes before them, else they would take it along all at once.</summary>
    public static async Task DeleteOwnedAsync(this Database db, int accountId, CancellationToken cancellationToken)
    {
        var owners = db.Model.GetEntityTypes().SelectMany(type => type.GetForeignKeys()).Where(key => key.PrincipalEntityType.ClrType == typeof(Account));
        foreach (var owner in owners.OrderByDescending(key => DepthOf(key.DeclaringEntityType)))
        {
            var (table, column) = (owner.DeclaringEntityType.GetTableName(), owner.Properties[0].GetColumnName());
            var delete = $$"""DELETE FROM "{{table}}" WHERE rowid IN (SELECT rowid FROM "{{table}}" WHERE "{{column}}" = {0} LIMIT {{RowsPerTurn}})""";
            while (await db.Database.ExecuteSqlRawAsync(delete, [accountId], cancellationToken) == RowsPerTurn)
            {
            }
        }
    }

    private static int DepthOf(IEntityType type) => type.GetForeignKeys()
        .Where(key => key.PrincipalEntityType != type)
        .Select(key => DepthOf(key.PrincipalEntityType) + 1).DefaultIfEmpty().Max();
}
