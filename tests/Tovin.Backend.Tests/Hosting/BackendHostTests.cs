using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend.Tests;

public class BackendHostTests
{
    [Fact]
    public async Task Second_start_is_refused_and_names_the_first_until_it_stops()
    {
        await using var first = await TestBackend.StartAsync();

        var refusal = await Assert.ThrowsAsync<BackendInUseException>(() => TestBackend.StartAsync(settings => settings with { DataFolder = first.Folder }));

        Assert.Equal(first.Address, refusal.address);
    }

    [Fact]
    public async Task Folder_that_is_held_for_a_moment_is_not_refused()
    {
        var folder = Directory.CreateTempSubdirectory("tovin-").FullName;
        var holder = new FileStream(Path.Combine(folder, "server.lock"), FileMode.Create, FileAccess.ReadWrite, FileShare.None);

        var starting = TestBackend.StartAsync(settings => settings with { DataFolder = folder });
        await Task.Delay(TimeSpan.FromMilliseconds(200), TimeProvider.System, TestContext.Current.CancellationToken);
        await holder.DisposeAsync();

        await using var backend = await starting;
        Assert.Equal(System.Net.HttpStatusCode.OK, (await backend.Anybody.GetAsync("/startup")).Status);
    }

    [Fact]
    public async Task Taken_port_gives_the_next_free_one()
    {
        await using var first = await TestBackend.StartAsync();

        await using var second = await TestBackend.StartAsync(settings => settings with { Address = first.Address });

        Assert.True(new Uri(second.Address).Port > new Uri(first.Address).Port);
        Assert.Equal(System.Net.HttpStatusCode.OK, (await second.Anybody.GetAsync("/startup")).Status);
    }

    [Fact]
    public async Task Crowd_of_writers_behind_a_slow_one_holds_up_no_reader_and_all_succeed()
    {
        await using var backend = await TestBackend.StartAsync();
        var caller = await backend.AddAccountAsync();

        var writes = await backend.ReadAsync(async db =>
        {
            await using var slow = await db.Database.BeginTransactionAsync();
            var waiting = Task.WhenAll(Enumerable.Range(0, 300).Select(number => number % 2 == 0
                ? caller.PatchAsync("/api/reflective/prefs", new { warmth = 10 })
                : caller.PostAsync("/api/events", new { event_type = "WIDGET_OPENED", data = new { }, occured_at = "2025-03-12T09:00:00Z" })));
            for (var reads = 0; reads < 20; reads++)
                await caller.GetAsync("/api/me").OkAsync();
            return waiting;
        });

        Assert.All(await writes, answer => Assert.True((int)answer.Status < 300, answer.Text));
        Assert.Equal(150, await backend.ReadAsync(db => db.UsageEvents.CountAsync()));
    }
}
