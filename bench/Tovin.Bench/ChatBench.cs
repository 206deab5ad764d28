using System.Diagnostics;
using Avalonia;
using Avalonia.Headless;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;
using Tovin.Backend;
using Tovin.Gallery;
using Tovin.Social;

namespace Tovin.Bench;

/// <summary>The chat screen: how soon a message shows, and what a long history costs when it is opened and scrolled.</summary>
static class ChatBench
{
    private const int Rounds = 40;
    private const int Loaded = 5000;
    private const double FrameLimit = 8;

    public static async Task RunAsync()
    {
        var folder = Directory.CreateTempSubdirectory("tovin-bench-");
        var host = await BackendHost.StartAsync(new() { DataFolder = folder.FullName, Address = "http://127.0.0.1:0" });
        var (few, many) = await AddChatsAsync(host);
        Environment.SetEnvironmentVariable("TOVIN_SERVER", host.address);
        var stage = Stage.Open();
        stage.window.SetRenderScaling(0.1); // nearly nothing to draw: in the program the drawing has a thread of its own
        await stage.SignInAsync();

        await MeasureOpeningAsync(stage, few, many);
        await MeasureScrollingAsync(stage, await OpenAsync(stage, many));
        using (var hugo = await ChatPartner.SignInAsync(host.address, "hugo"))
            await MeasureArrivalAsync(stage, await OpenAsync(stage, few), hugo);

        stage.Close();
        Environment.SetEnvironmentVariable("TOVIN_SERVER", null);
        await host.StopAsync();
        folder.Delete(recursive: true);
    }

    private static async Task<(int Few, int Many)> AddChatsAsync(BackendHost host)
    {
        await using var scope = host.Services.CreateAsyncScope();
        var db = scope.ServiceProvider.GetRequiredService<Database>();
        List<Caller> people = [];
        foreach (var pseudo in new[] { "lea", "hugo" })
            people.Add(new Caller(await db.Accounts.FirstAsync(account => account.Pseudo == pseudo), 0));
        return (await ChatServerBench.AddChatAsync(db, people, 50), await ChatServerBench.AddChatAsync(db, people, 100_000));
    }

    private static async Task MeasureOpeningAsync(Stage stage, int few, int many)
    {
        var times = new Dictionary<int, List<double>> { [few] = [], [many] = [] };
        for (var round = 0; round < Rounds; round++)
        {
            foreach (var (id, taken) in times)
            {
                await GoHomeAsync(stage);
                var watch = Stopwatch.StartNew();
                stage.app.menuManager.Open<MenuConversationDetail>(chat => chat.SetConversationId(id));
                var list = stage.app.menuManager.GetInCurrent<MenuConversationDetail>()!._messages;
                await ShownAsync(list, () => list.Children.Count > 0);
                taken.Add(watch.Elapsed.TotalMilliseconds);
            }
        }
        var (shortOne, longOne) = (times[few].Median(), times[many].Median());
        Console.WriteLine($"  opening a chat of 100,000 messages: {longOne / shortOne:0.00} times as long as one of 50 ({longOne:0} ms)");
    }

    /// <summary>Each step counts with its quickest round, so that a busy computer does not spoil the figures.</summary>
    private static async Task MeasureScrollingAsync(Stage stage, MenuConversationDetail chat)
    {
        while (chat._messages.messages.Count() < Loaded)
        {
            chat._scrollRect.ScrollToHome();
            await stage.SettleAsync();
        }
        var times = Enumerable.Repeat(double.MaxValue, 200).ToArray();
        for (var round = 0; round < 5; round++)
        {
            chat._scrollRect.Offset = new Vector(0, chat._scrollRect.Extent.Height * (round + 1) / 6);
            await stage.SettleAsync();
            for (var step = 0; step < times.Length; step++)
            {
                var watch = Stopwatch.StartNew();
                stage.window.MouseWheel(new Point(200, 400), new Vector(0, 2));
                times[step] = Math.Min(times[step], watch.Elapsed.TotalMilliseconds);
            }
        }
        Console.WriteLine($"  scrolling through {Loaded:N0}: typically {times.Median():0.0} ms a frame, at most {times.Max():0.0} ms; "
            + $"{times.Count(time => time > FrameLimit)} of {times.Length} frames over {FrameLimit} ms");
    }

    /// <summary>From the other one's post to its bubble, against a post that nobody looks at.</summary>
    private static async Task MeasureArrivalAsync(Stage stage, MenuConversationDetail chat, ChatPartner hugo)
    {
        var unwatched = (await hugo.ListAsync("/api/conversations?limit=100")).Select(other => other.GetProperty("id").GetInt32()).Max();
        List<double> bare = [], shown = [];
        for (var round = 0; round < Rounds * 5; round++)
        {
            await stage.SettleAsync();
            var watch = Stopwatch.StartNew();
            await hugo.WriteAsync(unwatched, "On se retrouve devant la bibliothèque ?");
            bare.Add(watch.Elapsed.TotalMilliseconds);

            await stage.SettleAsync();
            var last = chat._messages.Children[^1];
            watch.Restart();
            var posting = hugo.WriteAsync(chat.conversationId, "On se retrouve devant la bibliothèque ?");
            await ShownAsync(chat._messages, () => chat._messages.Children[^1] != last);
            shown.Add(watch.Elapsed.TotalMilliseconds);
            await posting;
        }
        Console.WriteLine($"  from send to shown: {shown.Median() / bare.Median():0.00} times the bare post ({shown.Median():0.0} ms, {bare.Median():0.0} ms)");
    }

    /// <summary>Ends with the layout that has placed what is waited for.</summary>
    private static async Task ShownAsync(ChatBubbles list, Func<bool> isThere)
    {
        var shown = new TaskCompletionSource();
        list.LayoutUpdated += Look;
        await shown.Task;
        list.LayoutUpdated -= Look;

        void Look(object? sender, EventArgs e)
        {
            if (isThere())
                shown.TrySetResult();
        }
    }

    private static async Task<MenuConversationDetail> OpenAsync(Stage stage, int id)
    {
        await GoHomeAsync(stage);
        await stage.app.menuManager.OpenAsync<MenuConversationDetail>(chat => chat.SetConversationId(id));
        await stage.SettleAsync();
        return stage.app.menuManager.GetInCurrent<MenuConversationDetail>()!;
    }

    private static async Task GoHomeAsync(Stage stage)
    {
        await stage.app.menuManager.StartOverAsync(MenuId.MenuSocial);
        await stage.SettleAsync();
    }
}
