using System.Collections.Concurrent;
using System.Net;

namespace Tovin.Backend.Tests;

/// <summary>Tries every route that the server maps. A new one needs no line here, unless no working call can be guessed for it.</summary>
public sealed class EveryRouteTests : IAsyncLifetime
{
    private const int MostGuesses = 1000;
    private const int NoSuchId = 99_999;

    /// <summary>A stranger can be asked for friendship, and complained about. Anybody may ask whether a number is still in use.</summary>
    private static readonly string[] ForStrangers =
        ["GET /auth/erased/", "POST /api/relationships? {\"to_user_id\"", "POST /api/reports? {\"reason\":\"spam\",\"user_id\""];

    private readonly ConcurrentQueue<string> _faults = new();
    private TwinWorlds _worlds = null!;

    public async ValueTask InitializeAsync() => _worlds = await TwinWorlds.StartAsync();

    public ValueTask DisposeAsync() => _worlds.DisposeAsync();

    [Fact]
    public async Task No_route_fails_or_touches_foreign_data_without_a_token_with_foreign_ids_or_with_junk()
    {
        var routes = Route.FindAll(_worlds.Backend.Services);
        Assert.True(routes.Count > 150);

        foreach (var route in routes)
        {
            var anonymous = await TryAsync(route.Usual.With([1, 1, 1]), _worlds.Backend.Anybody);
            if (route.NeedsToken && anonymous.Status != HttpStatusCode.Unauthorized)
                _faults.Enqueue($"{route} answers {anonymous.Status} without a token");

            List<int> ownIds = [];
            foreach (var call in route.CallsWithIds)
                ownIds.AddRange(await TryForeignIdsAsync(call));

            // Side by side, and the usual call several times: that also finds what two requests do to each other.
            await Task.WhenAll(route.JunkCalls.Concat(Enumerable.Repeat(route.Usual, 3)).Select(call => SendAsync(call.With(ownIds), _worlds.Lea)));
            await Task.WhenAll(routes.Where(other => other.Reads(route)).Select(reader => SendAsync(reader.Usual.With(ownIds), _worlds.Lea)));
            Settle($"{route}");
        }

        Assert.True(_faults.IsEmpty, string.Join('\n', _faults));
    }

    /// <summary>All ways to give so many ids of the own world, the lowest first.</summary>
    private static IEnumerable<int[]> Guesses(int count) =>
        Enumerable.Range(0, MostGuesses).SelectMany(sum => Splits(sum, count)).Take(MostGuesses)
            .Select(steps => steps.Select(step => TwinWorlds.Distance + 1 + step).ToArray());

    private static IEnumerable<IEnumerable<int>> Splits(int sum, int count) =>
        count == 1 ? [[sum]] : Enumerable.Range(0, sum + 1).SelectMany(first => Splits(sum - first, count - 1).Select(rest => rest.Prepend(first)));

    /// <summary>Finds own ids with which the call works. With the twin of one of them, or of all, it must go as if there were no such row.</summary>
    private async Task<int[]> TryForeignIdsAsync(Call call)
    {
        var own = await FindOwnIdsAsync(call);
        if (own is [])
            _faults.Enqueue($"{call} works with none of the own ids: it needs sample data, or a usual value");
        if (own is [] || ForStrangers.Any($"{call}".StartsWith))
            return own;
        foreach (var place in Enumerable.Range(0, own.Length == 1 ? 1 : own.Length + 1))
        {
            var foreign = Replace(id => id - TwinWorlds.Distance);
            if (await TryAsync(foreign, _worlds.Lea) != await TryAsync(Replace(_ => NoSuchId), _worlds.Lea))
                _faults.Enqueue($"{foreign} knows a foreign id");

            Call Replace(Func<int, int> other) => call.With(own.Select((id, index) => index == place || place == own.Length ? other(id) : id));
        }
        return own;
    }

    private async Task<int[]> FindOwnIdsAsync(Call call)
    {
        var nothing = await TryAsync(call.With(Enumerable.Repeat(NoSuchId, call.IdCount)), _worlds.Lea);
        foreach (var ids in Guesses(call.IdCount))
        {
            if (await TryAsync(call.With(ids), _worlds.Lea) is { Status: < HttpStatusCode.BadRequest or HttpStatusCode.Conflict } outcome && outcome != nothing)
                return ids;
        }
        return [];
    }

    /// <summary>Sends one call, and takes back what it did.</summary>
    private async Task<(HttpStatusCode Status, string Text, bool HasWritten)> TryAsync(Call call, TestCaller caller)
    {
        var answer = await SendAsync(call, caller);
        var hasWritten = _worlds.HasChanged;
        Settle($"{call}");
        return (answer.Status, answer.Text, hasWritten);
    }

    private async Task<TestAnswer> SendAsync(Call call, TestCaller caller)
    {
        var answer = await call.SendAsync(caller);
        if (answer.Status >= HttpStatusCode.InternalServerError && answer.Error != "social_disabled")
            _faults.Enqueue($"{call} answers {answer.Status}");
        if (answer.Text.Contains(TwinWorlds.Mark))
            _faults.Enqueue($"{call} shows foreign data");
        return answer;
    }

    private void Settle(string culprit)
    {
        if (_worlds.FindHarm() is [_, ..] tables)
            _faults.Enqueue($"{culprit} changes foreign rows of {string.Join(", ", tables)}");
        _worlds.Restore();
    }
}
