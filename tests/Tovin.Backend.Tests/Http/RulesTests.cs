using System.Net;
using System.Text;
using System.Text.Json;
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend.Tests;

/// <summary>The rules that hold for every call.</summary>
public class RulesTests(SampleBackend samples)
{
    private readonly TestBackend _backend = samples.Backend;

    [Theory]
    [InlineData("GET", "/nothing", null, null, 404, "not_found")]
    [InlineData("GET", "/api/me", null, null, 401, "unauthorized")]
    [InlineData("GET", "/API/ME", null, null, 401, "unauthorized")]
    [InlineData("GET", "/api/activate", null, null, 400, "invalid_request")]
    [InlineData("DELETE", "/startup", null, null, 405, "invalid_request")]
    [InlineData("POST", "/login", "application/json", "{\"identifier\":", 400, "invalid_request")]
    [InlineData("POST", "/login", "application/json", "{\"identifier\":\"lea\"}", 400, "invalid_request")]
    [InlineData("POST", "/login", "application/json", "{\"identifier\":\"lea\",\"password\":null}", 400, "invalid_request")]
    [InlineData("POST", "/login", "application/json", "{\"identifier\":\"lea\",\"password\":12345678}", 400, "invalid_request")]
    [InlineData("POST", "/login", "text/plain", "{\"identifier\":\"lea\",\"password\":\"bienvenue\"}", 415, "invalid_request")]
    [InlineData("POST", "/login", "application/x-www-form-urlencoded", "identifier=lea", 415, "invalid_request")]
    public async Task Every_failure_has_the_error_body(string method, string path, string? contentType, string? body, int status, string error)
    {
        var content = body is null ? null : new StringContent(body, Encoding.UTF8, contentType!);

        var answer = await _backend.Anybody.SendAsync(new HttpMethod(method), path, content);

        Assert.Equal((status, error), ((int)answer.Status, answer.Error));
        Assert.NotEmpty(answer.Body.GetProperty("message").GetString()!);
    }

    [Theory]
    [InlineData("POST", "/login", "application/json; charset=inconnu", "{}", 415)]
    [InlineData("POST", "/reset?token=x", "application/json", "{}", 415)]
    [InlineData("GET", "/samples/timetable.ics", null, null, 404)]
    [InlineData("GET", "/samples/timetable.ics?resources=1&firstDate=0001-01-01&lastDate=0001-02-01", null, null, 404)]
    [InlineData("GET", "/api/calendar/events?from=9999-12-31&to=2025-03-12", null, null, 400)]
    [InlineData("POST", "/api/calendar/events", "application/json", "{$times,'recurrence':{'frequency':'DAILY','until':'0001-01-01'}}", 400)]
    [InlineData("POST", "/api/calendar/events", "application/json", "{$times,'annotation':{'energy_points':2147483647}}", 400)]
    public async Task Junk_is_refused_as_junk(string method, string path, string? contentType, string? body, int status)
    {
        var content = body is null ? null : new StringContent(body.Replace("$times", "'start':'2025-03-12','end':'2025-03-13'").Replace('\'', '"'));
        content?.Headers.ContentType = System.Net.Http.Headers.MediaTypeHeaderValue.Parse(contentType!);
        var caller = await _backend.SignInAsync("hugo");

        Assert.Equal(status, (int)(await caller.SendAsync(new HttpMethod(method), path, content)).Status);
    }

    [Fact]
    public async Task Unknown_account_meets_the_same_limit_as_a_known_one()
    {
        var statuses = new List<int>();
        for (var tries = 0; tries < 11; tries++)
            statuses.Add((int)(await _backend.Anybody.PostAsync("/login", new { identifier = "personne.ici", password = "bienvenue" })).Status);

        Assert.Equal([.. Enumerable.Repeat(401, 10), 429], statuses);
    }

    [Fact]
    public async Task Too_large_a_body_is_refused()
    {
        var answer = await _backend.Anybody.PostAsync("/login", new { identifier = new string('a', 1_100_000), password = "bienvenue" });

        Assert.Equal((HttpStatusCode.RequestEntityTooLarge, "too_large"), (answer.Status, answer.Error));
    }

    [Theory]
    [InlineData("localhost:PORT", HttpStatusCode.OK)]
    [InlineData("localhost", HttpStatusCode.BadRequest)]
    [InlineData("localhost.example.org:PORT", HttpStatusCode.BadRequest)]
    public async Task Only_requests_for_the_own_host_are_answered(string host, HttpStatusCode status)
    {
        using var request = new HttpRequestMessage(HttpMethod.Get, "/startup");
        request.Headers.Host = host.Replace("PORT", $"{new Uri(_backend.Address).Port}");

        Assert.Equal(status, (await _backend.Anybody.SendAsync(request)).Status);
    }

    internal sealed record Change(Optional<string?> Notes = default, Optional<int?> Place = default);

    [Theory]
    [InlineData("{}", "before", 1)]
    [InlineData("{\"notes\":null,\"place\":null}", null, null)]
    [InlineData("{\"notes\":\"\",\"place\":2}", "", 2)]
    public void Change_tells_missing_from_null(string body, string? notes, int? place)
    {
        var change = JsonSerializer.Deserialize<Change>(body, Json.Options)!;

        Assert.Equal((notes, place), (change.Notes.Or("before"), change.Place.Or(1)));
    }

    [Theory]
    [InlineData(0.00001, "0")]
    [InlineData(2.0 / 3, "0.667")]
    [InlineData(1e7, "10000000")]
    public void Numbers_have_no_exponent_and_three_decimals(double number, string text) =>
        Assert.Equal(text, JsonSerializer.Serialize(number, Json.Options));

    [Theory]
    [InlineData(null, null, 32)]
    [InlineData(10, 0, 10)]
    [InlineData(10, 30, 2)]
    [InlineData(1000, -5, 32)]
    [InlineData(10, 99, 0)]
    public async Task Page_counts_the_whole_list(int? limit, int? offset, int items)
    {
        var page = await _backend.ReadAsync(db => db.Accounts.OrderBy(account => account.Id).ToPageAsync(new(limit, offset), account => account.Id));

        Assert.Equal((items, 32), (page.Items.Count, page.Total));
    }

    [Fact]
    public async Task Rows_of_others_do_not_exist()
    {
        await using var backend = await TestBackend.StartAsync();
        var (ida, max) = (await backend.RegisterAsync("ida"), await backend.RegisterAsync("max"));
        await ida.PostAsync("/api/events", new { event_type = "TALK", data = new { }, occured_at = "2025-03-12T09:00:00Z" });

        await backend.ReadAsync(async db =>
        {
            var accounts = await db.Accounts.OrderBy(account => account.Id).ToListAsync();
            var row = await db.UsageEvents.GetAsync(new Caller(accounts[0], 0), 1);
            Assert.Equal("TALK", row.Type);
            return await Assert.ThrowsAsync<Failure>(() => db.UsageEvents.GetAsync(new Caller(accounts[1], 0), 1));
        });
    }
}
