/*
 * Gives the tests short calls for the steps they share: linking two accounts, opening chats,
 * making groups and sending messages. The longer helpers are built from the small ones at the top,
 * which await an answer, check it and read its JSON, so a failed step stops the test where it
 * happens.
 */
using System.Text.Json;

namespace Tovin.Backend.Tests;

/// <summary>What tests of several people do again and again.</summary>
static class People
{
    /// <summary>
    /// Throws when the key is missing or is no whole number, so a changed answer cannot pass as
    /// zero.
    /// </summary>
    public static int Number(this JsonElement item, string key = "id") => item.GetProperty(key).GetInt32();

    /// <summary>
    /// A JSON null gives null, but a missing key throws.
    /// </summary>
    public static string? Word(this JsonElement item, string key) => item.GetProperty(key).GetString();

    /// <summary>
    /// Takes a failure as a result, for tests that expect one; OkAsync fails the test instead.
    /// </summary>
    public static async Task<int> StatusAsync(this Task<TestAnswer> answer) => (int)(await answer).Status;

    public static async Task<JsonElement> OkAsync(this Task<TestAnswer> call)
    {
        var answer = await call;
        Assert.True((int)answer.Status < 300, $"{answer.Status} {answer.Text}");
        return answer.Body;
    }

    public static async Task<List<JsonElement>> ItemsAsync(this TestCaller caller, string path) =>
        [.. (await caller.GetAsync(path).OkAsync()).GetProperty("items").EnumerateArray()];

    /// <summary>The same request several times at the same moment.</summary>
    public static Task<T[]> AtOnceAsync<T>(Func<Task<T>> call) => Task.WhenAll(Enumerable.Range(0, 4).Select(_ => call()));

    /// <summary>Asks and accepts; answers the link's id.</summary>
    public static async Task<int> LinkAsync(this TestCaller from, TestCaller to, string type = "ami")
    {
        await from.PostAsync("/api/relationships", new { to_user_id = to.Id, type }).OkAsync();
        // The sender's answer is not used: the recipient looks for the request, as a user would.
        // Single fails if this pair has two open requests of the type.
        var id = (await to.ItemsAsync($"/api/relationships?status=pending&type={type}")).Single(link => link.Number("from_user_id") == from.Id).Number();
        await to.PostAsync($"/api/relationships/{id}/accept").OkAsync();
        return id;
    }

    /// <summary>
    /// Answers the id of the conversation, not that of the group around it.
    /// </summary>
    public static async Task<int> DirectChatAsync(this TestCaller caller, TestCaller friend) =>
        (await caller.PostAsync("/api/groups/direct", new { friend_id = friend.Id }).OkAsync()).GetProperty("group").Number("conversation_id");

    public static async Task<(int Group, int Chat)> GroupAsync(this TestCaller owner, params TestCaller[] others)
    {
        var group = await owner.PostAsync("/api/groups", new { name = "Sorties", type = "friends" }).OkAsync();
        foreach (var other in others)
        {
            // The link must come first, since an owner cannot add somebody who is no contact.
            await owner.LinkAsync(other);
            await owner.PostAsync($"/api/groups/{group.Number()}/members", new { user_id = other.Id, role = "member" }).OkAsync();
        }
        return (group.Number(), group.Number("conversation_id"));
    }

    public static async Task<int> SayAsync(this TestCaller caller, int chat, string content) =>
        (await caller.PostAsync($"/api/conversations/{chat}/messages", new { content }).OkAsync()).Number();
}
