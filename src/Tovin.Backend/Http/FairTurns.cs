namespace Tovin.Backend;

/// <summary>
/// Lets only a few do heavy work at the same time. The next place goes in turn to each who waits, not to each request:
/// a crowd from one address holds up that address.
/// </summary>
sealed class FairTurns(int places)
{
    private readonly Lock _lock = new();

    /// <summary>Whose turn comes next stands first.</summary>
    private readonly OrderedDictionary<string, Queue<TaskCompletionSource>> _waiting = [];

    private int _free = places;

    /// <param name="cancellationToken">Ends the waiting: nothing is worked out for a caller who has gone.</param>
    public Task<T> TakeAsync<T>(string who, Func<T> work, CancellationToken cancellationToken) =>
        TakeAsync(who, () => Task.FromResult(work()), cancellationToken);

    /// <inheritdoc cref="TakeAsync{T}(string, Func{T}, CancellationToken)"/>
    public async Task<T> TakeAsync<T>(string who, Func<Task<T>> work, CancellationToken cancellationToken)
    {
        await EnterAsync(who, cancellationToken);
        try
        {
            return await work();
        }
        finally
        {
            Leave();
        }
    }

    private async Task EnterAsync(string who, CancellationToken cancellationToken)
    {
        var turn = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        lock (_lock)
        {
            if (_free > 0)
            {
                _free--;
                return;
            }
            if (!_waiting.TryGetValue(who, out var line))
                _waiting.Add(who, line = []);
            line.Enqueue(turn);
        }
        await using var leaving = cancellationToken.Register(() => turn.TrySetCanceled(cancellationToken));
        await turn.Task;
    }

    private void Leave()
    {
        lock (_lock)
        {
            while (_waiting.Count > 0)
            {
                var (who, line) = _waiting.GetAt(0);
                _waiting.RemoveAt(0);
                var next = line.Dequeue();
                if (line.Count > 0)
                    _waiting.Add(who, line);
                if (next.TrySetResult()) // not when its caller has gone
                    return;
            }
            _free++;
        }
    }
}
