using System.Data;
using System.Data.Common;
using Microsoft.EntityFrameworkCore;
using Microsoft.EntityFrameworkCore.Diagnostics;
using Microsoft.EntityFrameworkCore.Infrastructure;
using Microsoft.EntityFrameworkCore.Storage;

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

    /// <summary>Waits before there is a connection: hundreds of open ones that wait would hold up those who read.</summary>
    public async Task<IDbContextTransaction> BeginAsync(DatabaseFacade database)
    {
        var connection = database.GetDbConnection();
        await WaitAsync(connection, CancellationToken.None);
        try
        {
#pragma warning disable RS0030 // here alone
            return await database.BeginTransactionAsync();
#pragma warning restore RS0030
        }
        catch when (_writer == connection) // which has never been open, so it will not close either
        {
            Release();
            throw;
        }
    }

    private async Task WaitAsync(DbConnection connection, CancellationToken cancellationToken)
    {
        if (Volatile.Read(ref _writer) == connection)
            return;
        if (!await _turn.WaitAsync(Patience, cancellationToken))
            throw Failure.Unavailable();
        _writer = connection;
        connection.StateChange += ReleaseWhenClosed;
    }

    private void ReleaseWhenClosed(object sender, StateChangeEventArgs change)
    {
        if (change.CurrentState == ConnectionState.Closed)
            Release();
    }

    private void Release()
    {
        _writer!.StateChange -= ReleaseWhenClosed;
        _writer = null;
        _turn.Release();
    }
}
