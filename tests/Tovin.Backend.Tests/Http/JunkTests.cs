using System.Text;
using System.Text.Json;

namespace Tovin.Backend.Tests;

/// <summary>Whatever is sent to the calls about people, the server never fails.</summary>
public class JunkTests
{
    private static readonly string[] Values =
    [
        "null", "0", "-1", "2147483647", "1e99", "true", "\"\"", "\" \"", "\"\\u0000\"", "\"\\uFFFE\"", "\"\\uD800\"", "\"'; --{0}\"",
        "[]", "[null]", "[1,1]", "{}",
        "{\"a\":null}", "{\"a\":\"\\uD800\"}", $"\"{new string('x', 30_000)}\"", string.Concat(Enumerable.Repeat("{\"a\":", 62)) + "1" + new string('}', 62),
    ];

    private static readonly string[] Lists =
    [
        "relationships", "me/friend-requests", "me/friends", "users/search", "me/referents", "me/referent-invites",
        "conversations", "conversations/1/messages",
        "groups", "me/contact-categories", "me/alerts", "me/alert-types", "me/alert-recipients", "notifications", "me/notification-prefs", "me/courses",
    ];

    private static readonly (string Call, string Body)[] Calls =
    [
        ("POST profile", """{"firstname":"Ida"}"""),
        ("POST relationships", """{"to_user_id":2,"type":"ami"}"""),
        ("PATCH relationships/1", """{"category_ids":[]}"""),
        ("POST me/referent-invites", """{"name":"Jo","email":"jo@example.org","referent_type":"tutor"}"""),
        ("POST conversations/1/messages", """{"content":"Salut","client_key":null}"""),
        ("POST conversations/1/reads", """{"message_id":1}"""),
        ("PUT conversations/1/mute", """{"muted":false}"""),
        ("POST groups", """{"name":"Rando","type":"friends","establishment_id":null,"metadata":null}"""),
        ("PATCH groups/1", """{"name":"Rando","metadata":null}"""),
        ("POST groups/1/members", """{"user_id":2,"role":"member"}"""),
        ("POST groups/direct", """{"friend_id":2}"""),
        ("POST me/contact-categories", """{"name":"Club","color":"#112233","show_badge":true}"""),
        ("PUT me/contact-categories/order", """{"ids":[]}"""),
        ("POST me/alert-types", """{"label":"Bruit"}"""),
        ("PUT me/alert-recipients/lost", """{"recipient_ids":[]}"""),
        ("POST alerts", """{"type":"lost","recipient_ids":["rel_2"]}"""),
        ("POST reports", """{"reason":"spam","message_id":null,"user_id":2}"""),
        ("PATCH me/notification-prefs", """{"enabled":{},"times":{}}"""),
    ];

    [Fact]
    public async Task Junk_in_any_key_is_refused_or_does_no_harm_to_later_answers()
    {
        await using var backend = await TestBackend.StartAsync();
        var (ida, max) = (await backend.AddAccountAsync(), await backend.AddAccountAsync());
        await max.SayAsync((await ida.GroupAsync(max)).Chat, "Salut");
        await ida.LinkAsync(max, "referent");
        await TestSocket.RegisterAsync(max);

        foreach (var (call, body) in Calls)
        {
            await SendAsync(call, body).OkAsync();
            var keys = JsonElement.Parse(body).EnumerateObject().ToList();
            foreach (var junk in keys.SelectMany(key => Values.Select(value => body.Replace(key.ToString(), $"\"{key.Name}\":{value}"))).Concat(Values))
            {
                var status = await SendAsync(call, junk).StatusAsync();
                Assert.True(status < 500, $"{call} {junk}");
                var showsIt = call.Contains("groups") ? "groups" : call.Contains("profile") ? "users/search?q=a" : "notifications";
                if (status < 300)
                    await max.GetAsync("/api/" + showsIt).OkAsync();
            }
        }
        string[] queries =
            ["", "limit=-1&offset=2147483647", "limit=x", "after_id=-5&before_id=99999999999", "q=%EF%BF%BE%00%ED%A0%80&status=%27&unread_only=2"];
        foreach (var path in Lists.SelectMany(list => queries.Select(query => $"/api/{list}?{query}")))
            Assert.True(await ida.GetAsync(path).StatusAsync() is 200 or 400, path);

        Task<TestAnswer> SendAsync(string call, string body) =>
            ida.SendAsync(new HttpMethod(call.Split(' ')[0]), "/api/" + call.Split(' ')[1], new StringContent(body, Encoding.UTF8, "application/json"));
    }
}
