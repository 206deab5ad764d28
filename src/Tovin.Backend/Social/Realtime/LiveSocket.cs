using System.Net;
using System.Net.WebSockets;
using System.Threading.Channels;
using Microsoft.AspNetCore.Http;

namespace Tovin.Backend;

/// <summary>One websocket of a signed-in user. Sending never waits: a peer that falls too far behind is dropped, and catches up when it is back.</summary>
sealed class LiveSocket(int accountId, int sessionId, Action<LiveSocket> forget) : IDisposable
{
    public const int MaxWaitingFrames = 4096;

    /// <summary>A connection that is still there after this time has taken what was sent before.</summary>
    public static readonly TimeSpan LongestSilence = TimeSpan.FromSeconds(40);

    private const int MaxFrameBytes = 512;
    private static readonly TimeSpan Heartbeat = TimeSpan.FromSeconds(15);
    private static readonly TimeSpan Goodbye = TimeSpan.FromMilliseconds(300);

    private readonly Channel<(byte[] Frame, Action? Sent)> _waiting = Channel.CreateBounded<(byte[], Action?)>(MaxWaitingFrames);
    private readonly CancellationTokenSource _closing = new(); // has no timer and is not disposed, so that closing is safe at any moment

    public int AccountId => accountId;

    public int SessionId => sessionId;

    /// <param name="sent">Called once the frame has left.</param>
    public void Send(byte[] frame, Action? sent = null)
    {
        if (!_waiting.Writer.TryWrite((frame, sent)))
            Close();
    }

    /// <summary>Returns at once; what waits on the socket goes on elsewhere, not under the caller's locks.</summary>
    public void Close() => _ = _closing.CancelAsync();

    /// <summary>Accepts the request and serves it until either side ends it.</summary>
    public async Task RunAsync(HttpContext context, Func<ReadOnlyMemory<byte>, Task> receive)
    {
        // A peer on this computer cannot go unnoticed, and heartbeats would wake the processor every few seconds.
        var heartbeat = context.Connection.RemoteIpAddress is { } peer && IPAddress.IsLoopback(peer) ? TimeSpan.Zero : Heartbeat;
        using var socket = await context.WebSockets.AcceptWebSocketAsync(
            new WebSocketAcceptContext { KeepAliveInterval = heartbeat, KeepAliveTimeout = heartbeat });
        using var lastMoment = new CancellationTokenSource();
        var receiving = ReceiveAsync(socket, receive, lastMoment.Token);
        await UntilDroppedAsync(SendWaitingAsync(socket));
        lastMoment.CancelAfter(Goodbye);
        if (socket.State is WebSocketState.Open or WebSocketState.CloseReceived)
            await UntilDroppedAsync(socket.CloseOutputAsync(WebSocketCloseStatus.NormalClosure, null, lastMoment.Token));
        await UntilDroppedAsync(receiving);
        if (socket.State != WebSocketState.Closed)
            context.Abort(); // else the server would go on waiting for the peer to take what is left
    }

    public void Dispose() => forget(this);

    private async Task SendWaitingAsync(WebSocket socket)
    {
        await foreach (var (frame, sent) in _waiting.Reader.ReadAllAsync(_closing.Token))
        {
            await socket.SendAsync(frame, WebSocketMessageType.Text, endOfMessage: true, _closing.Token);
            sent?.Invoke();
        }
    }

    /// <summary>Hands on each text; what is binary or too long is skipped.</summary>
    private async Task ReceiveAsync(WebSocket socket, Func<ReadOnlyMemory<byte>, Task> receive, CancellationToken cancellationToken)
    {
        var buffer = new byte[MaxFrameBytes];
        var (length, isTooLong) = (0, false);
        try
        {
            while (await socket.ReceiveAsync(buffer.AsMemory(length), cancellationToken) is { MessageType: not WebSocketMessageType.Close } piece)
            {
                length += piece.Count;
                if (piece.EndOfMessage)
                {
                    if (!isTooLong && piece.MessageType == WebSocketMessageType.Text && !_closing.IsCancellationRequested)
                        await receive(buffer.AsMemory(0, length));
                    (length, isTooLong) = (0, false);
                }
                else if (length == buffer.Length)
                {
                    (length, isTooLong) = (0, true);
                }
            }
        }
        finally
        {
            Close();
        }
    }

    private static async Task UntilDroppedAsync(Task work)
    {
        try
        {
            await work;
        }
        catch (Exception e) when (e is WebSocketException or OperationCanceledException or IOException)
        {
            // The ordinary end of a connection.
        }
    }
}
