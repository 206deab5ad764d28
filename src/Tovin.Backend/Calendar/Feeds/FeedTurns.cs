using System.Collections.Concurrent;

namespace Tovin.Backend;

/// <summary>
/// Lets the feeds of one account be read and stored one by one. So no event is made twice when two refreshes meet, and whoever
/// has many or odd feeds keeps no more than one processor busy.
/// </summary>
sealed class FeedTurns
{
    private const int FetchedAtOnce = 8;

    private readonly ConcurrentDictionary<(int Id, int Places), SemaphoreSlim> _accounts = [];

    public Task<IDisposable> TakeAsync(int accountId, CancellationToken cancellationToken) => TakeAsync(accountId, 1, cancellationToken);

    /// <summary>More feeds can be on their way at once, but not any number: what has arrived waits in the memory for its turn.</summary>
    public Task<IDisposable> TakeToFetchAsync(int accountId, CancellationToken cancellationToken) => TakeAsync(accountId, FetchedAtOnce, cancellationToken);

    private async Task<IDisposable> TakeAsync(int accountId, int places, CancellationToken cancellationToken)
    {
        var account = _accounts.GetOrAdd((accountId, places), _ => new(places));
        await account.WaitAsync(cancellationToken);
        return new Turn(account);
    }

    private sealed class Turn(SemaphoreSlim account) : IDisposable
    {
        public void Dispose() => account.Release();
    }
}
