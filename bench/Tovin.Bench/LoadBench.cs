using System.Diagnostics;
using System.Net.Http.Json;
using Microsoft.Extensions.DependencyInjection;
using Tovin.Backend;

namespace Tovin.Bench;

/// <summary>A university at work: all students connected, busy groups, and somebody who ticks off a task and should not notice any of it.</summary>
static class LoadBench
{
    private const int People = 2000;
    private const int GroupSize = 50;
    private const int MessagesPerSecond = 40;
    private const int TicksPerSecond = 10;
    private static readonly TimeSpan Length = TimeSpan.FromSeconds(30);

    public static async Task RunAsync()
    {
        Console.WriteLine("\nload");
        var folder = Directory.CreateTempSubdirectory("tovin-bench-");
        var host = await BackendHost.StartAsync(new() { DataFolder = folder.FullName, Address = "http://127.0.0.1:0", SampleData = false });
        await using var scope = host.Services.CreateAsyncScope();
        var db = scope.ServiceProvider.GetRequiredService<Database>();
        var people = await ChatServerBench.AddPeopleAsync(db, People);
        db.AddRange(people.Select(person => new AccessToken
        {
            AccountId = person.Id,
            SessionId = person.SessionId,
            Hash = Secret.Hash($"token{person.Id}"),
            EndsAt = DateTime.MaxValue,
        }));
        var lists = people.ConvertAll(person => db.Add(new TodoList { AccountId = person.Id, Title = "Courses", Items = [new() { Title = "Pain" }] }).Entity);
        await db.SaveChangesAsync();
        List<int> chats = [];
        foreach (var members in people.Chunk(GroupSize))
            chats.Add(await ChatServerBench.AddChatAsync(db, [.. members], 50));
        var listeners = await ConnectAsync(host, people, chats);

        using var client = new HttpClient { BaseAddress = new(host.address) };
        await MeasureAsync(TimeSpan.FromSeconds(10)); // warms up
        var (processor, messages, ticks) = await MeasureAsync(Length);
        Console.WriteLine($"  {MessagesPerSecond} messages a second to groups of {GroupSize}, {People:N0} connected: "
            + $"a message takes {messages.Median():0} ms, {At95(messages):0} ms at 95 %; a tick {ticks.Median():0} ms, {At95(ticks):0} ms at 95 %");
        Console.WriteLine($"  processor time for all this, both ends: {processor / messages.Count:0.0} ms a message");
        listeners.ForEach(listener => listener.Dispose());
        await host.StopAsync();
        folder.Delete(recursive: true);

        async Task<(double Processor, List<double> Messages, List<double> Ticks)> MeasureAsync(TimeSpan length)
        {
            var before = Environment.CpuUsage.TotalTime;
            var messages = AtRateAsync(MessagesPerSecond, length, number => SendAsync(
                HttpMethod.Post, $"/api/conversations/{chats[number % chats.Count]}/messages", new { content = "On se retrouve devant la bibliothèque ?" },
                people[(number % chats.Count * GroupSize) + (number / chats.Count % GroupSize)].Id));
            var ticks = AtRateAsync(TicksPerSecond, length, number =>
            {
                var list = lists[number * 7 % People];
                return SendAsync(HttpMethod.Patch, $"/api/todo/lists/{list.Id}/items/{list.Items[0].Id}", new { is_done = number / People % 2 == 0 }, list.AccountId);
            });
            var times = (await messages, await ticks);
            return ((Environment.CpuUsage.TotalTime - before).TotalMilliseconds, times.Item1, times.Item2);
        }

        async Task SendAsync(HttpMethod method, string path, object body, int account)
        {
            using var request = new HttpRequestMessage(method, path) { Content = JsonContent.Create(body) };
            request.Headers.Authorization = new("Bearer", $"token{account}");
            request.Headers.Add("Idempotency-Key", $"{Guid.NewGuid()}");
            (await client.SendAsync(request)).EnsureSuccessStatusCode();
        }
    }

    private static async Task<List<ChatServerBench.Listener>> ConnectAsync(BackendHost host, List<Caller> people, List<int> chats)
    {
        var tickets = host.Services.GetRequiredService<SocketTickets>();
        List<ChatServerBench.Listener> listeners = [];
        foreach (var (index, person) in people.Index())
        {
            var chat = await ChatServerBench.Listener.ConnectAsync(host, "/api/ws?ticket=" + tickets.Give(person), "", "message_new");
            await chat.SubscribeAsync(chats[index / GroupSize]);
            listeners.Add(chat);
            listeners.Add(await ChatServerBench.Listener.ConnectAsync(host, "/api/push/channel", $"Authorization: Bearer device{person.Id}\r\n", "message_id"));
        }
        return listeners;
    }

    /// <summary>Does something so many times a second, however long each time takes, and answers the milliseconds.</summary>
    private static async Task<List<double>> AtRateAsync(int perSecond, TimeSpan length, Func<int, Task> act)
    {
        var (watch, running) = (Stopwatch.StartNew(), new List<Task<double>>());
        while (watch.Elapsed < length)
        {
            running.Add(TimeAsync(running.Count));
            if (TimeSpan.FromSeconds((double)running.Count / perSecond) - watch.Elapsed is { Ticks: > 0 } pause)
                await Task.Delay(pause, TimeProvider.System);
        }
        return [.. await Task.WhenAll(running)];

        async Task<double> TimeAsync(int number)
        {
            var one = Stopwatch.StartNew();
            await act(number);
            return one.Elapsed.TotalMilliseconds;
        }
    }

    private static double At95(List<double> times) => times.Order().ElementAt(times.Count * 95 / 100);
}
