namespace Tovin.Backend.Tests;

/// <summary>Signs in with tokens of a stand-in provider on this computer.</summary>
public sealed class GoogleTests : IAsyncLifetime
{
    private StandInGoogle _google = null!;
    private TestBackend _backend = null!;

    public async ValueTask InitializeAsync()
    {
        _google = await StandInGoogle.StartAsync();
        _backend = await TestBackend.StartAsync(settings => settings with { GoogleClientId = StandInGoogle.ClientId, GoogleDiscoveryAddress = _google.discoveryAddress });
        _google.time = _backend.Time;
    }

    public async ValueTask DisposeAsync()
    {
        await _backend.DisposeAsync();
        await _google.DisposeAsync();
    }

    [Theory]
    [InlineData("good", 200)]
    [InlineData("audience", 401)]
    [InlineData("issuer", 401)]
    [InlineData("end", 401)]
    [InlineData("key", 401)]
    [InlineData("mail", 401)]
    [InlineData("no token", 401)]
    public async Task Token_must_be_right_in_every_part(string fault, int status)
    {
        var token = fault == "no token" ? "x" : _google.CreateToken(
            audience: fault == "audience" ? "another" : StandInGoogle.ClientId,
            issuer: fault == "issuer" ? "https://another.example.org" : null,
            minutes: fault == "end" ? -1 : 10,
            isForged: fault == "key",
            isMailChecked: fault != "mail");

        Assert.Equal(status, (int)(await _backend.Anybody.PostAsync("/auth/google", new { id_token = token })).Status);
    }

    [Fact]
    public async Task New_person_gets_an_account_and_keeps_it()
    {
        var first = (await _backend.Anybody.PostAsync("/auth/google", new { id_token = _google.CreateToken() })).Body;
        var again = (await _backend.Anybody.PostAsync("/auth/google", new { id_token = _google.CreateToken(mail: "moved@example.org") })).Body;

        Assert.True(first.GetProperty("new_account").GetBoolean());
        Assert.False(again.GetProperty("new_account").GetBoolean());
        Assert.Equal("ida@example.org", again.GetProperty("user").GetProperty("email").GetString());
    }

    [Fact]
    public async Task People_of_one_first_name_who_come_at_once_get_an_account_each()
    {
        var answers = await Task.WhenAll(Enumerable.Range(0, 12).Select(number => SignInAsync(number % 6))); // each of them twice

        Assert.Equal(6, answers.DistinctBy(caller => caller.Id).Count());
    }

    [Fact]
    public async Task Password_of_whoever_registered_a_foreign_address_does_not_open_the_owners_account()
    {
        await _backend.Anybody.PostAsync("/register", new { pseudo = "thief", email = "ida@example.org", password = "motdepasse" });

        Assert.Equal(200, (int)(await _backend.Anybody.PostAsync("/auth/google", new { id_token = _google.CreateToken() })).Status);

        Assert.Equal("invalid_credentials", (await _backend.Anybody.PostAsync("/login", new { identifier = "thief", password = "motdepasse" })).Error);
    }

    private async Task<TestCaller> SignInAsync(int person)
    {
        var token = _google.CreateToken(mail: $"ida{person}@example.org", person: $"g-{person}");
        return new(_backend.Address, await _backend.Anybody.PostAsync("/auth/google", new { id_token = token }).OkAsync());
    }
}
