using System.Collections.Concurrent;

namespace Tovin.Backend;

/// <summary>
/// Lets the feeds of one account be read and stored one by one. So no event is made twice when two refreshes meet, and whoever
/// has many or odd feeds keeps no more than one processor busy.
/// </summary>
sealed class FeedTurns
{
    private readonly ConcurrentDictionary<int, SemaphoreSlim> _accounts = [];

    public async Task<IDisposable> TakeAsync(int accountId, CancellationToken cancellationToken)
    {
        var account = _accounts.GetOrAdd(accountId, _ => new(1));
        await account.WaitAsync(cancellationToken);
        return new Turn(account);
    }

    private sealed class Turn(SemaphoreSlim account) : IDisposable
    {
        public void Dispose() => account.Release();
    }
}
