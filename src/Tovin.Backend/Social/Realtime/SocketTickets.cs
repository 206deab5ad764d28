using System.Collections.Concurrent;

namespace Tovin.Backend;

/// <summary>What opens the chat's websocket: it stands in an address, so it works once and not for long.</summary>
sealed class SocketTickets(TimeProvider time)
{
    private static readonly TimeSpan Life = TimeSpan.FromSeconds(30);

    private readonly ConcurrentDictionary<string, Holder> _tickets = new();

    public sealed record Holder(int AccountId, int SessionId, DateTimeOffset EndsAt);

    public string Give(Caller caller)
    {
        var ticket = Secret.Create();
        _tickets[ticket] = new(caller.Id, caller.SessionId, time.GetUtcNow() + Life);
        return ticket;
    }

    public Holder? Take(string? ticket) => _tickets.TryRemove(ticket ?? "", out var holder) && holder.EndsAt > time.GetUtcNow() ? holder : null;

    public void ForgetLapsed()
    {
        foreach (var lapsed in _tickets.Where(ticket => ticket.Value.EndsAt <= time.GetUtcNow()))
            _tickets.TryRemove(lapsed);
    }
}
