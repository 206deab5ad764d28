using System.Collections.Concurrent;

namespace Tovin.Backend;

/// <summary>What can be going on with the feeds of one account.</summary>
enum FeedWork
{
    /// <summary>One by one. So no event is made twice when two refreshes meet, and odd feeds keep no more than one processor busy.</summary>
    Store,

    /// <summary>Not any number at once: what has arrived waits in the memory for its turn.</summary>
    Fetch,

    /// <summary>The same by the clock, when nobody waits for it. Silent feeds then hold up none that the user has just added.</summary>
    FetchByClock,

    /// <summary>Answering the account's own events to other programs.</summary>
    Serve,
}

/// <summary>Lets each account have only so much of one kind of work done at once. The rest waits.</summary>
sealed class FeedTurns
{
    private readonly ConcurrentDictionary<(int AccountId, FeedWork), SemaphoreSlim> _accounts = [];

    public async Task<IDisposable> TakeAsync(int accountId, FeedWork work, CancellationToken cancellationToken)
    {
        var account = _accounts.GetOrAdd((accountId, work), _ => new(PlacesFor(work)));
        await account.WaitAsync(cancellationToken);
        return new Turn(account);
    }

    private static int PlacesFor(FeedWork work) => work switch
    {
        FeedWork.Store => 1,
        FeedWork.Serve => 2,
        _ => 8,
    };

    private sealed class Turn(SemaphoreSlim account) : IDisposable
    {
        public void Dispose() => account.Release();
    }
}
