using System.Net;
using Microsoft.Data.Sqlite;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.DependencyInjection;

namespace Tovin.Backend.Tests;

public class SignInTests(SampleBackend samples)
{
    [Theory]
    [InlineData("lea", "bienvenue", 200, null)]
    [InlineData(" LEA@Example.org ", "bienvenue", 200, null)]
    [InlineData("lea", "Bienvenue", 401, "invalid_credentials")]
    [InlineData("personne", "bienvenue", 401, "invalid_credentials")]
    public async Task Login_knows_pseudo_and_mail_address(string identifier, string password, int status, string? error)
    {
        var answer = await samples.Backend.Anybody.PostAsync("/login", new { identifier, password });

        Assert.Equal((status, error), ((int)answer.Status, answer.Error));
    }

    [Fact]
    public async Task Renewal_keeps_the_refresh_token_and_a_lapsed_access_token_is_refused()
    {
        await using var backend = await TestBackend.StartAsync();
        var caller = await backend.RegisterAsync("ida");
        backend.Time.Advance(TimeSpan.FromMinutes(16));
        Assert.Equal(HttpStatusCode.Unauthorized, (await caller.GetAsync("/api/me")).Status);

        var renewed = await backend.Anybody.PostAsync("/auth/refresh", new { refresh_token = caller.RefreshToken });

        Assert.Equal(caller.RefreshToken, renewed.Body.GetProperty("refresh_token").GetString());
        Assert.False(renewed.Body.TryGetProperty("user", out _));
        Assert.Equal(HttpStatusCode.OK, (await new TestCaller(backend.Address, renewed.Body).GetAsync("/api/me")).Status);

        backend.Time.Advance(TimeSpan.FromDays(91));
        Assert.Equal("refresh_revoked", (await backend.Anybody.PostAsync("/auth/refresh", new { refresh_token = caller.RefreshToken })).Error);
    }

    [Fact]
    public async Task Logout_ends_the_session_and_its_pushes_but_lets_the_access_token_run_out()
    {
        await using var backend = await TestBackend.StartAsync();
        var caller = await backend.RegisterAsync("ida");
        await caller.PostAsync("/api/push/devices/me", new { app_version = "1.0", device_id = "d1", fcm_token = "f1", locale = "fr-FR", platform = "android", timezone = "Europe/Paris" });
        Assert.True(await backend.ReadAsync(db => db.PushDevices.AnyAsync(device => device.Enabled)));

        Assert.Equal(HttpStatusCode.NoContent, (await backend.Anybody.PostAsync("/auth/logout", new { refresh_token = caller.RefreshToken })).Status);

        Assert.False(await backend.ReadAsync(db => db.PushDevices.AnyAsync(device => device.Enabled)));
        Assert.Equal(HttpStatusCode.Gone, (await backend.Anybody.PostAsync("/auth/refresh", new { refresh_token = caller.RefreshToken })).Status);
        Assert.Equal(HttpStatusCode.NoContent, (await caller.PostAsync("/api/push/devices/me/disable", new { device_id = "d1" })).Status);
        Assert.Equal(HttpStatusCode.NoContent, (await backend.Anybody.PostAsync("/api/push/devices/me/disable", new { device_id = "d1" })).Status);
    }

    [Fact]
    public async Task Ten_wrong_passwords_close_an_account_for_ten_minutes()
    {
        await using var backend = await TestBackend.StartAsync();
        await backend.RegisterAsync("ida");
        for (var tries = 0; tries < 10; tries++)
            Assert.Equal("invalid_credentials", (await backend.Anybody.PostAsync("/login", new { identifier = "ida", password = "falschfalsch" })).Error);

        Assert.Equal("too_many", (await backend.Anybody.PostAsync("/login", new { identifier = "ida", password = "motdepasse" })).Error);

        backend.Time.Advance(TimeSpan.FromMinutes(10));
        await backend.SignInAsync("ida", "motdepasse");
    }

    [Fact]
    public async Task Deleted_account_is_gone_at_once_comes_back_by_a_sign_in_and_is_erased_after_30_days()
    {
        await using var backend = await TestBackend.StartAsync();
        var caller = await backend.RegisterAsync("ida");
        await caller.DeleteAsync("/api/account");
        Assert.Equal(HttpStatusCode.Unauthorized, (await caller.GetAsync("/api/me")).Status);
        Assert.Equal(HttpStatusCode.Gone, (await backend.Anybody.PostAsync("/auth/refresh", new { refresh_token = caller.RefreshToken })).Status);

        backend.Time.Advance(TimeSpan.FromDays(29));
        caller = await backend.SignInAsync("ida", "motdepasse");
        Assert.True(caller.SignIn.GetProperty("account_recovered").GetBoolean());

        await caller.DeleteAsync("/api/account");
        backend.Time.Advance(TimeSpan.FromDays(31));
        await TestBackend.EventuallyAsync(() => backend.ReadAsync(async db => !await db.Accounts.IgnoreQueryFilters().AnyAsync()));
    }

    [Fact]
    public async Task Account_that_is_taken_back_while_others_are_erased_stays()
    {
        await using var backend = await TestBackend.StartAsync();
        var people = new[] { await backend.AddAccountAsync(), await backend.AddAccountAsync() };
        foreach (var person in people)
            await person.DeleteAsync("/api/account").OkAsync();
        await using var scope = backend.Services.CreateAsyncScope();
        var db = scope.ServiceProvider.GetRequiredService<Database>();
        var meanwhile = new Meanwhile(scope.ServiceProvider, () =>
            db.Accounts.IgnoreQueryFilters().Where(account => account.Id == people[1].Id).ExecuteUpdate(set => set.SetProperty(account => account.DeletedAt, (DateTime?)null)));

        await new AccountsFeature().CleanAsync(meanwhile, backend.Time.GetUtcNow().UtcDateTime.AddDays(31), TestContext.Current.CancellationToken);

        Assert.Equal([people[1].Id], await db.Accounts.IgnoreQueryFilters().Select(account => account.Id).ToListAsync(TestContext.Current.CancellationToken));
    }

    /// <summary>Everybody else saves in between. A stop half-way must not leave an account that can be opened, or that stays for ever.</summary>
    [Fact]
    public async Task Large_account_is_erased_in_pieces_and_cannot_come_back()
    {
        await using var backend = await TestBackend.StartAsync();
        var ida = await backend.RegisterAsync("ida");
        var now = backend.Time.GetUtcNow().UtcDateTime;
        await using var scope = backend.Services.CreateAsyncScope();
        var db = scope.ServiceProvider.GetRequiredService<Database>();
        await db.Database.ExecuteSqlAsync($"""
            WITH RECURSIVE Numbers(Number) AS (SELECT 1 UNION ALL SELECT Number + 1 FROM Numbers WHERE Number < 2500)
            INSERT INTO UsageEvents (Id, AccountId, Type, Data, OccurredAt) SELECT Number, {ida.Id}, 'TEST', '', {now} FROM Numbers;
            CREATE TRIGGER Cut BEFORE DELETE ON UsageEvents WHEN OLD.Id = 2500 BEGIN SELECT RAISE(ABORT, 'cut'); END;
            UPDATE Accounts SET DeletedAt = {now.AddDays(-31)}
            """, TestContext.Current.CancellationToken);
        Assert.Equal("invalid_credentials", (await SignInAsync()).Error); // also before anything is erased

        await Assert.ThrowsAsync<SqliteException>(CleanAsync);

        Assert.Equal(500, await db.UsageEvents.CountAsync(TestContext.Current.CancellationToken));
        Assert.Equal("invalid_credentials", (await SignInAsync()).Error);
        var next = await backend.RegisterAsync("ida");
        await db.Database.ExecuteSqlAsync($"DROP TRIGGER Cut", TestContext.Current.CancellationToken);
        await CleanAsync();
        Assert.Equal(0, await db.UsageEvents.CountAsync(TestContext.Current.CancellationToken));
        Assert.Equal([next.Id], await db.Accounts.IgnoreQueryFilters().Select(account => account.Id).ToListAsync(TestContext.Current.CancellationToken));

        Task<TestAnswer> SignInAsync() => backend.Anybody.PostAsync("/login", new { identifier = "ida", password = "motdepasse" });

        Task CleanAsync() => new AccountsFeature().CleanAsync(scope.ServiceProvider, now, TestContext.Current.CancellationToken);
    }

    [Theory]
    [InlineData("admin", 200, "demo")]
    [InlineData("lea", 403, null)]
    public async Task Demo_account_is_open_to_the_team(string caller, int status, string? pseudo)
    {
        var answer = await (await samples.Backend.SignInAsync(caller)).PostAsync("/api/demo/session");

        Assert.Equal(status, (int)answer.Status);
        Assert.Equal(pseudo, pseudo is null ? null : answer.Body.GetProperty("user").GetProperty("profile").GetProperty("pseudo").GetString());
    }

    /// <summary>Something happens while the first account is erased, whose files are asked for then.</summary>
    private sealed class Meanwhile(IServiceProvider services, Action happens) : IServiceProvider
    {
        public object? GetService(Type type)
        {
            if (type == typeof(MediaStore))
                happens();
            return services.GetService(type);
        }
    }
}
