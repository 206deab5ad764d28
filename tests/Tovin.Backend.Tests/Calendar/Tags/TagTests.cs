/*
 * Checks over HTTP how putting on, taking off and deleting tags changes the events that carry
 * them. A new account with one category and one tag worth -2 points is set up before each test
 * case, so cases can share the backend without seeing each other's rows. One test follows the
 * planned and actual energies of a short series, the other the tag column of 33,000 rows.
 */
using System.Net;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend.Tests;

public sealed class TagTests(PlainBackend plain) : IAsyncLifetime
{
    private TestCaller _ida = null!;
    private int _category;
    private int _tag;

    public async ValueTask InitializeAsync()
    {
        _ida = await plain.Backend.AddAccountAsync();
        // The category comes first because the tag needs its id.
        _category = (await _ida.PostAsync("/api/tags/categories", new { name = "Études", slug = "etudes", description = "" })).Body.GetProperty("id").GetInt32();
        _tag = (await _ida.PostAsync("/api/tags", new { category_id = _category, label = "Cours", color = "#112233", energy_points = -2 })).Body.GetProperty("id").GetInt32();
    }

    public ValueTask DisposeAsync() => ValueTask.CompletedTask;

    /// <summary>Energies of a daily event, planned and actual, yesterday, today after its start and tomorrow.</summary>
    [Theory]
    [InlineData("delete tag", "-1/-3 -1/- -1/-1")]
    [InlineData("delete category", "-3/-5 -3/- -3/-3")]
    [InlineData("take off tomorrow", "-3/-5 t, -3/- t, -1/-1")]
    [InlineData("take off all", "-1/-3 -1/- -1/-1")]
    [InlineData("put on again", "-3/-5 t, -3/- t, -3/-3 t")]
    public async Task Energies_follow_the_tags(string step, string expected)
    {
        // At UTC+1 the event runs from 10:00 to 11:00, so today's has begun. The actual -5 lands
        // on the first day only. The tags "99" and "x" match nothing and are dropped, or the tag
        // list could not be empty after the delete.
        await _ida.PostAsync("/api/calendar/events", new
        {
            title = "Cours",
            start = "2025-03-11T09:00:00Z",
            end = "2025-03-11T10:00:00Z",
            annotation = new { color = "#112233", energy_planned_points = -3, energy_points = -5, tags = new[] { $"{_tag}", "99", "x" } },
            recurrence = new { frequency = "DAILY", count = 3 },
        });
        var ids = (await EventsAsync()).ConvertAll(item => item.Id);
        // Tomorrow's event gets an actual value of its own, so that a change to a later actual
        // value shows.
        await _ida.PatchAsync($"/api/calendar/events/{ids[2]}", new { annotation = new { energy_points = -3 } });

        // Taking the tag off or deleting it takes its -2 back: -3/-5 becomes -1/-3, while a
        // missing actual value stays missing. Deleting the category removes the tag but keeps the
        // energies, and putting on a tag already there changes nothing.
        var answer = step switch
        {
            "delete tag" => await _ida.DeleteAsync($"/api/tags/{_tag}"),
            "delete category" => await _ida.DeleteAsync($"/api/tags/categories/{_category}"),
            "take off tomorrow" => await ChangeAsync([], [_tag], [ids[2]], false),
            "take off all" => await ChangeAsync([], [_tag], [ids[0]], true),
            _ => await ChangeAsync([_tag], [], [ids[1]], true),
        };

        Assert.Equal(HttpStatusCode.NoContent, answer.Status);
        // The commas only make the expected text easier to read.
        Assert.Equal(expected.Replace(",", ""), string.Join(' ', (await EventsAsync()).Select(item => item.Text)));
    }

    /// <summary>More than the database takes as single values, and far more than one turn writes.</summary>
    [Fact]
    public async Task Tag_of_thousands_of_events_is_put_on_and_deleted()
    {
        const int Count = 33_000;
        var source = (await _ida.GetAsync("/api/calendar/sources")).Body[0].Number();
        // One statement makes all the rows, counting from 1 up to Count. The interpolated values
        // are sent as parameters, and End is quoted because it is an SQL keyword.
        await plain.Backend.ReadAsync(db => db.Database.ExecuteSqlAsync($"""
            WITH RECURSIVE Numbers(Number) AS (SELECT 1 UNION ALL SELECT Number + 1 FROM Numbers WHERE Number < {Count})
            INSERT INTO CalendarEvents (AccountId, SourceId, Start, ShownStart, "End", AllDay, Title, Location, Description, IsGap, IsAnnotated)
            SELECT {_ida.Id}, {source}, 0, 0, 0, 0, '', '', '', 0, 0 FROM Numbers
            """));
        var rows = await plain.Backend.ReadAsync(db => db.CalendarEvents.Where(row => row.AccountId == _ida.Id).Select(row => row.Id).ToArrayAsync());

        await ChangeAsync([_tag], [], rows, false).OkAsync();
        // Counted right after the answer, so each row must be written by then.
        Assert.Equal(Count, await CountAsync($"{_tag}"));
        await _ida.DeleteAsync($"/api/tags/{_tag}").OkAsync();
        Assert.Equal(Count, await CountAsync(""));

        Task<int> CountAsync(string tags) => plain.Backend.ReadAsync(db => db.CalendarEvents.CountAsync(row => row.AccountId == _ida.Id && row.Tags == tags));
    }

    private Task<TestAnswer> ChangeAsync(int[] add, int[] remove, int[] ids, bool wholeSeries) => _ida.PostAsync(
        "/api/calendar/events/tags/bulk/patch", new { add_tag_ids = add, remove_tag_ids = remove, event_ids = ids, apply_to_series_or_ranges = wholeSeries });

    /// <summary>
    /// The three days hold just the series, and callers rely on the order yesterday, today,
    /// tomorrow.
    /// </summary>
    private async Task<List<(int Id, string Text)>> EventsAsync() =>
        [.. (await _ida.GetAsync("/api/calendar/events?from=2025-03-11&to=2025-03-13")).Body.EnumerateArray().Select(item =>
        {
            var annotation = item.GetProperty("annotation");
            var actual = annotation.GetProperty("energy_points");
            var tags = annotation.GetProperty("tags").GetArrayLength() == 0 ? "" : " t";
            return (item.GetProperty("id").GetInt32(), $"{annotation.GetProperty("energy_planned_points")}/{(actual.ValueKind == System.Text.Json.JsonValueKind.Null ? "-" : actual)}{tags}");
        })];
}
