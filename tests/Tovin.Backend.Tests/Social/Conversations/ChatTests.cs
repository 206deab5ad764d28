/*
 * Checks chats through the web interface: paging while others write, unread counts, and the rights
 * in a group. The backend is handed in and not stopped here; each test makes its own accounts, so
 * what others leave there does not count. Several steps are sent four times at once to show that
 * repeats neither double nor break anything.
 */
using System.Text.Json;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend.Tests;

/// <summary>Writing, reading and catching up, in groups and between two.</summary>
public class ChatTests(PlainBackend plain)
{
    private readonly TestBackend _backend = plain.Backend;

    [Fact]
    public async Task Reader_who_catches_up_while_others_write_misses_and_doubles_nothing()
    {
        var (ida, max) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        var (_, chat) = await ida.GroupAsync(max);
        // The writers run in the background while the reader below pages along. The client_key
        // lets the backend recognise a message sent again, so 120 requests leave 30 messages. A
        // writer waits for each answer, so a number is stored before its successor is sent.
        var writing = People.AtOnceAsync(async () =>
        {
            for (var number = 0; number < 30; number++) // each is sent by all four, as after lost answers
                await max.PostAsync($"/api/conversations/{chat}/messages", new { content = $"{number}", client_key = $"key{number}" }).OkAsync();
            return true;
        });

        List<JsonElement> seen = [];
        for (var isOver = false; !isOver;)
        {
            // Asked before the page is fetched. The other way round, messages written between an
            // empty page and the question would be missed.
            var wasWritten = writing.IsCompleted;
            // The last id seen is the place to go on from, and 0 is the beginning. Pages of seven
            // make the reader ask often while new messages arrive.
            var page = await ida.ItemsAsync($"/api/conversations/{chat}/messages?after_id={(seen.Count == 0 ? 0 : seen[^1].Number())}&limit=7");
            seen.AddRange(page);
            isOver = wasWritten && page.Count == 0;
        }

        // Brings out an error of the writers, which would also have ended the loop.
        await writing;
        Assert.Equal(Enumerable.Range(0, 30).Select(number => $"{number}"), seen.Select(message => message.Word("content")));
        // Zero stands for the end of the chat. Pages going back still list the older message
        // first: before the one that says 10 come 8 and 9.
        Assert.Equal(["28", "29"], await BeforeAsync(0));
        Assert.Equal(["8", "9"], await BeforeAsync(seen[10].Number()));

        async Task<IEnumerable<string?>> BeforeAsync(int id) =>
            (await ida.ItemsAsync($"/api/conversations/{chat}/messages?before_id={id}&limit=2")).Select(message => message.Word("content"));
    }

    [Fact]
    public async Task Unread_count_and_the_one_notification_follow_marks_and_mute()
    {
        var (ida, max) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        await ida.LinkAsync(max);
        // Whoever asks, and however often at once, the two share one chat.
        var chat = Assert.Single((await People.AtOnceAsync(() => max.DirectChatAsync(ida))).Append(await ida.DirectChatAsync(max)).Distinct());
        // The emoji takes two chars, the 120th and the 121st. The notification leaves it out
        // whole, since a cut at 120 would keep half of it.
        var (first, second) = (await max.SayAsync(chat, "un"), await max.SayAsync(chat, new string('a', 119) + "😀"));
        Assert.Equal(new string('a', 119), Assert.Single(await ida.ItemsAsync("/api/notifications")).Word("body"));
        Assert.Equal((2, 1), await UnreadAsync());

        // The first mark leaves one unread, the second none. Marking the older message again must
        // not bring the newer one back.
        foreach (var (mark, expected) in new[] { (first, (1, 1)), (second, (0, 0)), (first, (0, 0)) })
        {
            await ida.PostAsync($"/api/conversations/{chat}/reads", new { message_id = mark }).OkAsync();
            Assert.Equal(expected, await UnreadAsync());
        }
        // While muted a message still counts as unread in the chat but gives no notification.
        // After that the count goes on from 1 to 2.
        foreach (var (muted, expected) in new[] { (true, (1, 0)), (false, (2, 1)) })
        {
            await ida.PutAsync($"/api/conversations/{chat}/mute", new { muted }).OkAsync();
            await max.SayAsync(chat, "encore");
            Assert.Equal(expected, await UnreadAsync());
        }
        Assert.Equal(max.Id, Assert.Single(await ida.ItemsAsync("/api/conversations")).Number("peer_user_id"));

        // Index 0 is enough because Ida has a single conversation here.
        async Task<(int Messages, int Notifications)> UnreadAsync() =>
            ((await ida.ItemsAsync("/api/conversations"))[0].Number("unread_count"), (await ida.ItemsAsync("/api/notifications?unread_only=true")).Count);
    }

    [Fact]
    public async Task Group_is_made_once_and_only_its_owner_rules_it()
    {
        var (ida, max, eve) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync(), await _backend.AddAccountAsync());
        // Same owner, name and type: the five calls in this test lead to one group, as the list
        // below shows.
        await People.AtOnceAsync(() => ida.GroupAsync());
        var (group, chat) = await ida.GroupAsync(max);
        await ida.SayAsync(chat, "Bienvenue");
        await People.AtOnceAsync(() => ida.PostAsync($"/api/groups/{group}/members", new { user_id = max.Id }).OkAsync());
        await ida.PatchAsync($"/api/groups/{group}", new { name = " Rando ", metadata = new { icon = "🥾" } }).OkAsync();
        // Eve is now a contact of Max but not of Ida. So Max is refused below for his role alone,
        // and Ida because Eve is a stranger to her.
        await max.LinkAsync(eve);

        // The first four are refused to the owner herself, among them leaving her own group; the
        // rest are refused to a plain member.
        Assert.All(
            await Task.WhenAll(
                ida.PostAsync("/api/groups", new { name = "L3", type = "class" }),
                ida.PostAsync("/api/groups/direct", new { friend_id = eve.Id }),
                ida.PostAsync($"/api/groups/{group}/members", new { user_id = eve.Id }),
                ida.DeleteAsync($"/api/groups/{group}/members/{ida.Id}"),
                max.PostAsync($"/api/groups/{group}/members", new { user_id = eve.Id }),
                max.DeleteAsync($"/api/groups/{group}/members/{ida.Id}"),
                max.PatchAsync($"/api/groups/{group}", new { name = "À moi" }),
                max.DeleteAsync($"/api/groups/{group}")),
            answer => Assert.Equal(403, (int)answer.Status));
        var seen = Assert.Single(await ida.ItemsAsync("/api/groups"));
        // The spaces around the name are gone, and adding Max four more times has left two
        // members.
        Assert.Equal(("Rando", 2, "🥾"), (seen.Word("name"), seen.Number("member_count"), seen.GetProperty("metadata").Word("icon")));
        Assert.Equal("Rando", Assert.Single(await max.ItemsAsync("/api/conversations")).Word("title"));

        await ida.DeleteAsync($"/api/groups/{group}").OkAsync();
        // Deleting the group takes its messages along, and also the notifications that spoke of
        // them.
        Assert.False(await _backend.ReadAsync(db => db.Messages.AnyAsync(message => message.ConversationId == chat)));
        Assert.DoesNotContain(await max.ItemsAsync("/api/notifications"), row => row.Word("kind") == "message");
    }
}
