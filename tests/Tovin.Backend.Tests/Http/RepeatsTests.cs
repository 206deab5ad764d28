using System.Net;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.Logging.Abstractions;

namespace Tovin.Backend.Tests;

/// <summary>Requests that are sent again under the same key, because their answer was lost.</summary>
public class RepeatsTests(PlainBackend plain)
{
    private readonly TestBackend _backend = plain.Backend;

    [Theory]
    [InlineData("/api/todo/lists")]
    [InlineData("/api/calendar/events")]
    [InlineData("/api/documents")]
    [InlineData("/api/ambiance-assets")]
    public async Task What_was_asked_for_is_done_once_and_for_each_account(string path)
    {
        var (ida, max) = (await _backend.AddAccountAsync(), await _backend.AddAccountAsync());

        var atOnce = await People.AtOnceAsync(() => ida.SendAsync(HttpMethod.Post, path, Body(path), "key"));
        var later = await ida.SendAsync(HttpMethod.Post, path, Body(path), "key");
        var other = await max.SendAsync(HttpMethod.Post, path, Body(path), "key");

        Assert.Equal(HttpStatusCode.OK, later.Status);
        Assert.All(atOnce, answer => Assert.Equal((later.Status, later.Text, later.Headers.ContentType), (answer.Status, answer.Text, answer.Headers.ContentType)));
        Assert.Equal(HttpStatusCode.OK, other.Status);
        Assert.NotEqual(later.Text, other.Text);
    }

    [Fact]
    public async Task Only_success_is_final()
    {
        var ida = await _backend.AddAccountAsync();
        var name = new { type = "text", name = "Plan", text_content = "Salle B12" };
        var path = $"/api/documents/{(await ida.PostAsync("/api/documents", name).OkAsync()).Number()}";

        Assert.Equal(HttpStatusCode.Conflict, (await ida.SendAsync(HttpMethod.Post, "/api/documents", name, "add")).Status);
        for (var tries = 0; tries < 2; tries++)
            Assert.Equal(HttpStatusCode.NoContent, (await ida.SendAsync(HttpMethod.Delete, path, key: "delete")).Status);
        Assert.Equal(HttpStatusCode.OK, (await ida.SendAsync(HttpMethod.Post, "/api/documents", name, "add")).Status);
    }

    [Fact]
    public async Task Answers_outlast_a_restart_and_end_after_a_week()
    {
        await using var former = await TestBackend.StartAsync();
        var ida = await former.AddAccountAsync();
        var answer = await AddAsync(ida);

        await using var backend = await former.RestartAsync();
        Assert.Equal(answer.Text, (await AddAsync(new(backend.Address, ida.SignIn))).Text);

        backend.Time.Advance(TimeSpan.FromDays(6));
        await AddAsync(await backend.AddAccountAsync());
        backend.Time.Advance(TimeSpan.FromDays(1.1));
        await TestBackend.EventuallyAsync(() => backend.ReadAsync(db => db.KeptAnswers.AllAsync(kept => kept.AccountId != ida.Id)));
        Assert.Equal(1, await backend.ReadAsync(db => db.KeptAnswers.CountAsync()));
    }

    /// <summary>A server that is killed between the two would do it again.</summary>
    [Theory]
    [InlineData("/api/todo/lists")]
    [InlineData("/api/ambiance-assets")]
    public async Task Neither_change_nor_answer_lasts_without_the_other(string path)
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { Log = NullLoggerProvider.Instance });
        var ida = await backend.AddAccountAsync();
        await backend.ReadAsync(db => db.Database.ExecuteSqlAsync($"CREATE TRIGGER Cut BEFORE INSERT ON KeptAnswers BEGIN SELECT RAISE(ABORT, 'cut'); END"));

        Assert.Equal(HttpStatusCode.InternalServerError, (await ida.SendAsync(HttpMethod.Post, path, Body(path), "key")).Status);
        Assert.Equal((0, 0), await backend.ReadAsync(async db => (await db.TodoLists.CountAsync(), await db.AmbianceAssets.CountAsync())));
    }

    private static Task<TestAnswer> AddAsync(TestCaller caller) => caller.SendAsync(HttpMethod.Post, "/api/todo/lists", Body("/api/todo/lists"), "key");

    private static object Body(string path) => path switch
    {
        "/api/todo/lists" => new { title = "Courses", description = new string('é', 20_000) }, // whose answer is a large one
        "/api/calendar/events" => new { title = "Cours", start = "2025-03-12T09:00:00Z", end = "2025-03-12T10:00:00Z" },
        "/api/documents" => Upload.Form("%PDF-1.4"u8.ToArray(), "plan.pdf", "application/pdf", ("name", "Plan"), ("type", "file")),
        _ => Upload.Form(Upload.Sample("lac-au-soir.jpg"), "lac.jpg", "image/jpeg", ("kind", "image_static")),
    };
}
