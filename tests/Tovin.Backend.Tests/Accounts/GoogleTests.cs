using System.Security.Cryptography;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Logging;
using Microsoft.IdentityModel.JsonWebTokens;
using Microsoft.IdentityModel.Tokens;

namespace Tovin.Backend.Tests;

/// <summary>Signs in with tokens of a stand-in provider on this computer.</summary>
public sealed class GoogleTests : IAsyncLifetime
{
    private const string ClientId = "tovin-client";
    private readonly RsaSecurityKey _key = new(RSA.Create(2048)) { KeyId = "k1" };
    private readonly WebApplication _provider = CreateProvider();
    private TestBackend _backend = null!;
    private string _issuer = "";

    public async ValueTask InitializeAsync()
    {
        _provider.Urls.Add("http://127.0.0.1:0");
        _provider.MapGet("/discovery", () => Results.Json(new { issuer = _issuer, jwks_uri = _issuer + "/keys" }));
        _provider.MapGet("/keys", () =>
        {
            var key = JsonWebKeyConverter.ConvertFromRSASecurityKey(new RsaSecurityKey(_key.Rsa.ExportParameters(false)) { KeyId = "k1" });
            return Results.Json(new { keys = new[] { new { kty = key.Kty, kid = key.Kid, use = "sig", n = key.N, e = key.E } } });
        });
        await _provider.StartAsync(TestContext.Current.CancellationToken);
        _issuer = _provider.Urls.First();
        _backend = await TestBackend.StartAsync(settings => settings with { GoogleClientId = ClientId, GoogleDiscoveryAddress = _issuer + "/discovery" });
    }

    public async ValueTask DisposeAsync()
    {
        await _backend.DisposeAsync();
        await _provider.DisposeAsync();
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
        var token = fault == "no token" ? "x" : Token(
            audience: fault == "audience" ? "another" : ClientId,
            issuer: fault == "issuer" ? "https://another.example.org" : _issuer,
            minutes: fault == "end" ? -1 : 10,
            key: fault == "key" ? new(RSA.Create(2048)) { KeyId = "k1" } : _key,
            isMailChecked: fault != "mail");

        Assert.Equal(status, (int)(await _backend.Anybody.PostAsync("/auth/google", new { id_token = token })).Status);
    }

    [Fact]
    public async Task New_person_gets_an_account_and_keeps_it()
    {
        var first = (await _backend.Anybody.PostAsync("/auth/google", new { id_token = Token() })).Body;
        var again = (await _backend.Anybody.PostAsync("/auth/google", new { id_token = Token(mail: "moved@example.org") })).Body;

        Assert.True(first.GetProperty("new_account").GetBoolean());
        Assert.False(again.GetProperty("new_account").GetBoolean());
        Assert.Equal("ida@example.org", again.GetProperty("user").GetProperty("email").GetString());
    }

    [Fact]
    public async Task Password_of_whoever_registered_a_foreign_address_does_not_open_the_owners_account()
    {
        await _backend.Anybody.PostAsync("/register", new { pseudo = "thief", email = "ida@example.org", password = "motdepasse" });

        Assert.Equal(200, (int)(await _backend.Anybody.PostAsync("/auth/google", new { id_token = Token() })).Status);

        Assert.Equal("invalid_credentials", (await _backend.Anybody.PostAsync("/login", new { identifier = "thief", password = "motdepasse" })).Error);
    }

    private static WebApplication CreateProvider()
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        return builder.Build();
    }

    private string Token(
        string audience = ClientId, string? issuer = null, int minutes = 10, RsaSecurityKey? key = null, bool isMailChecked = true, string mail = "ida@example.org")
    {
        var end = _backend.Time.GetUtcNow().UtcDateTime.AddMinutes(minutes);
        return new JsonWebTokenHandler { SetDefaultTimesOnTokenCreation = false }.CreateToken(new SecurityTokenDescriptor
        {
            Audience = audience,
            Issuer = issuer ?? _issuer,
            Expires = end,
            SigningCredentials = new(key ?? _key, SecurityAlgorithms.RsaSha256),
            Claims = new Dictionary<string, object> { ["sub"] = "g-1", ["email"] = mail, ["email_verified"] = isMailChecked, ["given_name"] = "Ida" },
        });
    }
}
