/*
 * Runs a small web server on the loopback address that plays the sign-in provider's part in a code
 * flow with PKCE. A client reads the discovery document, sends the browser to /ask, and trades the
 * code it gets back for an id token at /token. Ask keeps the query it received, and GiveToken
 * checks the exchange against it, so the visit must come before the trade. CreateToken can also be
 * called directly, to get tokens that are wrong in one chosen respect.
 */
using System.Buffers.Text;
using System.Security.Cryptography;
using System.Text;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Http;
using Microsoft.Extensions.Logging;
using Microsoft.IdentityModel.JsonWebTokens;
using Microsoft.IdentityModel.Tokens;

namespace Tovin.Backend.Tests;

/// <summary>Stands in for Google on this computer: its page in the browser, its tokens and its keys.</summary>
sealed class StandInGoogle : IAsyncDisposable
{
    public const string ClientId = "tovin-client";

    private readonly WebApplication _app;
    /// <summary>
    /// Signs the good tokens; GetKeys publishes its public half under the same key id.
    /// </summary>
    private readonly RsaSecurityKey _key = new(RSA.Create(2048)) { KeyId = "k1" };
    /// <summary>
    /// Holds only the latest visit to /ask, as each new one overwrites it.
    /// </summary>
    private IQueryCollection? _question;

    private StandInGoogle(WebApplication app) => _app = app;

    /// <summary>
    /// Token expiry counts from this clock, so a test that moves its own time must set it here too.
    /// </summary>
    public TimeProvider time { get; set; } = TimeProvider.System;

    /// <summary>The person at the browser says no.</summary>
    public bool refuses { get; set; }

    /// <summary>
    /// Has the real port only once the server has started; until then it still ends in port 0.
    /// </summary>
    public string address => _app.Urls.First();

    public string discoveryAddress => address + "/discovery";

    public static async Task<StandInGoogle> StartAsync()
    {
        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.ClearProviders();
        var google = new StandInGoogle(builder.Build());
        // Port 0 lets the system pick a free one, so several instances can run side by side.
        google._app.Urls.Add("http://127.0.0.1:0");
        google._app.MapGet("/discovery", () => Results.Json(new
        {
            issuer = google.address,
            authorization_endpoint = google.address + "/ask",
            token_endpoint = google.address + "/token",
            jwks_uri = google.address + "/keys",
        }));
        google._app.MapGet("/keys", google.GetKeys);
        google._app.MapGet("/ask", google.Ask);
        google._app.MapPost("/token", google.GiveToken);
        await google._app.StartAsync();
        return google;
    }

    /// <summary>
    /// The defaults make a valid token and each argument spoils one thing; negative minutes give
    /// one that has expired. A forged token carries the published key id but another key's
    /// signature, so only checking the signature reveals it. Default times are off because the
    /// handler would take them from the real clock, not from the one set here.
    /// </summary>
    public string CreateToken(
        string audience = ClientId, string? issuer = null, int minutes = 10, bool isForged = false, bool isMailChecked = true, string mail = "ida@example.org", string person = "g-1") =>
        new JsonWebTokenHandler { SetDefaultTimesOnTokenCreation = false }.CreateToken(new SecurityTokenDescriptor
        {
            Audience = audience,
            Issuer = issuer ?? address,
            Expires = time.GetUtcNow().UtcDateTime.AddMinutes(minutes),
            SigningCredentials = new(isForged ? new RsaSecurityKey(RSA.Create(2048)) { KeyId = "k1" } : _key, SecurityAlgorithms.RsaSha256),
            Claims = new Dictionary<string, object> { ["sub"] = person, ["email"] = mail, ["email_verified"] = isMailChecked, ["given_name"] = "Ida" },
        });

    public ValueTask DisposeAsync() => _app.DisposeAsync();

    private IResult GetKeys()
    {
        // Passing false exports the modulus and exponent without the private part.
        var key = JsonWebKeyConverter.ConvertFromRSASecurityKey(new RsaSecurityKey(_key.Rsa.ExportParameters(false)) { KeyId = "k1" });
        return Results.Json(new { keys = new[] { new { kty = key.Kty, kid = key.Kid, use = "sig", n = key.N, e = key.E } } });
    }

    private IResult Ask(HttpRequest request)
    {
        _question = request.Query;
        var isRight = _question["client_id"] == ClientId && _question["response_type"] == "code" && _question["code_challenge_method"] == "S256";
        return isRight
            ? Results.Redirect($"{_question["redirect_uri"]}?state={_question["state"]}&{(refuses ? "error=access_denied" : "code=c-1")}")
            : Results.BadRequest();
    }

    /// <summary>Only whoever asked the question knows the text behind its challenge.</summary>
    private async Task<IResult> GiveToken(HttpRequest request)
    {
        var form = await request.ReadFormAsync();
        // An S256 challenge is the unpadded base64url form of the SHA-256 hash of the verifier.
        var challenge = Base64Url.EncodeToString(SHA256.HashData(Encoding.ASCII.GetBytes(form["code_verifier"].ToString())));
        var isRight = form["code"] == "c-1" && form["client_id"] == ClientId && form["redirect_uri"] == _question!["redirect_uri"] && challenge == _question["code_challenge"];
        return isRight ? Results.Json(new { id_token = CreateToken() }) : Results.BadRequest(new { error = "invalid_grant" });
    }
}
