namespace Tovin.Accounts;

/// <summary>
/// Keeps the newer one of two changes, and of a change and an answer. The changes of one record take turns, each built on the
/// answer before; what the server has read out while something was on its way is asked for again.
/// </summary>
public sealed class Turns
{
    private readonly Dictionary<object, Task> _last = [];
    private int _changes;

    /// <summary>
    /// Makes a change when those before it have ended. What it sends is put together only then. One whose person has signed out
    /// while it waited is cancelled: it must not be made for the next one.
    /// </summary>
    public async Task<T> ChangeAsync<T>(object record, Func<Task<T>> change)
    {
        var turn = TakeTurnAsync(_last.GetValueOrDefault(record), change, Connection.current.session?.sessionNumber);
        _last[record] = turn;
        try
        {
            return await turn;
        }
        finally
        {
            NoteChange();
            if (_last.GetValueOrDefault(record) == turn)
                _last.Remove(record);
        }
    }

    /// <summary>The records have changed here without a turn: what is being read now may be older.</summary>
    public void NoteChange() => _changes++;

    /// <summary>Reads records. An answer that was on its way during a change would undo it, so the question is asked again.</summary>
    /// <returns>None when the read has failed.</returns>
    public async Task<T?> ReadAsync<T>(Func<Task<T?>> read) where T : class
    {
        while (true)
        {
            var before = _changes;
            var answer = await read();
            if (answer == null || before == _changes)
                return answer;
        }
    }

    private static async Task<T> TakeTurnAsync<T>(Task? earlier, Func<Task<T>> change, int? session)
    {
        if (earlier != null)
            await earlier.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        if (session != Connection.current.session?.sessionNumber)
            throw new OperationCanceledException(new CancellationToken(canceled: true));
        return await change();
    }
}
