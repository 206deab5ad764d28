using System.Collections.Concurrent;
using Microsoft.Extensions.Hosting;

namespace Tovin.Backend;

/// <summary>All websockets, so that they end with their session, their account and the server.</summary>
sealed class OpenSockets
{
    private readonly ConcurrentDictionary<LiveSocket, bool> _sockets = new();
    private readonly CancellationToken _stopping;

    public OpenSockets(IHostApplicationLifetime lifetime)
    {
        _stopping = lifetime.ApplicationStopping;
        _stopping.Register(() => Close(_ => true));
    }

    /// <summary>Check the caller's session after this, not before: then no sign-out can slip in between.</summary>
    public LiveSocket Open(int accountId, int sessionId)
    {
        var socket = new LiveSocket(accountId, sessionId, ended => _sockets.TryRemove(ended, out _));
        _sockets[socket] = true;
        if (_stopping.IsCancellationRequested)
            socket.Close();
        return socket;
    }

    public void Close(Func<LiveSocket, bool> isMeant)
    {
        foreach (var socket in _sockets.Keys.Where(isMeant))
            socket.Close();
    }
}
