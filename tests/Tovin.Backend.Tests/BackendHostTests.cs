using Microsoft.Data.Sqlite;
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
    public async Task Taken_port_gives_the_next_free_one()
    {
        await using var first = await TestBackend.StartAsync();

        await using var second = await TestBackend.StartAsync(settings => settings with { Address = first.Address });

        Assert.True(new Uri(second.Address).Port > new Uri(first.Address).Port);
        Assert.Equal(System.Net.HttpStatusCode.OK, (await second.Anybody.GetAsync("/startup")).Status);
    }

    [Fact]
    public async Task Older_database_gets_what_is_missing_and_keeps_its_rows()
    {
        var folder = Directory.CreateTempSubdirectory("tovin-").FullName;
        await using (var host = await BackendHost.StartAsync(new() { DataFolder = folder, Address = "http://127.0.0.1:0" }, TestContext.Current.CancellationToken))
            await host.StopAsync(TestContext.Current.CancellationToken);
        Execute(folder, """
            DROP TABLE UsageEvents;
            DROP INDEX IX_Accounts_GoogleId;
            ALTER TABLE Accounts DROP COLUMN GoogleId;
            ALTER TABLE Accounts DROP COLUMN PauseRemindersPerDay;
            ALTER TABLE Accounts DROP COLUMN CampusIds;
            PRAGMA user_version = 1;
            """);

        await using var updated = await TestBackend.StartAsync(settings => settings with { DataFolder = folder });

        var lea = await updated.SignInAsync("lea");
        var user = lea.SignIn.GetProperty("user");
        Assert.Equal("Moreau", user.GetProperty("profile").GetProperty("lastname").GetString());
        Assert.Equal(3, user.GetProperty("energy_settings").GetProperty("pause_reminders_per_day").GetInt32());
        Assert.Equal(0, user.GetProperty("establishment").GetProperty("campuses_selected").GetArrayLength());
        await lea.PostAsync("/api/events", new { event_type = "TALK", data = new { value = "Open" }, occured_at = "2025-03-12T09:00:00.1234567Z" });
        Assert.Equal(1, await updated.ReadAsync(db => db.UsageEvents.CountAsync()));
    }

    [Fact]
    public async Task Many_calls_at_once_all_succeed()
    {
        await using var backend = await TestBackend.StartAsync();
        var caller = await backend.RegisterAsync("zoe");

        var answers = await Task.WhenAll(Enumerable.Range(0, 200).Select(number => number % 2 == 0
            ? caller.GetAsync("/api/me")
            : caller.PostAsync("/api/events", new { event_type = "WIDGET_OPENED", data = new { }, occured_at = "2025-03-12T09:00:00Z" })));

        Assert.All(answers, answer => Assert.True((int)answer.Status < 300, answer.Text));
        Assert.Equal(100, await backend.ReadAsync(db => db.UsageEvents.CountAsync()));
    }

    private static void Execute(string folder, string sql)
    {
        using var connection = new SqliteConnection($"Data Source={Path.Combine(folder, "tovin.db")};Pooling=False");
        connection.Open();
        using var command = connection.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }
}
