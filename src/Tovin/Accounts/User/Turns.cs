namespace Tovin.Accounts;

/// <summary>
/// Keeps the newer one of two changes, and of a change and an answer. The changes of one record take turns, each built on the
/// answer before; what the server has read out while something was on its way is asked for again.
/// </summary>
public sealed class Turns
{
    private readonly Dictionary<object, Task> _last = [];
    private int _changes;

    /// <summary>Whether a change of this record is on its way, or waits for its turn.</summary>
    public bool IsChanging(object record) => _last.ContainsKey(record);

    /// <summary>
    /// Makes a change when those before it have ended. What it sends is put together only then. One whose person has signed out
    /// while it waited is cancelled: it must not be made for the next one.
    /// </summary>
    public async Task<T> ChangeAsync<T>(object record, Func<Task<T>> change)
    {
        var turn = TakeTurnAsync(_last.GetValueOrDefault(record), change, Connection.current.session?.sessionNumber);
        _last[record] = turn;
        _changes++;
        try
        {
            return await turn;
        }
        finally
        {
            _changes++;
            if (_last.GetValueOrDefault(record) == turn)
                _last.Remove(record);
        }
    }

    /// <summary>
    /// Reads records that may be changed meanwhile, until an answer comes to which no change was under way. Not for use inside a
    /// change, which it would wait for.
    /// </summary>
    /// <returns>None when the read has failed.</returns>
    public async Task<T?> ReadAsync<T>(Func<Task<T?>> read) where T : class
    {
        while (true)
        {
            await Task.WhenAll(_last.Values).ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
            var before = _changes;
            var answer = await read();
            if (answer == null || (before == _changes && _last.Count == 0))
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
