/*
 * Drives one companion session over the HTTP interface for other tests. StartAsync posts to
 * Sessions and keeps the whole answer, from which Path takes the session id that the later calls
 * build their addresses on. PostAsync hands back the raw answer, so a refusal can be examined,
 * while SayAsync and HearAsync go through it and demand success.
 */
using System.Text.Json;

namespace Tovin.Backend.Tests;

/// <summary>One user's talk with the companion.</summary>
sealed record Talk(TestCaller User, JsonElement Start)
{
    public const string Sessions = "/api/reflective/sessions";
    public const string Prefs = "/api/reflective/prefs";

    public string Path => $"{Sessions}/{Start.GetProperty("session").GetProperty("id")}";

    /// <summary>Without a period it is about this week.</summary>
    public static async Task<Talk> StartAsync(TestCaller user, object? period = null) =>
        new(user, await user.PostAsync(Sessions, period ?? new { period = "week" }).SucceedsAsync());

    public Task<TestAnswer> PostAsync(string content) => User.PostAsync(Path + "/messages", new { content });

    /// <returns>The companion's message.</returns>
    public async Task<JsonElement> SayAsync(string content) => (await PostAsync(content).SucceedsAsync()).GetProperty("assistant_message");

    public async Task<string> HearAsync(string content) => (await SayAsync(content)).GetProperty("content").GetString()!;

    /// <summary>
    /// The word in how becomes part of the address: "x" posts to ".../messages/{id}/x-action". The
    /// answer comes back unchecked.
    /// </summary>
    public Task<TestAnswer> SettleAsync(JsonElement proposal, string how) => User.PostAsync($"{Path}/messages/{proposal.GetProperty("id")}/{how}-action");

    public async Task<List<JsonElement>> ReadAsync(string query = "after_id=0&limit=200") =>
        [.. (await User.GetAsync($"{Path}/messages?{query}").SucceedsAsync()).GetProperty("items").EnumerateArray()];
}
