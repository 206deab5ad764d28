/*
 * Runs the back-end's websockets over real connections and checks what peers are told, who may
 * connect and when a connection ends. Accounts come from a `TestBackend`, events are caused
 * through its HTTP routes, through socket frames or by calling a service directly, and
 * `TestSocket` reads the resulting frames in order. Tests that move the clock or stop the server
 * start a back-end of their own, because the one from `PlainBackend` is shared.
 */
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;

namespace Tovin.Backend.Tests;

/// <summary>The chat's websocket.</summary>
public class SocketTests(PlainBackend plain)
{
    private readonly TestBackend _backend = plain.Backend;

    [Fact]
    public async Task Messages_typing_and_presence_arrive_whatever_junk_came_before()
    {
        var (ida, max) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        var (_, chat) = await ida.GroupAsync(max);
        // Ida subscribes before Max connects, so his coming online is an event she must receive.
        using var idas = await TestSocket.ForChatsAsync(_backend, ida, chat);
        using (var maxs = await TestSocket.ForChatsAsync(_backend, max))
        {
            string[] junk = ["", "null", "[]", "{", "{\"type\":7}", "{\"type\":\"subscribe\",\"conversation_id\":1e99}", new('x', 512), new('x', 70_000)];
            // `Assert.Single` on the reply to the valid subscription shows two things: the
            // connection survived the junk, and none of it was answered.
            foreach (var frame in junk)
                await maxs.SendAsync(frame);
            await maxs.SendAsync("subscribe", chat);
            var online = Assert.Single(await maxs.UntilAsync("subscribed")).GetProperty("online_user_ids");
            Assert.Equal([ida.Id, max.Id], online.EnumerateArray().Select(id => id.GetInt32()).Order());
            await maxs.SendAsync("typing_start", chat);
            // The exact list also proves that Ida got no other frame since her own subscription.
            Assert.Equal(
                [("presence_changed", "online", max.Id), ("typing", "start", max.Id)],
                (await idas.UntilAsync("typing")).Select(frame => (frame.Word("type"), frame.Word("state"), frame.Number("user_id"))));

            var id = await max.SayAsync(chat, "Salut");

            foreach (var socket in new[] { idas, maxs })
                Assert.Equal(id, Assert.Single(await socket.UntilAsync("message_new")).Number("message_id"));
        }
        // Leaving the inner block disposed Max's socket without a closing handshake, and that
        // alone must make him offline.
        Assert.Equal("offline", (await idas.UntilAsync("presence_changed"))[^1].Word("state"));
    }

    [Fact]
    public async Task Ticket_works_once_for_thirty_seconds_and_sockets_end_with_their_session()
    {
        await using var backend = await TestBackend.StartAsync();
        var (ida, max) = (await backend.AddAccountAsync(), await backend.AddAccountAsync());
        var late = await TestSocket.TicketAsync(ida);
        backend.Time.Advance(TimeSpan.FromSeconds(31));
        // Taken after the clock moved, and the clock then stands still, so these cannot expire
        // during the test. A later refusal of `signedOut` or `deleted`, neither of them used, must
        // come from the ended session.
        var (used, signedOut, deleted) = (await TestSocket.TicketAsync(ida), await TestSocket.TicketAsync(ida), await TestSocket.TicketAsync(max));
        using var idas = await TestSocket.OpenAsync(backend, "/api/ws?ticket=" + used);
        using var maxs = await TestSocket.ForChatsAsync(backend, max);
        await AssertRefusedAsync("", "guess", late, used);

        await backend.Anybody.PostAsync("/auth/logout", new { refresh_token = ida.RefreshToken }).OkAsync();
        await max.DeleteAsync("/api/account").OkAsync();

        Assert.Null(await idas.NextAsync());
        Assert.Null(await maxs.NextAsync());
        await AssertRefusedAsync(signedOut, deleted);

        async Task AssertRefusedAsync(params string[] tickets)
        {
            foreach (var ticket in tickets)
                await TestSocket.AssertRefusedAsync(TestSocket.OpenAsync(backend, "/api/ws?ticket=" + ticket));
        }
    }

    [Fact]
    public async Task Peer_that_does_not_read_is_dropped_and_holds_up_nobody()
    {
        var (ida, max) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        var (_, chat) = await ida.GroupAsync(max);
        using var deaf = await TestSocket.ForChatsAsync(_backend, max, chat);
        using var idas = await TestSocket.ForChatsAsync(_backend, ida, chat);
        var hub = _backend.Services.GetRequiredService<ChatHub>();

        // `deaf` stays open but is not read after its subscription, so what is sent to Max piles
        // up until the server gives him up.
        for (var frames = 0; frames < 500_000; frames++) // more than all buffers on the way hold
            hub.TellMessage(chat, frames, [max.Id]);

        Assert.Equal("offline", (await idas.UntilAsync("presence_changed"))[^1].Word("state"));
        // `UntilAsync` stops at the first `message_new`, so equality also shows that nothing from
        // the flood reached Ida.
        Assert.Equal(await max.SayAsync(chat, "Je suis là"), (await idas.UntilAsync("message_new"))[^1].Number("message_id"));
    }

    [Fact]
    public async Task Stopping_server_closes_its_sockets_itself()
    {
        await using var backend = await TestBackend.StartAsync();
        var ida = await backend.AddAccountAsync();
        using var chats = await TestSocket.ForChatsAsync(backend, ida);
        using var pushes = await TestSocket.ForPushesAsync(backend, await TestSocket.RegisterAsync(ida));

        backend.Services.GetRequiredService<IHostApplicationLifetime>().StopApplication(); // the first step of a stop, without its time limit

        // Null means closed. A socket left open would make `NextAsync` throw after its patience
        // runs out.
        Assert.Null(await chats.NextAsync());
        Assert.Null(await pushes.NextAsync());
    }
}
