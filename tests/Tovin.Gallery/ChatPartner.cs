using System.Collections.Concurrent;
using System.Net.Http.Json;
using System.Net.WebSockets;
using System.Text.Json;

namespace Tovin.Gallery;

/// <summary>The person at the other end of a chat, who talks to the server without a window.</summary>
public sealed class ChatPartner(HttpClient client) : IDisposable
{
    private ClientWebSocket? _socket;

    /// <summary>The states of the typing frames that have come.</summary>
    public ConcurrentQueue<string> typing { get; } = new();

    public static async Task<ChatPartner> SignInAsync(string server, string pseudo)
    {
        var client = new HttpClient { BaseAddress = new Uri(server) };
        var partner = new ChatPartner(client);
        var signIn = await partner.PostAsync("/login", new { identifier = pseudo, password = "bienvenue" });
        client.DefaultRequestHeaders.Authorization = new("Bearer", signIn.GetProperty("token").GetString());
        return partner;
    }

    /// <summary>Is signed in on a computer, where alerts show.</summary>
    public Task UseComputerAsync() => PostAsync("/api/push/devices/me", new { device_id = $"{Guid.NewGuid()}", fcm_token = $"{Guid.NewGuid()}" });

    public Task WriteAsync(int chat, string content) => PostAsync($"/api/conversations/{chat}/messages", new { content });

    public async Task<List<JsonElement>> ListAsync(string path) =>
        [.. (await client.GetFromJsonAsync<JsonElement>(path).ConfigureAwait(false)).GetProperty("items").EnumerateArray()];

    public async Task<JsonElement> PostAsync(string path, object body)
    {
        using var content = new StringContent(JsonSerializer.Serialize(body), null, "application/json");
        using var answer = await client.PostAsync(path, content).ConfigureAwait(false);
        var text = await answer.EnsureSuccessStatusCode().Content.ReadAsStringAsync().ConfigureAwait(false);
        return text == "" ? default : JsonElement.Parse(text);
    }

    /// <summary>The newest texts of a chat, the oldest first.</summary>
    public async Task<List<string>> ReadAsync(int chat, int count) =>
        (await ListAsync($"/api/conversations/{chat}/messages?before_id=0&limit={count}")).ConvertAll(message => message.GetProperty("content").GetString()!);

    /// <summary>Opens the chat, and so comes online.</summary>
    public async Task EnterAsync(int chat)
    {
        var ticket = (await PostAsync("/api/ws/ticket", new { })).GetProperty("ticket").GetString();
        _socket = new ClientWebSocket();
        await _socket.ConnectAsync(new Uri($"ws://{client.BaseAddress!.Authority}/api/ws?ticket={ticket}"), default);
        await SendAsync("subscribe", chat);
        var subscribed = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        _ = ListenAsync(_socket, subscribed);
        await subscribed.Task;
    }

    public Task SendAsync(string type, int chat) =>
        _socket!.SendAsync(JsonSerializer.SerializeToUtf8Bytes(new { type, conversation_id = chat }), WebSocketMessageType.Text, true, default);

    public void Leave() => _socket?.Dispose();

    public void Dispose()
    {
        Leave();
        client.Dispose();
    }

    private async Task ListenAsync(WebSocket socket, TaskCompletionSource subscribed)
    {
        var buffer = new byte[4096];
        try
        {
            while (await socket.ReceiveAsync(buffer, default) is { MessageType: WebSocketMessageType.Text } piece)
            {
                var frame = JsonElement.Parse(buffer.AsSpan(0, piece.Count));
                if (frame.GetProperty("type").ValueEquals("subscribed"))
                    subscribed.TrySetResult();
                else if (frame.GetProperty("type").ValueEquals("typing"))
                    typing.Enqueue(frame.GetProperty("state").GetString()!);
            }
        }
        catch (Exception exception) when (exception is WebSocketException or OperationCanceledException or ObjectDisposedException)
        {
            // Either side has left.
        }
    }
}
