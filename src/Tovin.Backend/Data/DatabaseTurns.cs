namespace Tovin.Backend;

/// <summary>Longer work that is written piece by piece, so that others have their turn in between.</summary>
static class DatabaseTurns
{
    /// <summary>Writes one piece in a transaction of its own. Within an open transaction it is a part of that one.</summary>
    public static async Task InTurnAsync(this Database db, Func<Task> write)
    {
        await using var transaction = db.Database.CurrentTransaction is null ? await db.BeginInTurnAsync() : null;
        await write();
        await db.SaveChangesAsync();
        if (transaction is not null)
            await transaction.CommitAsync();
    }
}
