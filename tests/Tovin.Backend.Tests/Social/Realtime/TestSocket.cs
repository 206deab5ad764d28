/*
 * Wraps a `ClientWebSocket` so that tests can exchange JSON text frames with the back-end. Chat
 * sockets are opened with a ticket in the query, push sockets with a device token in the bearer
 * header, and both go through `OpenAsync`. Reading consumes frames: `UntilAsync` and `PushAsync`
 * build on `NextAsync`, so each call goes on where the last one stopped.
 */
using System.Net.WebSockets;
using System.Text;
using System.Text.Json;

namespace Tovin.Backend.Tests;

/// <summary>The program's end of a websocket.</summary>
sealed class TestSocket(ClientWebSocket socket) : IDisposable
{
    public static async Task<string> TicketAsync(TestCaller caller) => (await caller.PostAsync("/api/ws/ticket").OkAsync()).Word("ticket")!;

    /// <summary>
    /// Waits for each confirmation before returning, so an event caused afterwards finds the
    /// subscription in place. Frames read up to then are dropped. Without chats the socket is
    /// connected but subscribed to nothing.
    /// </summary>
    public static async Task<TestSocket> ForChatsAsync(TestBackend backend, TestCaller caller, params int[] chats)
    {
        var socket = await OpenAsync(backend, "/api/ws?ticket=" + await TicketAsync(caller));
        foreach (var chat in chats)
        {
            await socket.SendAsync("subscribe", chat);
            await socket.UntilAsync("subscribed");
        }
        return socket;
    }

    /// <summary>Answers the token of the device's channel.</summary>
    public static async Task<string> RegisterAsync(TestCaller caller, string? device = null)
    {
        // Serves as device id too when none is given, so such calls register different devices.
        var token = Secret.Create();
        await caller.PostAsync("/api/push/devices/me", new { device_id = device ?? token, fcm_token = token }).OkAsync();
        return token;
    }

    public static Task<TestSocket> ForPushesAsync(TestBackend backend, string token) => OpenAsync(backend, "/api/push/channel", token);

    public static async Task<TestSocket> OpenAsync(TestBackend backend, string path, string? bearer = null)
    {
        var socket = new ClientWebSocket();
        if (bearer is not null)
            socket.Options.SetRequestHeader("Authorization", "Bearer " + bearer);
        await socket.ConnectAsync(new("ws" + backend.Address[4..] + path), TestContext.Current.CancellationToken);
        return new(socket);
    }

    /// <summary>
    /// The status of a failed handshake is read from the exception's message, where it stands in
    /// quotes.
    /// </summary>
    public static async Task AssertRefusedAsync(Task<TestSocket> opening) =>
        Assert.Contains("'401'", (await Assert.ThrowsAsync<WebSocketException>(() => opening)).Message);

    public Task SendAsync(string type, int chat) => SendAsync(JsonSerializer.Serialize(new { type, conversation_id = chat }));

    public Task SendAsync(string text) =>
        socket.SendAsync(Encoding.UTF8.GetBytes(text), WebSocketMessageType.Text, true, TestContext.Current.CancellationToken);

    /// <summary>Null once the server has closed.</summary>
    public async Task<JsonElement?> NextAsync()
    {
        // Running out of patience throws a cancellation, which is not caught below, so a silent
        // server fails the test instead of passing for a closed one.
        using var patience = new CancellationTokenSource(TestBackend.Patience);
        // One receive is taken as one whole frame, so a frame must fit in here.
        var buffer = new byte[8192];
        try
        {
            var piece = await socket.ReceiveAsync(buffer, patience.Token);
            return piece.MessageType == WebSocketMessageType.Close ? null : JsonElement.Parse(buffer.AsSpan(0, piece.Count));
        }
        catch (WebSocketException)
        {
            // A connection that broke off without a closing handshake counts as closed too.
            return null;
        }
    }

    public async Task<JsonElement> PushAsync() => Assert.NotNull(await NextAsync());

    /// <summary>All frames up to the first of a type, which is the last.</summary>
    public async Task<List<JsonElement>> UntilAsync(string type)
    {
        // A close before the wanted type fails the assertion, so the loop cannot run on after the
        // end.
        List<JsonElement> frames = [];
        do
            frames.Add(Assert.NotNull(await NextAsync()));
        while (frames[^1].Word("type") != type);
        return frames;
    }

    public void Dispose() => socket.Dispose();
}
