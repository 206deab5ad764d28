/*
 * Checks who is kept out of chats, groups and lists: strangers, former members, blocked or former
 * contacts, deleted accounts, and classmates who are not meant to see a question. Most tests first
 * give access, then take it away, and look at both the web interface and the open sockets. Those
 * that move the clock or change roles start their own backend, because the two that are handed in
 * also serve other tests. The last test compares the sample data of one account with that of
 * another.
 */
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend.Tests;

/// <summary>Nobody reads, writes or listens where they do not belong.</summary>
public class OutsiderTests(PlainBackend plain, SampleBackend samples)
{
    private readonly TestBackend _backend = plain.Backend;

    [Theory]
    [InlineData("stranger", 404)]
    [InlineData("former member", 404)]
    [InlineData("blocked", 403)]
    public async Task Outsider_gets_nothing_by_any_id_or_frame(string who, int status)
    {
        var (ida, eve) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        // Eve is put into the group in one case only. When she is blocked, the chat in question is
        // the direct one, while the group stays a place she has never been in.
        var (group, chat) = await ida.GroupAsync(who == "former member" ? [eve] : []);
        var link = who == "blocked" ? await ida.LinkAsync(eve) : 0;
        chat = who == "blocked" ? await ida.DirectChatAsync(eve) : chat;
        var (message, evesOwn) = (await ida.SayAsync(chat, "secret"), (await eve.GroupAsync()).Chat);
        using var idas = await TestSocket.ForChatsAsync(_backend, ida, chat);
        // Opened while Eve still belongs there, so that an old subscription has to end with her
        // access. A stranger starts without one.
        using var eves = await TestSocket.ForChatsAsync(_backend, eve, who == "stranger" ? [] : [chat]);
        if (who != "stranger")
            await (who == "blocked" ? ida.PostAsync($"/api/relationships/{link}/block") : eve.DeleteAsync($"/api/groups/{group}/members/{eve.Id}")).OkAsync();

        // A blocked contact is told that she may not; in the other cases the chat does not seem to
        // exist.
        Assert.All(
            await Task.WhenAll(
                eve.GetAsync($"/api/conversations/{chat}/messages?before_id=0"),
                eve.PostAsync($"/api/conversations/{chat}/messages", new { content = "hé" }),
                eve.PostAsync($"/api/conversations/{chat}/reads", new { message_id = message }),
                eve.PutAsync($"/api/conversations/{chat}/mute", new { muted = true })),
            answer => Assert.Equal(status, (int)answer.Status));
        // None of the three belongs to the group at this point, so the answer is the same. The
        // last request names her own chat with a message from another, which must not be found
        // through it.
        Assert.All(
            await Task.WhenAll(
                eve.GetAsync($"/api/groups/{group}"),
                eve.GetAsync($"/api/groups/{group}/members"),
                eve.PostAsync($"/api/groups/{group}/members", new { user_id = eve.Id }),
                eve.PatchAsync($"/api/groups/{group}", new { name = "À moi" }),
                eve.DeleteAsync($"/api/groups/{group}"),
                eve.PostAsync($"/api/conversations/{evesOwn}/reads", new { message_id = message })),
            answer => Assert.Equal(404, (int)answer.Status));
        Assert.Equal([evesOwn], (await eve.ItemsAsync("/api/conversations")).Select(item => item.Number()));
        // A blocked contact can still report what she was sent; the others cannot even refer to
        // the message.
        Assert.Equal(who == "blocked" ? 204 : 404, await eve.PostAsync("/api/reports", new { reason = "spam", message_id = message }).StatusAsync());
        // A block stops both sides. In the other cases this message goes out now and would reach
        // Eve's socket if her subscription had survived.
        Assert.Equal(who == "blocked" ? 403 : 200, await ida.PostAsync($"/api/conversations/{chat}/messages", new { content = "suite" }).StatusAsync());

        // A socket answers in order: when the last frame has its answer, all before it were dealt with.
        var idasOwn = (await ida.GroupAsync()).Chat;
        // Typing gives Eve's socket a further frame to receive wrongly. Waiting for the answer to
        // Ida's own subscription then clears her socket of earlier frames.
        await idas.SendAsync("typing_start", chat);
        await idas.SendAsync("subscribe", idasOwn);
        await idas.UntilAsync("subscribed");
        await eves.SendAsync("subscribe", chat);
        await eves.SendAsync("typing_start", chat);
        await eves.SendAsync("subscribe", evesOwn);
        // The single frame proves several things at once: no message, no typing, and no
        // confirmation for the foreign chat, whose id would differ.
        Assert.Equal(evesOwn, Assert.Single(await eves.UntilAsync("subscribed")).Number("conversation_id"));
        await idas.SendAsync("subscribe", idasOwn);
        // Nothing came to Ida before her second confirmation, so Eve's typing was not passed on.
        Assert.Single(await idas.UntilAsync("subscribed"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public async Task Former_contacts_keep_their_messages_and_write_again_only_after_a_new_request(bool wasBlocked)
    {
        var (ida, eve) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        var link = await ida.LinkAsync(eve);
        var chat = await ida.DirectChatAsync(eve);
        await eve.SayAsync(chat, "avant");
        await ida.SayAsync(chat, "moi aussi");
        if (wasBlocked)
            await ida.PostAsync($"/api/relationships/{link}/block").OkAsync();
        // A block takes the message notification away from the other side, while the end of a
        // contact leaves it.
        Assert.Equal(wasBlocked ? 0 : 1, (await eve.ItemsAsync("/api/notifications?unread_only=true")).Count(row => row.Word("kind") == "message"));
        // Also lifts the block in that case. Both cases then end alike: the chat can be read but
        // is marked as closed.
        await ida.DeleteAsync($"/api/relationships/{link}").OkAsync();

        Assert.Equal(403, await eve.PostAsync($"/api/conversations/{chat}/messages", new { content = "encore moi" }).StatusAsync());
        Assert.Equal(2, (await ida.ItemsAsync($"/api/conversations/{chat}/messages")).Count);
        Assert.True(Assert.Single(await eve.ItemsAsync("/api/conversations")).GetProperty("closed").GetBoolean());

        await eve.LinkAsync(ida);
        // The new request reopens the old chat instead of making another: the count below is the
        // two old messages and this one.
        await eve.SayAsync(await eve.DirectChatAsync(ida), "après");
        Assert.False(Assert.Single(await eve.ItemsAsync("/api/conversations")).GetProperty("closed").GetBoolean());
        Assert.Equal(3, (await ida.ItemsAsync($"/api/conversations/{chat}/messages")).Count);
    }

    /// <summary>
    /// Deletion has two stages. At once the account can no longer be used or found, while its
    /// messages remain without a name; after more than 31 days they are erased too.
    /// </summary>
    [Fact]
    public async Task Deleted_account_is_hidden_at_once_and_erased_with_its_messages()
    {
        // Its own clock moves by a month, and Ida's sign-in has to last that long.
        await using var backend = await TestBackend.StartAsync(settings => settings with { AccessTokenSeconds = 100 * 86400 });
        var (ida, max) = (await backend.AddAccountAsync(), await backend.AddAccountAsync());
        var (group, chat) = await ida.GroupAsync(max);
        var (maxs, _) = await max.GroupAsync();
        await max.PostAsync($"/api/groups/{maxs}/members", new { user_id = ida.Id, role = "member" }).OkAsync();
        var (direct, link) = (await ida.DirectChatAsync(max), await ida.LinkAsync(max, "referent"));
        await max.SayAsync(chat, "Au revoir");
        await max.SayAsync(direct, "À toi aussi");

        await max.DeleteAsync("/api/account").OkAsync();

        Assert.Equal(401, await max.GetAsync($"/api/conversations/{chat}/messages").StatusAsync());
        // Of Ida's notifications one is left, the warning that a referent is gone; those about
        // messages and requests by Max have disappeared.
        Assert.EndsWith("Ne reçoit plus tes alertes", Assert.Single(await ida.ItemsAsync("/api/notifications")).Word("body"));
        // Renaming is for owners, so success shows that Max's group has passed to Ida.
        await ida.PatchAsync($"/api/groups/{maxs}", new { name = "Sorties sans Max" }).OkAsync();
        Assert.Empty(await ida.ItemsAsync("/api/relationships"));
        Assert.Single(await ida.ItemsAsync($"/api/groups/{group}/members"));
        Assert.Null(Assert.Single(await ida.ItemsAsync($"/api/conversations/{chat}/messages")).Word("sender_display_name"));
        Assert.Equal(404, await ida.GetAsync($"/api/users/{max.Id}/public").StatusAsync());
        Assert.Equal(403, await ida.PostAsync($"/api/conversations/{direct}/messages", new { content = "Tu es là ?" }).StatusAsync());
        // The referent link went with the account, so the alert has nobody to go to.
        Assert.Equal(409, await ida.PostAsync("/api/alerts", new { type = "lost", recipient_ids = new[] { $"rel_{link}" } }).StatusAsync());

        backend.Time.Advance(TimeSpan.FromDays(31));
        // The erasing runs in the background by the test clock, so each try moves it an hour
        // further.
        await TestBackend.EventuallyAsync(async () =>
        {
            backend.Time.Advance(TimeSpan.FromHours(1));
            return (await ida.GetAsync($"/api/conversations/{chat}/messages").OkAsync()).Number("total") == 0;
        });
        // The direct chat is erased as well.
        Assert.Equal(2, await backend.ReadAsync(db => db.Conversations.CountAsync())); // the two groups
        Assert.All(await ida.ItemsAsync("/api/conversations"), left => Assert.Equal(0, left.Number("unread_count")));
    }

    [Fact]
    public async Task Private_questions_are_for_those_who_teach_today()
    {
        // The test rewrites the roles of all accounts, which would upset others on a common
        // backend.
        await using var backend = await TestBackend.StartAsync(settings => settings with { SampleData = true });
        var (hugo, ines, camille) = (await backend.SignInAsync("hugo"), await backend.SignInAsync("ines"), await backend.SignInAsync("camille"));
        var chat = Assert.Single(await hugo.ItemsAsync("/api/groups?type=class")).Number("conversation_id");
        // Hugo writes to the class chat, but the answer names another conversation, the private
        // one between him and those who teach.
        var own = (await hugo.PostAsync($"/api/conversations/{chat}/messages", new { content = "J’ai peur" }).OkAsync()).Number("conversation_id");
        Assert.Equal((200, 404), await ReadAsync());

        // Makes Inès the one teacher and Camille a student. After the next question access has
        // changed hands: Camille is refused and Inès can read.
        await ChangeRolesAsync(ines.Id);
        await hugo.SayAsync(chat, "Encore une question");
        Assert.Equal((403, 200), await ReadAsync());
        // Still the one row, so the second question has not added another for Camille.
        Assert.Single(await camille.ItemsAsync("/api/notifications"), row => row.Word("kind") == "broadcast_private_reply");

        // With Hugo as the only teacher a question would have no reader, so it is refused.
        await ChangeRolesAsync(hugo.Id); // nobody else is left
        Assert.Equal(403, await hugo.PostAsync($"/api/conversations/{own}/messages", new { content = "Il y a quelqu’un ?" }).StatusAsync());

        async Task<(int Camille, int Ines)> ReadAsync() =>
            (await camille.GetAsync($"/api/conversations/{own}/messages").StatusAsync(), await ines.GetAsync($"/api/conversations/{own}/messages").StatusAsync());

        Task<int> ChangeRolesAsync(int teacher) => backend.ReadAsync(async db =>
        {
            foreach (var account in await db.Accounts.ToListAsync())
                account.Roles = [account.Id == teacher ? Role.Teacher : Role.Student];
            return await db.SaveChangesAsync();
        });
    }

    [Fact]
    public async Task Question_in_a_class_chat_is_for_its_teachers_only()
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { SampleData = true });
        var (hugo, ines, camille) = (await backend.SignInAsync("hugo"), await backend.SignInAsync("ines"), await backend.SignInAsync("camille"));
        var year = Assert.Single(await hugo.ItemsAsync("/api/groups?type=class"));
        // The id of this message marks the start of what the lists further down ask for.
        var (chat, last) = (year.Number("conversation_id"), await camille.SayAsync(year.Number("conversation_id"), "Des questions ?"));
        using var hugos = await TestSocket.ForChatsAsync(backend, hugo, chat);
        using var iness = await TestSocket.ForChatsAsync(backend, ines, chat);

        // Typing must not betray to the class that a question is coming; it would be the first
        // frame on Inès's socket.
        await hugos.SendAsync("typing_start", chat);
        var asked = await People.AtOnceAsync(() => hugo.PostAsync($"/api/conversations/{chat}/messages", new { content = "J’ai peur" }).OkAsync());
        // Four questions at once must share one private conversation, and not open four.
        var own = Assert.Single(asked.Select(message => message.Number("conversation_id")).Distinct());
        await camille.SayAsync(own, "Venez me voir");
        // Written last, so that it is the first message Inès may get. If a question or the private
        // answer leaked, it would arrive before this one.
        var toAll = await camille.SayAsync(chat, "À demain");

        Assert.True(asked[0].GetProperty("was_redirected").GetBoolean());
        Assert.Equal(toAll, Assert.Single(await iness.UntilAsync("message_new")).Number("message_id"));
        Assert.Contains((await hugos.UntilAsync("message_new"))[^1].Number("message_id"), asked.Select(message => message.Number()));
        Assert.Equal([toAll], (await ines.ItemsAsync($"/api/conversations/{chat}/messages?after_id={last}")).Select(message => message.Number()));
        // Five fits Hugo's four questions, which he still sees in the class chat, and the message
        // to all. Inès gets that last one alone.
        Assert.Equal(5, (await hugo.ItemsAsync($"/api/conversations/{chat}/messages?after_id={last}")).Count);
        Assert.Equal(404, await ines.GetAsync($"/api/conversations/{own}/messages").StatusAsync());
        Assert.Equal(["broadcast", "broadcast_private_reply"], (await hugo.ItemsAsync("/api/notifications")).Select(row => row.Word("kind")).Order());

        await hugo.DeleteAsync($"/api/groups/{year.Number()}/members/{hugo.Id}").OkAsync();
        // Leaving the class also ends access to the private conversation and clears the
        // notifications from both.
        Assert.Equal(404, await hugo.GetAsync($"/api/conversations/{own}/messages").StatusAsync());
        Assert.Empty(await hugo.ItemsAsync("/api/notifications"));
    }

    /// <summary>
    /// Théo's number is 0 unless a row gives a third value. There everybody has built-in entries,
    /// such as four types of alert, and Léa has one of her own on top: 5 and 4.
    /// </summary>
    [Theory]
    [InlineData("/api/relationships?status=accepted", 6)]
    [InlineData("/api/relationships?status=blocked", 1)]
    [InlineData("/api/me/friend-requests?direction=outgoing", 1)]
    [InlineData("/api/me/friends", 2)]
    [InlineData("/api/me/referents", 3)]
    [InlineData("/api/me/referent-invites", 2)]
    [InlineData("/api/me/contact-categories", 7, 6)]
    [InlineData("/api/me/group-categories", 2, 1)]
    [InlineData("/api/groups", 3)]
    [InlineData("/api/conversations", 7)]
    [InlineData("/api/me/courses", 3)]
    [InlineData("/api/me/alerts", 2)]
    [InlineData("/api/me/alert-types", 5, 4)]
    [InlineData("/api/me/alert-recipients", 1)]
    [InlineData("/api/notifications?unread_only=true", 3)]
    [InlineData("/api/notifications?unread_only=false", 6)]
    public async Task Lists_hold_the_samples_for_Lea_and_none_of_them_for_others(string path, int hers, int others = 0)
    {
        // Both sign in and read, and change none of these lists, so the rows can share one backend
        // in whatever order they run.
        Assert.Equal(hers, (await (await samples.Backend.SignInAsync("lea")).ItemsAsync(path)).Count);
        Assert.Equal(others, (await (await samples.Backend.SignInAsync("theo")).ItemsAsync(path)).Count);
    }
}
