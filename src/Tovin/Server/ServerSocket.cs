using System.Buffers;
using System.Net.WebSockets;
using System.Text;
using System.Threading.Channels;

namespace Tovin.Server;

/// <summary>
/// A websocket to the server whose frames are JSON objects. It connects again after a drop, with growing pauses, until its
/// lifetime ends; after that it raises nothing. For the UI thread, where its events are raised too.
/// </summary>
/// <param name="askEntry">Asked before every attempt. None counts as a failed attempt.</param>
public sealed class ServerSocket(Lifetime lifetime, Func<CancellationToken, Task<ServerSocket.Entry?>> askEntry)
{
    private const int LargestFrame = 256 * 1024;
    private static readonly TimeSpan FirstPause = TimeSpan.FromSeconds(5);
    private static readonly TimeSpan LongestPause = TimeSpan.FromSeconds(60);
    private static readonly TimeSpan Heartbeat = TimeSpan.FromSeconds(20);
    private static readonly TimeSpan ConnectTimeOut = TimeSpan.FromSeconds(30);

    private ChannelWriter<string>? _outgoing;
    private Lifetime? _pause;
    private TimeSpan _nextPause = FirstPause;

    /// <summary>What opens the socket: a path with its query, already escaped, and the token of the header when one is wanted.</summary>
    public sealed record Entry(string path, string? bearer = null);

    public event Action? onOpened;

    public event Action<Dictionary<string, object?>>? onFrame;

    /// <summary>The connection was lost, or an attempt has failed. Tells the server's status when it refused, else 0.</summary>
    public event Action<int>? onDropped;

    public bool isOpen => _outgoing != null && !lifetime.hasEnded;

    /// <summary>Call it once, after the events have their listeners.</summary>
    public void Start() => lifetime.Run(KeepOpenAsync);

    /// <summary>Frames leave in order. Nothing is kept for a later connection.</summary>
    public void Send(Dictionary<string, object?> frame) => _outgoing?.TryWrite(JSON.Serialize(frame));

    /// <summary>Cuts a pause short, for whoever has just seen that the server is back.</summary>
    public void TryNow() => _pause?.End();

    private async Task KeepOpenAsync()
    {
        while (!lifetime.hasEnded)
        {
            var refusal = await askEntry(lifetime.closing) is { } entry ? await AttemptAsync(entry) : 0;
            // The pause begins first, so that a listener can cut it short.
            var paused = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
            _pause = lifetime.Once(_nextPause, () => { });
            _pause.OnEnd(paused.SetResult);
            _nextPause = _nextPause * 2 < LongestPause ? _nextPause * 2 : LongestPause;
            Raise(() => onDropped?.Invoke(refusal));
            await paused.Task;
        }
    }

    /// <summary>One connection from its beginning to its end. Answers the status of a refusal, else 0.</summary>
    private async Task<int> AttemptAsync(Entry entry)
    {
        var server = await Connection.GetAddressAsync(lifetime.closing);
        if (!server.StartsWith("http", StringComparison.OrdinalIgnoreCase) || !Connection.IsSafe(server))
            return 0;
        var heartbeat = Settings.serverAddress == "" ? TimeSpan.Zero : Heartbeat; // the way to the program's own server cannot die unnoticed
        using var socket = new ClientWebSocket { Options = { CollectHttpResponseDetails = true, KeepAliveInterval = heartbeat, KeepAliveTimeout = heartbeat } };
        if (entry.bearer != null)
            socket.Options.SetRequestHeader("Authorization", $"Bearer {entry.bearer}");
        try
        {
            await ConnectAsync(socket, new Uri($"ws{server[4..]}{entry.path}"));
            await ServeAsync(socket);
        }
        catch (Exception exception) when (IsLoss(exception))
        {
            if (!lifetime.hasEnded) // without the query, which may hold a ticket
                AppLog.Info($"[Server] Socket {entry.path.Split('?')[0]}: {exception.GetType().Name}");
        }
        return (int)socket.HttpStatusCode is >= 400 and var status ? status : 0;
    }

    private async Task ConnectAsync(ClientWebSocket socket, Uri address)
    {
        using var limit = new CancellationTokenSource(ConnectTimeOut, Clock.provider);
        using var either = CancellationTokenSource.CreateLinkedTokenSource(limit.Token, lifetime.closing);
        await Task.Run(() => socket.ConnectAsync(address, Connection.client, either.Token));
    }

    private async Task ServeAsync(WebSocket socket)
    {
        var outgoing = Channel.CreateUnbounded<string>();
        (_outgoing, _nextPause) = (outgoing.Writer, FirstPause);
        var sending = Task.Run(() => SendAllAsync(socket, outgoing.Reader));
        try
        {
            Raise(() => onOpened?.Invoke());
            while (await ReceiveAsync(socket, lifetime.closing) is { } text)
            {
                Raise(() =>
                {
                    if (JSON.Deserialize(text) is Dictionary<string, object?> frame)
                        onFrame?.Invoke(frame);
                });
            }
        }
        finally
        {
            _outgoing = null;
            outgoing.Writer.Complete();
            socket.Abort();
            await sending;
        }
    }

    private static async Task SendAllAsync(WebSocket socket, ChannelReader<string> frames)
    {
        try
        {
            await foreach (var frame in frames.ReadAllAsync())
                await socket.SendAsync(Encoding.UTF8.GetBytes(frame), WebSocketMessageType.Text, endOfMessage: true, CancellationToken.None);
        }
        catch (Exception exception) when (IsLoss(exception))
        {
            socket.Abort(); // ends the receiving too
        }
    }

    /// <summary>The next whole frame; none when the server has closed, or sends more than any frame of its own holds.</summary>
    private static async Task<string?> ReceiveAsync(WebSocket socket, CancellationToken cancellation)
    {
        var frame = new ArrayBufferWriter<byte>();
        while (frame.WrittenCount <= LargestFrame)
        {
            var piece = await socket.ReceiveAsync(frame.GetMemory(1024), cancellation);
            if (piece.MessageType == WebSocketMessageType.Close)
                break;
            frame.Advance(piece.Count);
            if (piece.EndOfMessage)
                return Encoding.UTF8.GetString(frame.WrittenSpan);
        }
        return null;
    }

    private static bool IsLoss(Exception exception) =>
        exception is WebSocketException or OperationCanceledException or IOException or ObjectDisposedException or UriFormatException;

    private void Raise(Action tell)
    {
        if (!lifetime.hasEnded)
            UnexpectedErrors.Guard(tell);
    }
}
