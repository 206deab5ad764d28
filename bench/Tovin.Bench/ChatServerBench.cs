using System.Diagnostics;
using System.Net.Http.Json;
using System.Net.Sockets;
using System.Net.WebSockets;
using System.Text;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;
using Tovin.Backend;

namespace Tovin.Bench;

/// <summary>What a long chat and a large one cost the server. Every member has the chat open and takes pushes, as a running program does.</summary>
static class ChatServerBench
{
    private const int Members = 1000;
    private const int Rounds = 15;

    public static async Task RunAsync()
    {
        var folder = Directory.CreateTempSubdirectory("tovin-bench-");
        var host = await BackendHost.StartAsync(new() { DataFolder = folder.FullName, Address = "http://127.0.0.1:0", SampleData = false });
        await using var scope = host.Services.CreateAsyncScope();
        var db = scope.ServiceProvider.GetRequiredService<Database>();
        var people = await AddPeopleAsync(db, Members + 1);
        using var client = new HttpClient { BaseAddress = new(host.address) };
        var sender = await scope.ServiceProvider.GetRequiredService<Sessions>().OpenAsync(people[0].Account);
        client.DefaultRequestHeaders.Authorization = new("Bearer", sender.Token);

        var chat = await AddChatAsync(db, people[..2], 50);
        var few = await TimeOpeningAsync(client, chat);
        var many = await TimeOpeningAsync(client, await AddChatAsync(db, people[..2], 100_000));
        Console.WriteLine($"  opening a chat of 100,000 messages: {many / few:0.00} times as long as one of 50 ({many:0.0} ms)");

        var listeners = await MeasureCrowdAsync(host, client, people[1..], await AddChatAsync(db, people, 0));
        var stop = Stopwatch.StartNew();
        await host.StopAsync();
        Console.WriteLine($"  stopping with {listeners.Count:N0} sockets open: {stop.Elapsed.TotalSeconds:0.00} s");
        listeners.ForEach(listener => listener.Dispose());
        folder.Delete(recursive: true);
    }

    private static async Task<double> TimeOpeningAsync(HttpClient client, int chat)
    {
        List<double> times = [];
        for (var round = 0; round < 200; round++)
        {
            var watch = Stopwatch.StartNew();
            await client.GetStringAsync("/api/conversations?limit=100&offset=0");
            await client.GetStringAsync($"/api/conversations/{chat}/messages?before_id=0&limit=50");
            times.Add(watch.Elapsed.TotalMilliseconds);
        }
        return times.Min(); // the others also measure the warming up, and what else the computer did
    }

    private static async Task<List<Listener>> MeasureCrowdAsync(BackendHost host, HttpClient client, List<Caller> people, int chat)
    {
        var tickets = host.Services.GetRequiredService<SocketTickets>();
        List<Listener> chats = [], pushes = [];
        var before = GC.GetTotalMemory(forceFullCollection: true);
        foreach (var person in people)
            chats.Add(await Listener.ConnectAsync(host, "/api/ws?ticket=" + tickets.Give(person), "", "message_new"));
        foreach (var listener in chats)
            await listener.SubscribeAsync(chat);
        var between = GC.GetTotalMemory(forceFullCollection: true);
        foreach (var person in people)
            pushes.Add(await Listener.ConnectAsync(host, "/api/push/channel", $"Authorization: Bearer device{person.Id}\r\n", "message_id"));
        var after = GC.GetTotalMemory(forceFullCollection: true);

        List<double> live = [], pushed = [];
        for (var round = 0; round < Rounds; round++)
        {
            var watch = Stopwatch.StartNew();
            (await client.PostAsJsonAsync($"/api/conversations/{chat}/messages", new { content = "Bonjour à tous" })).EnsureSuccessStatusCode();
            await Task.WhenAll(chats.Select(listener => listener.Heard.WaitAsync()));
            live.Add(watch.Elapsed.TotalSeconds);
            await Task.WhenAll(pushes.Select(listener => listener.Heard.WaitAsync()));
            pushed.Add(watch.Elapsed.TotalSeconds);
        }
        Console.WriteLine($"  one message to {people.Count:N0} connected members: {live.Median():0.000} s, at worst {live.Max():0.000} s");
        Console.WriteLine($"  its pushes to all of them: {pushed.Median():0.000} s, at worst {pushed.Max():0.000} s");
        var (chatBytes, pushBytes) = ((between - before) / people.Count, (after - between) / people.Count);
        Console.WriteLine($"  managed memory, both ends: {chatBytes / 1024} KB a chat socket, {pushBytes / 1024} KB a push channel");
        return [.. chats, .. pushes];
    }

    /// <summary>Accounts, each signed in on a device.</summary>
    public static async Task<List<Caller>> AddPeopleAsync(Database db, int count)
    {
        var accounts = Enumerable.Range(0, count).Select(number => new Account { Pseudo = $"p{number}", Email = $"p{number}@example.org" }).ToList();
        db.AddRange(accounts);
        await db.SaveChangesAsync();
        var sessions = accounts.ConvertAll(account =>
            db.Add(new Session { AccountId = account.Id, RefreshHash = Secret.Create(), UsedAt = DateTime.UtcNow }).Entity);
        await db.SaveChangesAsync();
        db.AddRange(sessions.Select(session => new PushDevice
        {
            AccountId = session.AccountId,
            SessionId = session.Id,
            DeviceId = $"{session.Id}",
            TokenHash = Secret.Hash($"device{session.AccountId}"),
            Enabled = true,
        }));
        await db.SaveChangesAsync();
        return [.. accounts.Zip(sessions, (account, session) => new Caller(account, session.Id))];
    }

    /// <summary>A group whose second member has written all its messages.</summary>
    public static async Task<int> AddChatAsync(Database db, List<Caller> people, int messages)
    {
        var group = Group.Create("Promo", Group.Friends, people[0].Id, DateTime.UtcNow, people.ConvertAll(person => new Member { AccountId = person.Id }));
        group.Chat.MessageCount = messages;
        db.Add(group);
        await db.SaveChangesAsync();
        await db.Database.ExecuteSqlAsync($"""
            WITH RECURSIVE numbers(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM numbers WHERE n < {messages})
            INSERT INTO Messages (ConversationId, AccountId, Content, CreatedAt)
            SELECT {group.Chat.Id}, {people[1].Id}, 'On se retrouve devant la bibliothèque ?', {DateTime.UtcNow} FROM numbers WHERE n > 0
            """);
        return group.Chat.Id;
    }

    /// <summary>A websocket on a bare socket, so that nearly all memory that is measured is the server's.</summary>
    public sealed class Listener(WebSocket socket) : IDisposable
    {
        private readonly TaskCompletionSource _subscribed = new(TaskCreationOptions.RunContinuationsAsynchronously);

        /// <summary>Released by each frame with the awaited word.</summary>
        public SemaphoreSlim Heard { get; } = new(0);

        public static async Task<Listener> ConnectAsync(BackendHost host, string path, string headers, string awaited)
        {
            var (address, bare) = (new Uri(host.address), new Socket(SocketType.Stream, ProtocolType.Tcp));
            await bare.ConnectAsync(address.Host, address.Port);
            var stream = new NetworkStream(bare, ownsSocket: true);
            await stream.WriteAsync(Encoding.ASCII.GetBytes(
                $"GET {path} HTTP/1.1\r\nHost: {address.Authority}\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n"
                + $"Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: {Convert.ToBase64String(new byte[16])}\r\n{headers}\r\n"));
            var answer = new byte[512];
            var length = await stream.ReadAsync(answer);
            if (!answer.AsSpan(0, length).StartsWith("HTTP/1.1 101"u8))
                throw new InvalidOperationException(Encoding.UTF8.GetString(answer));
            var listener = new Listener(WebSocket.CreateFromStream(stream, isServer: false, null, Timeout.InfiniteTimeSpan));
            _ = listener.ListenAsync(answer, Encoding.ASCII.GetBytes(awaited));
            return listener;
        }

        public async Task SubscribeAsync(int chat)
        {
            await socket.SendAsync(Encoding.ASCII.GetBytes($$"""{"type":"subscribe","conversation_id":{{chat}}}"""), WebSocketMessageType.Text, true, default);
            await _subscribed.Task;
        }

        public void Dispose() => socket.Dispose();

        private async Task ListenAsync(byte[] buffer, byte[] awaited)
        {
            while (await socket.ReceiveAsync(buffer, default) is { MessageType: WebSocketMessageType.Text } piece)
            {
                _subscribed.TrySetResult();
                if (buffer.AsSpan(0, piece.Count).IndexOf(awaited) >= 0)
                    Heard.Release();
            }
        }
    }
}
