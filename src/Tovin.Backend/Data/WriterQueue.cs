using System.Data;
using System.Data.Common;
using Microsoft.EntityFrameworkCore.Diagnostics;

namespace Tovin.Backend;

/// <summary>
/// Lets writers in one by one, in the order of their coming. Inside SQLite each would hold a thread and try again and again:
/// in a crowd, readers and the one writer at work then find no thread, and some never get the lock.
/// A connection keeps its turn until it closes, which is at the end of its transaction or its single statement.
/// </summary>
sealed class WriterQueue : DbCommandInterceptor, IDbTransactionInterceptor
{
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    private readonly SemaphoreSlim _turn = new(1);
    private DbConnection? _writer;

    public async ValueTask<InterceptionResult<DbTransaction>> TransactionStartingAsync(
        DbConnection connection, TransactionStartingEventData eventData, InterceptionResult<DbTransaction> result, CancellationToken cancellationToken)
    {
        await WaitAsync(connection, cancellationToken);
        return result;
    }

    public override async ValueTask<InterceptionResult<int>> NonQueryExecutingAsync(
        DbCommand command, CommandEventData eventData, InterceptionResult<int> result, CancellationToken cancellationToken = default)
    {
        await WaitAsync(command.Connection!, cancellationToken);
        return result;
    }

    public override async ValueTask<InterceptionResult<DbDataReader>> ReaderExecutingAsync(
        DbCommand command, CommandEventData eventData, InterceptionResult<DbDataReader> result, CancellationToken cancellationToken = default)
    {
        if (eventData.CommandSource == CommandSource.SaveChanges)
            await WaitAsync(command.Connection!, cancellationToken);
        return result;
    }

    private async Task WaitAsync(DbConnection connection, CancellationToken cancellationToken)
    {
        if (Volatile.Read(ref _writer) == connection)
            return;
        if (!await _turn.WaitAsync(Patience, cancellationToken))
            throw Failure.Unavailable();
        _writer = connection;
        connection.StateChange += Release;
    }

    /// <summary>An open connection changes only by closing.</summary>
    private void Release(object sender, StateChangeEventArgs change)
    {
        _writer!.StateChange -= Release;
        _writer = null;
        _turn.Release();
    }
}
