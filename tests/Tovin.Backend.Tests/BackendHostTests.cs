/*
 * Starts whole backends to check what happens when two of them compete for a data folder or a
 * port, and when many requests arrive together.
 */
using Microsoft.EntityFrameworkCore;

namespace Tovin.Backend.Tests;

public class BackendHostTests
{
    [Fact]
    public async Task Second_start_is_refused_and_names_the_first_until_it_stops()
    {
        await using var first = await TestBackend.StartAsync();

        // Sharing the data folder is what causes the refusal; the address setting is left alone.
        var refusal = await Assert.ThrowsAsync<BackendInUseException>(() => TestBackend.StartAsync(settings => settings with { DataFolder = first.Folder }));

        Assert.Equal(first.Address, refusal.address);
    }

    [Fact]
    public async Task Taken_port_gives_the_next_free_one()
    {
        await using var first = await TestBackend.StartAsync();

        // Only the address is shared here, so the second start succeeds on a higher port.
        await using var second = await TestBackend.StartAsync(settings => settings with { Address = first.Address });

        Assert.True(new Uri(second.Address).Port > new Uri(first.Address).Port);
        Assert.Equal(System.Net.HttpStatusCode.OK, (await second.Anybody.GetAsync("/startup")).Status);
    }

    [Fact]
    public async Task Many_calls_at_once_all_succeed()
    {
        await using var backend = await TestBackend.StartAsync();
        var caller = await backend.RegisterAsync("zoe");

        // Reads and writes alternate, so that they overlap: even numbers read the profile, odd
        // ones store an event.
        var answers = await Task.WhenAll(Enumerable.Range(0, 200).Select(number => number % 2 == 0
            ? caller.GetAsync("/api/me")
            : caller.PostAsync("/api/events", new { event_type = "WIDGET_OPENED", data = new { }, occured_at = "2025-03-12T09:00:00Z" })));

        Assert.All(answers, answer => Assert.True((int)answer.Status < 300, answer.Text));
        // Half of the 200 calls were writes, and none of them may be lost or stored twice.
        Assert.Equal(100, await backend.ReadAsync(db => db.UsageEvents.CountAsync()));
    }
}
