using Tovin.Foundation;

namespace Tovin;

/// <summary>
/// The session of the signed-in user: opens and ends it, keeps its tokens and renews them.
/// It shows nothing; the screens turn the results into sentences.
/// </summary>
public sealed class AuthManager
{
    internal const string RecoveredToastKey = "account_recovered_toast_shown";

    private Task<bool>? _renewal;

    /// <summary>A sign-in has taken back the deletion of the account; raised until the notice was shown once.</summary>
    public event Action? onAccountRecovered;

    /// <summary>The server has ended the session that was in use.</summary>
    public event Action? onSessionRevoked;

    public string? accessToken { get; private set; }

    public string? refreshToken { get; private set; }

    /// <summary>The demo account is in use, and the owner's tokens wait in the secure storage.</summary>
    public bool isDemoSession { get; private set; }

    public bool isLoggedIn => !string.IsNullOrEmpty(accessToken);

    /// <summary>Another number means another session: what was asked for in the earlier one is no longer wanted.</summary>
    public int sessionNumber { get; private set; }

    public async Task<AuthResult> LoginWithEmailAsync(string identifier, string password)
    {
        var call = new WebServiceLogin(identifier, password);
        await call.RunAsync();
        return BuildResultFromAuthWs(call);
    }

    /// <summary>Opens the session that was open when the program ended. True when the user's data is there.</summary>
    public async Task<bool> TryAutoLoginAsync()
    {
        // Off the UI thread: a key store may take its time.
        var (access, refresh, owner) = await Task.Run(() => (
            SecureStorage.Get(SecureStorage.KEY_AUTH_TOKEN),
            SecureStorage.Get(SecureStorage.KEY_AUTH_REFRESH_TOKEN),
            SecureStorage.Get(SecureStorage.KEY_OWNER_AUTH_REFRESH_TOKEN)));
        if (access == null && refresh == null)
            return false;
        Use(access, refresh);
        isDemoSession = owner != null;
        if (access == null && !await EnsureFreshAccessTokenAsync())
            return false;
        var call = new WebServiceApiGetMe(accessToken);
        await call.RunAsync();
        return AppManager.instance is { } app && call.Read(app.userManager.UpdateData);
    }

    /// <summary>Signs out here at once, and at the server as soon as it answers.</summary>
    public async Task LogoutAsync()
    {
        var revoked = refreshToken;
        ClearTokens();
        if (!string.IsNullOrEmpty(revoked))
            await new WebServiceApiAuthLogout(revoked).RunAsync();
    }

    /// <summary>Forgets the session, in memory and on the device.</summary>
    public void ClearTokens()
    {
        Use(null, null);
        isDemoSession = false;
        foreach (var key in new[]
        {
            SecureStorage.KEY_AUTH_TOKEN, SecureStorage.KEY_AUTH_REFRESH_TOKEN, SecureStorage.KEY_LAST_LOGIN_PASS,
            SecureStorage.KEY_OWNER_AUTH_TOKEN, SecureStorage.KEY_OWNER_AUTH_REFRESH_TOKEN,
        })
            SecureStorage.Delete(key);
    }

    /// <summary>Renews the access token after the server has refused it. However many calls ask meanwhile, one renewal serves them all.</summary>
    public Task<bool> EnsureFreshAccessTokenAsync()
    {
        if (string.IsNullOrEmpty(refreshToken))
            return Task.FromResult(false);
        return _renewal is { IsCompleted: false } running ? running : _renewal = RenewAsync(refreshToken);
    }

    /// <summary>Opens a session with the tokens of an answer and hands its user data on. Without both tokens nothing changes.</summary>
    public bool ApplyAuthPayload(Dictionary<string, object?>? data)
    {
        var access = DicTools.GetValueString(data, "token");
        var refresh = DicTools.GetValueString(data, "refresh_token");
        if (string.IsNullOrEmpty(access) || string.IsNullOrEmpty(refresh))
            return false;
        if (DicTools.GetValueDictionary(data, "user") is { } user)
            AppManager.instance?.userManager.UpdateData(user);
        Use(access, refresh);
        Store();
        return true;
    }

    /// <summary>The server's own code, else one for the status.</summary>
    internal static string MapErrorCode(WebServiceBase call) => call.apiError is { Length: > 0 } code ? code : call.errorCode switch
    {
        400 => "invalid_request",
        401 => "invalid_credentials",
        403 => "email_not_verified",
        409 => "conflict",
        410 => "refresh_revoked",
        _ => "network_error",
    };

    private AuthResult BuildResultFromAuthWs(WebServiceBase call)
    {
        var result = new AuthResult(false);
        var opened = call.Read(data => result = new AuthResult(
            ApplyAuthPayload(data),
            accountRecovered: DicTools.GetValueBool(data, "account_recovered"),
            firstLogin: DicTools.GetValueBool(data, "first_login"),
            newAccount: DicTools.GetValueBool(data, "new_account")));
        if (!opened || !result.ok)
            return new AuthResult(false, MapErrorCode(call), call.apiMessage is { Length: > 0 } message ? message : call.errorExplicit);
        if (result.accountRecovered && PlayerPrefs.GetInt(RecoveredToastKey) == 0)
            onAccountRecovered?.Invoke();
        return result;
    }

    private async Task<bool> RenewAsync(string refresh)
    {
        var session = sessionNumber;
        var call = new WebServiceApiAuthRefresh(refresh);
        await call.RunAsync();
        if (sessionNumber != session)
            return false;
        if (call.errorCode == 410 || call.apiError == "refresh_revoked")
        {
            ClearTokens();
            onSessionRevoked?.Invoke();
            return false;
        }
        var data = call.GetResultAsDic();
        if (DicTools.GetValueString(data, "token") is not { Length: > 0 } access)
            return false;
        accessToken = access;
        if (DicTools.GetValueString(data, "refresh_token") is { Length: > 0 } renewed)
            refreshToken = renewed;
        Store();
        return true;
    }

    private void Use(string? access, string? refresh)
    {
        (accessToken, refreshToken) = (access, refresh);
        sessionNumber++;
        _renewal = null;
    }

    private void Store()
    {
        SecureStorage.Set(SecureStorage.KEY_AUTH_TOKEN, accessToken);
        SecureStorage.Set(SecureStorage.KEY_AUTH_REFRESH_TOKEN, refreshToken);
    }
}
