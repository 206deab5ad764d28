/*
 * Signs the user in at Google with OAuth's authorization code flow and PKCE, through the browser
 * and a short-lived HTTP listener on the loopback address. SignInAsync lets one attempt run at a
 * time, limits its duration and turns the expected failures into error codes. AskAsync reads
 * Google's endpoints, starts listening, opens the browser, waits for the call with the right state
 * and trades its code for an identity token. The browser gets its page last, when the outcome is
 * known.
 */
using System.Buffers.Text;
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;

namespace Tovin.Accounts;

/// <summary>How the sign-in at Google ended.</summary>
public readonly record struct GoogleSignInResult(bool ok, string? idToken = null, string? errorCode = null)
{
    public static GoogleSignInResult Error(string code) => new(false, errorCode: code);
}

/// <summary>
/// Has Google vouch for the user. The browser asks, and comes back to a port of this computer with a code that
/// nobody but this program can change into an identity token.
/// </summary>
public sealed class GoogleSignInClient
{
    /// <summary>
    /// Covers the whole attempt, from the first request to the exchange, while the 30 seconds of
    /// Http bound each single request within it.
    /// </summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(5);
    private static readonly HttpClient Http = new() { Timeout = TimeSpan.FromSeconds(30) };

    private bool _isWaiting;

    public async Task<GoogleSignInResult> SignInAsync(CancellationToken cancellation)
    {
        if (Settings.googleClientId == "")
            return GoogleSignInResult.Error("config_missing");
        if (_isWaiting)
            return GoogleSignInResult.Error("already_in_progress");
        _isWaiting = true;
        using var limit = new CancellationTokenSource(Patience, Clock.provider);
        using var either = CancellationTokenSource.CreateLinkedTokenSource(limit.Token, cancellation);
        try
        {
            return await AskAsync(either.Token);
        }
        catch (Exception) when (either.IsCancellationRequested)
        {
            // Once the token is cancelled, an exception of whatever type ends here, as an aborted
            // listener may throw more than one. The caller's cancellation goes before the time
            // limit when both have come.
            return GoogleSignInResult.Error(cancellation.IsCancellationRequested ? "cancelled" : "timeout");
        }
        catch (Exception error) when (error is HttpRequestException or HttpListenerException or OperationCanceledException or FormatException)
        {
            // The token is not cancelled here, so an OperationCanceledException has another cause,
            // such as the timeout of Http.
            AppLog.Warning("[GoogleSignInClient] Google cannot be asked", error);
            return GoogleSignInResult.Error("bridge_error");
        }
        finally
        {
            _isWaiting = false;
        }
    }

    private static async Task<GoogleSignInResult> AskAsync(CancellationToken cancellation)
    {
        var google = JSON.Deserialize(await Http.GetStringAsync(Settings.googleDiscoveryAddress, cancellation)) as Dictionary<string, object?>;
        // Listening starts before the browser opens, so that its answer finds an open port. The
        // exchange must repeat this same address as redirect_uri.
        using var listener = Listen(out var back);
        // GetContextAsync takes no token, so aborting the listener is what ends the wait.
        using var end = cancellation.Register(listener.Abort);
        // The state travels through the browser and must come back. The verifier stays here until
        // the exchange; only its SHA-256 hash goes into the address. Each is 32 random bytes, thus
        // 43 characters in Base64Url, the least that PKCE allows for a verifier.
        var (state, verifier) = (AppleSignInClient.GenerateNonce(), AppleSignInClient.GenerateNonce());
        var question = await Form(
            ("client_id", Settings.googleClientId),
            ("redirect_uri", back),
            ("response_type", "code"),
            ("scope", "openid email profile"),
            ("prompt", "select_account"),
            ("state", state),
            ("code_challenge", Base64Url.EncodeToString(SHA256.HashData(Encoding.ASCII.GetBytes(verifier)))),
            ("code_challenge_method", "S256")).ReadAsStringAsync(cancellation);
        if (!await WebLink.OpenAsync($"{DicTools.GetValueString(google, "authorization_endpoint")}?{question}"))
            return GoogleSignInResult.Error("bridge_error");

        var answer = await WaitForBrowserAsync(listener, state);
        // Stands unless a code has come. It also stands while the exchange runs, so that the
        // finally block shows the failure page if that throws.
        var result = GoogleSignInResult.Error(answer.Request.QueryString["error"] is "access_denied" ? "cancelled" : "unknown");
        try
        {
            if (answer.Request.QueryString["code"] is { } code)
                result = await ExchangeAsync(DicTools.GetValueString(google, "token_endpoint"), code, verifier, back, cancellation);
        }
        finally
        {
            Tell(answer.Response, result.ok ? "MenuLogin_Browser_Done" : "MenuLogin_Browser_Failed");
        }
        return result;
    }

    private static HttpListener Listen(out string address)
    {
        using var port = new TcpListener(IPAddress.Loopback, 0); // finds a free one
        port.Start();
        address = $"http://{port.LocalEndpoint}/";
        // The port must be let go before the listener can take it. If the listener cannot start,
        // its HttpListenerException becomes bridge_error in SignInAsync.
        port.Stop();
        var listener = new HttpListener { Prefixes = { address }, IgnoreWriteExceptions = true }; // whoever closes the page early is signed in all the same
        listener.Start();
        return listener;
    }

    /// <summary>Other pages may call this port too; only the answer to our own question has its state.</summary>
    private static async Task<HttpListenerContext> WaitForBrowserAsync(HttpListener listener, string state)
    {
        while (true)
        {
            // The loop ends with the matching call or with the exception of an aborted listener. A
            // request without the state, such as a browser's for an icon, gets a 404 and the wait
            // goes on.
            var call = await listener.GetContextAsync();
            if (call.Request.QueryString["state"] == state)
                return call;
            call.Response.StatusCode = 404;
            call.Response.Close();
        }
    }

    private static async Task<GoogleSignInResult> ExchangeAsync(string? address, string code, string verifier, string back, CancellationToken cancellation)
    {
        using var answer = await Http.PostAsync(address, Form(
            ("grant_type", "authorization_code"),
            ("code", code),
            ("code_verifier", verifier),
            ("redirect_uri", back),
            ("client_id", Settings.googleClientId),
            ("client_secret", Settings.googleClientSecret)), cancellation);
        var body = await answer.Content.ReadAsStringAsync(cancellation);
        // The status is tested first, so that the body of a failed answer is not parsed. A success
        // without an id_token counts as invalid too.
        return answer.IsSuccessStatusCode && DicTools.GetValueString(JSON.Deserialize(body) as Dictionary<string, object?>, "id_token") is { Length: > 0 } token
            ? new GoogleSignInResult(true, token)
            : GoogleSignInResult.Error("invalid_response");
    }

    /// <summary>
    /// A pair with an empty value is left out, so an empty client secret is not sent at all.
    /// </summary>
    private static FormUrlEncodedContent Form(params (string Key, string Value)[] values) =>
        new(values.Where(value => value.Value != "").Select(value => KeyValuePair.Create(value.Key, value.Value)));

    private static void Tell(HttpListenerResponse response, string textId)
    {
        response.ContentType = "text/html; charset=utf-8";
        // Blocks until the page is written, because AskAsync disposes the listener right
        // afterwards.
        response.Close(Encoding.UTF8.GetBytes($"""
            <!DOCTYPE html><html lang="{AccessibilityLabels.culture.TwoLetterISOLanguageName}"><head><title>Tovin</title></head>
            <body style="font: 1.2rem/1.6 system-ui; max-width: 30rem; margin: 20vh auto; padding: 1rem; color-scheme: light dark">{WebUtility.HtmlEncode(L.Get(textId))}</body></html>
            """), willBlock: true);
    }
}
