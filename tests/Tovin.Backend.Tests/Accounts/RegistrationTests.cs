using System.Net;
using Microsoft.EntityFrameworkCore;
using Microsoft.Extensions.Logging.Abstractions;

namespace Tovin.Backend.Tests;

public class RegistrationTests
{
    [Fact]
    public async Task From_the_registration_to_a_new_password()
    {
        await using var backend = await TestBackend.StartAsync();
        var anybody = backend.Anybody;
        Assert.Equal(HttpStatusCode.NoContent, (await anybody.PostAsync("/register", new { pseudo = " Zoé ", email = "Zoe@Example.org", password = "motdepasse" })).Status);
        Assert.Equal("email_not_verified", (await anybody.PostAsync("/login", new { identifier = "zoé", password = "motdepasse" })).Error);

        Assert.Equal(HttpStatusCode.OK, (await anybody.GetAsync(backend.LastLink())).Status);
        var first = await backend.SignInAsync("ZOÉ", "motdepasse");
        Assert.True(first.SignIn.GetProperty("first_login").GetBoolean());
        Assert.False((await backend.SignInAsync("zoé", "motdepasse")).SignIn.GetProperty("first_login").GetBoolean());

        Assert.Equal(HttpStatusCode.NoContent, (await anybody.PostAsync("/auth/forgot", new { identifier = "zoe@example.org" })).Status);
        var link = backend.LastLink();
        Assert.Contains("<form", (await anybody.GetAsync(link)).Text);
        Assert.Equal(HttpStatusCode.BadRequest, (await anybody.PostAsync(link, Form("court"))).Status);
        Assert.All(await People.AtOnceAsync(() => anybody.PostAsync(link, Form("nouveau mot"))), answer => Assert.Equal(HttpStatusCode.OK, answer.Status));
        Assert.Equal(HttpStatusCode.NotFound, (await anybody.PostAsync(link, Form("encore un mot"))).Status);

        Assert.Equal(HttpStatusCode.Unauthorized, (await first.GetAsync("/api/me")).Status);
        await backend.SignInAsync("zoé", "nouveau mot");
    }

    [Theory]
    [InlineData("LEA", "neu@example.org", "motdepasse", 409, "pseudo_taken")]
    [InlineData("neu", "LEA@example.org", "motdepasse", 409, "email_taken")]
    [InlineData("neu", "neu@example.org", "court", 400, "weak_password")]
    [InlineData("  ", "neu@example.org", "motdepasse", 400, "invalid_request")]
    [InlineData("neu", "neu", "motdepasse", 400, "invalid_request")]
    public async Task Registration_that_cannot_be(string pseudo, string email, string password, int status, string error)
    {
        await using var backend = await TestBackend.StartAsync();
        await backend.RegisterAsync("lea");

        var answer = await backend.Anybody.PostAsync("/register", new { pseudo, email, password });

        Assert.Equal((status, error), ((int)answer.Status, answer.Error));
    }

    /// <summary>The answer to the first time was lost. Only whoever knows the password learns that the account waits.</summary>
    [Theory]
    [InlineData("ida", "motdepasse", false, 204, null)]
    [InlineData("IDA ", "motdepasse", false, 204, null)]
    [InlineData("ida", "autre mot", false, 409, "email_taken")]
    [InlineData("max", "motdepasse", false, 409, "email_taken")]
    [InlineData("ida", "motdepasse", true, 409, "email_taken")]
    public async Task Registration_that_is_sent_again(string pseudo, string password, bool isConfirmed, int status, string? error)
    {
        await using var backend = await TestBackend.StartAsync();
        await backend.Anybody.PostAsync("/register", new { pseudo = "ida", email = "ida@example.org", password = "motdepasse" });
        var first = backend.LastLink();
        if (isConfirmed)
            await backend.Anybody.GetAsync(first);

        var answer = await backend.Anybody.PostAsync("/register", new { pseudo, email = "Ida@example.org", password });

        Assert.Equal((status, error, status == 204), ((int)answer.Status, answer.Error, backend.LastLink() != first));
        Assert.Equal(1, await backend.ReadAsync(db => db.Accounts.CountAsync()));
    }

    [Fact]
    public async Task Registration_and_activation_that_come_several_times_at_once_all_succeed()
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { SampleData = true });
        var before = await backend.ReadAsync(db => db.Accounts.CountAsync());

        await People.AtOnceAsync(() => backend.Anybody.PostAsync("/register", new { pseudo = "ida", email = "ida@example.org", password = "motdepasse" }).OkAsync());
        await People.AtOnceAsync(() => backend.Anybody.PostAsync("/api/activate", new { token = "INVITATION", password = "motdepasse" }).OkAsync());

        Assert.Equal(before + 2, await backend.ReadAsync(db => db.Accounts.CountAsync()));
    }

    [Fact]
    public async Task Mails_stop_after_three_without_telling()
    {
        await using var backend = await TestBackend.StartAsync();
        await backend.RegisterAsync("ida");
        var outbox = Path.Combine(backend.Folder, "outbox");

        foreach (var identifier in new[] { "ida", "personne", "ida", "ida", "ida" })
            Assert.Equal(HttpStatusCode.NoContent, (await backend.Anybody.PostAsync("/auth/forgot", new { identifier })).Status);

        Assert.Equal(3, Directory.GetFiles(outbox).Length);
    }

    [Fact]
    public async Task Invitation_makes_one_account()
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { SampleData = true });
        var anybody = backend.Anybody;
        Assert.Equal("Manon", (await anybody.GetAsync("/api/activate?token=INVITATION")).Body.GetProperty("firstname").GetString());
        Assert.Equal("weak_password", (await anybody.PostAsync("/api/activate", new { token = "INVITATION", password = "court" })).Error);

        var answer = await anybody.PostAsync("/api/activate", new { token = "INVITATION", password = "motdepasse", lastname = "Delorme-Petit" });

        var profile = answer.Body.GetProperty("user").GetProperty("profile");
        Assert.Equal(("Manon", "Delorme-Petit"), (profile.GetProperty("pseudo").GetString(), profile.GetProperty("lastname").GetString()));
        Assert.True(answer.Body.GetProperty("first_login").GetBoolean());
        Assert.Equal(HttpStatusCode.NotFound, (await anybody.GetAsync("/api/activate?token=INVITATION")).Status);

        // Its answer was lost.
        Assert.Equal("not_found", (await anybody.PostAsync("/api/activate", new { token = "INVITATION", password = "autre mot" })).Error);
        var again = await anybody.PostAsync("/api/activate", new { token = "INVITATION", password = "motdepasse" }).OkAsync();
        Assert.Equal(answer.Body.GetProperty("user").Number(), again.GetProperty("user").Number());
        Assert.True(again.GetProperty("first_login").GetBoolean());
    }

    /// <summary>Somebody who knows the former password must not stay in.</summary>
    [Fact]
    public async Task New_password_comes_with_the_end_of_all_sessions_or_not_at_all()
    {
        await using var backend = await TestBackend.StartAsync(settings => settings with { Log = NullLoggerProvider.Instance });
        await backend.RegisterAsync("ida");
        await backend.Anybody.PostAsync("/auth/forgot", new { identifier = "ida" });
        await backend.ReadAsync(db => db.Database.ExecuteSqlAsync($"CREATE TRIGGER Cut BEFORE DELETE ON Sessions BEGIN SELECT RAISE(ABORT, 'cut'); END"));

        Assert.Equal(HttpStatusCode.InternalServerError, (await backend.Anybody.PostAsync(backend.LastLink(), Form("nouveau mot"))).Status);

        await backend.SignInAsync("ida", "motdepasse");
    }

    private static FormUrlEncodedContent Form(string password) => new([new("password", password)]);
}
