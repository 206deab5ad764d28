using Microsoft.Extensions.Logging;
using Microsoft.IdentityModel.JsonWebTokens;
using Microsoft.IdentityModel.Protocols;
using Microsoft.IdentityModel.Protocols.OpenIdConnect;
using Microsoft.IdentityModel.Tokens;

namespace Tovin.Backend;

/// <summary>A person as Google vouches for them.</summary>
sealed record GooglePerson(string Id, string Email, string FirstName, string LastName);

/// <summary>Checks Google's identity tokens against the keys that Google publishes.</summary>
sealed class GoogleTokens(BackendSettings settings, ILogger<GoogleTokens> logger)
{
    private readonly Lazy<ConfigurationManager<OpenIdConnectConfiguration>> _provider = new(() => new(
        settings.GoogleDiscoveryAddress,
        new OpenIdConnectConfigurationRetriever(),
        new HttpDocumentRetriever { RequireHttps = !new Uri(settings.GoogleDiscoveryAddress).IsLoopback }));

    public static Failure Disabled() => new(503, "social_disabled", "Cette connexion n’est pas disponible.");

    public async Task<GooglePerson> ReadAsync(string idToken)
    {
        if (settings.GoogleClientId == "")
            throw Disabled();
        await CheckProviderAsync();
        var result = await new JsonWebTokenHandler().ValidateTokenAsync(idToken, new TokenValidationParameters
        {
            ConfigurationManager = _provider.Value,
            ValidAudience = settings.GoogleClientId,
            ValidAlgorithms = [SecurityAlgorithms.RsaSha256],
            LifetimeValidator = (_, end, _, _) => end > settings.Time.GetUtcNow().UtcDateTime,
        });
        if (!result.IsValid)
        {
            logger.LogWarning("An identity token was refused: {Reason}", result.Exception.GetType().Name);
            throw Refused();
        }
        var claims = new Dictionary<string, object>(result.Claims);
        return claims.GetValueOrDefault("email_verified") is true && Text("email") != ""
            ? new(Text("sub"), Account.Key(Text("email")), Text("given_name"), Text("family_name"))
            : throw Refused();

        string Text(string claim) => claims.GetValueOrDefault(claim) as string ?? "";
    }

    /// <summary>Without its keys no token can be checked, which says nothing against the token.</summary>
    private async Task CheckProviderAsync()
    {
        try
        {
            await _provider.Value.GetConfigurationAsync(CancellationToken.None);
        }
        catch (InvalidOperationException)
        {
            throw Failure.Unavailable("Google ne répond pas. Réessaie un peu plus tard.");
        }
    }

    private static Failure Refused() => new(401, "invalid_credentials", "Google n’a pas confirmé cette connexion.");
}
