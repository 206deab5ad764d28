namespace Tovin.Accounts;

/// <summary>
/// The session of the signed-in user: opens and ends it, keeps its tokens and renews them.
/// It shows nothing; the screens turn the results into sentences.
/// </summary>
public sealed class AuthManager : ISession
{
    internal const string RecoveredToastKey = "account_recovered_toast_shown";

    private readonly GoogleSignInClient _googleClient = new();
    private readonly AppleSignInClient _appleClient = new();
    private Task<bool>? _renewal;

    /// <summary>A sign-in has taken back the deletion of the account; raised until the notice was shown once.</summary>
    public Signal onAccountRecovered { get; } = new();

    /// <summary>The server has ended the session that was in use.</summary>
    public Signal onSessionRevoked { get; } = new();

    /// <summary>The user has signed out from inside the demo account, and so out of the own one that was waiting. Holds for one visit.</summary>
    public event Action? onOwnerSignedOut;

    public string? accessToken { get; private set; }

    public string? refreshToken { get; private set; }

    /// <summary>The demo account is in use, and the owner's tokens wait in the secure storage.</summary>
    public bool isDemoSession { get; private set; }

    /// <summary>The server has ended the last session, and nobody has signed in or out since.</summary>
    public bool isRevoked { get; private set; }

    public bool isLoggedIn => !string.IsNullOrEmpty(accessToken);

    public bool isAppleSignInAvailable => _appleClient.IsAvailable;

    public int sessionNumber { get; private set; }

    public bool isRenewalUnanswered { get; private set; }

    public Task<AuthResult> LoginWithEmailAsync(string identifier, string password) => SignInAsync(new WebServiceLogin(identifier, password));

    /// <summary>Makes the account of somebody who was invited. Empty names stay as the invitation has them.</summary>
    public Task<AuthResult> ActivateAsync(string token, string password, string? firstname, string? lastname, string? pseudo) =>
        SignInAsync(new WebServiceApiActivate(token, password, firstname, lastname, pseudo));

    /// <summary>Signs in through the browser. Cancelled, it leaves everything as it is.</summary>
    public async Task<AuthResult> LoginWithGoogleAsync(CancellationToken cancellation)
    {
        var google = await _googleClient.SignInAsync(cancellation);
        if (!google.ok)
            return new AuthResult(false, "google_" + google.errorCode);
        var call = new WebServiceApiAuthGoogle(google.idToken!);
        var signIn = await call.ReadAsync();
        if (cancellation.IsCancellationRequested)
            return new AuthResult(false, "google_cancelled");
        var result = BuildResultFromAuthWs(call, signIn);
        return result.errorCode == "invalid_credentials" ? result with { errorCode = "google_refused" } : result; // nobody typed a password
    }

    public async Task<AuthResult> LoginWithAppleAsync()
    {
        var apple = await _appleClient.SignInAsync();
        return apple.ok
            ? await SignInAsync(new WebServiceApiAuthApple(apple))
            : new AuthResult(false, "apple_" + apple.errorCode);
    }

    /// <summary>
    /// Opens the session that was open when the program ended. True when the user's data is there; false with a refresh
    /// token when only the server did not answer.
    /// </summary>
    public async Task<bool> TryAutoLoginAsync()
    {
        // Off the UI thread: a key store may take its time.
        var (access, refresh, owner) = await Task.Run(() => (
            SecureStorage.Get(SecureStorage.KEY_AUTH_TOKEN),
            SecureStorage.Get(SecureStorage.KEY_AUTH_REFRESH_TOKEN),
            SecureStorage.Get(SecureStorage.KEY_OWNER_AUTH_REFRESH_TOKEN)));
        if (refresh == null)
        {
            if (access != null || owner != null)
                ClearTokens(); // the program was ended in the middle of a sign-out
            return false;
        }
        Use(access, refresh);
        isDemoSession = owner != null && owner != refresh;
        if (owner == refresh)
            ForgetOwner(); // it was ended in the middle of a switch
        return await ResumeAsync();
    }

    /// <summary>Signs out here at once, and at the server if it answers. The key does not stay here for a later try.</summary>
    public async Task LogoutAsync()
    {
        var tokens = FindRefreshTokens();
        onOwnerSignedOut?.Invoke();
        ClearTokens();
        await EndAtServerAsync(tokens);
    }

    /// <summary>
    /// For a window that closes and remembers no sign-in: the server must not tell others that an alert reaches somebody there.
    /// </summary>
    public Task EndAtServerAsync() => EndAtServerAsync(FindRefreshTokens());

    /// <summary>Puts the server's demo account in the place of the user's own, whose session waits meanwhile.</summary>
    public async Task<AuthResult> EnterDemoSessionAsync()
    {
        if (isDemoSession)
            return new AuthResult(false, "already_demo");
        if (!isLoggedIn || string.IsNullOrEmpty(refreshToken))
            return new AuthResult(false, "invalid_credentials");
        var call = new WebServiceDemoSession();
        if (await call.ReadAsync() is not { } signIn)
            return new AuthResult(false, MapErrorCode(call), call.apiMessage);
        ApplyAuthPayload(signIn, isDemo: true);
        return new AuthResult(true);
    }

    /// <summary>Goes back to the user's own account. False when its session cannot be used; then it is best to sign in again.</summary>
    public async Task<bool> LeaveDemoSessionAsync()
    {
        var access = SecureStorage.Get(SecureStorage.KEY_OWNER_AUTH_TOKEN);
        var refresh = SecureStorage.Get(SecureStorage.KEY_OWNER_AUTH_REFRESH_TOKEN);
        isDemoSession = false;
        if (refresh == null)
            return false;
        if (refreshToken is { Length: > 0 } demo)
            AppManager.instance?.Run(() => new WebServiceApiAuthLogout(demo).RunAsync());
        Use(access, refresh);
        Store();
        ForgetOwner();
        return await ResumeAsync();
    }

    /// <summary>Forgets the session, in memory and on the device.</summary>
    public void ClearTokens()
    {
        Use(null, null);
        isDemoSession = false;
        SecureStorage.Delete(SecureStorage.KEY_AUTH_REFRESH_TOKEN); // first: without it nobody is signed in at the next start
        SecureStorage.Delete(SecureStorage.KEY_AUTH_TOKEN);
        SecureStorage.Delete(SecureStorage.KEY_LAST_LOGIN_PASS);
        ForgetOwner();
    }

    /// <summary>Renews the access token after the server has refused it. However many calls ask meanwhile, one renewal serves them all.</summary>
    public Task<bool> EnsureFreshAccessTokenAsync()
    {
        if (string.IsNullOrEmpty(refreshToken))
            return Task.FromResult(false);
        return _renewal is { IsCompleted: false } running ? running : _renewal = RenewAsync(refreshToken);
    }

    /// <summary>Opens a session with the tokens of an answer and hands its user data on.</summary>
    /// <param name="isDemo">The session in use is not given up, it waits until the demo session ends.</param>
    private void ApplyAuthPayload(SignIn signIn, bool isDemo = false)
    {
        if (isDemo)
            ParkOwner();
        else
            ClearTokens();
        Use(signIn.token, signIn.refreshToken);
        Store();
        isDemoSession = isDemo;
        AppManager.instance?.userManager.ClearCachedData();
        AppManager.instance?.userManager.UpdateData(signIn.user);
    }

    /// <summary>The server's own code. A bare status may come from anything between here and there, such as a proxy.</summary>
    private static string MapErrorCode(WebServiceBase call) => call.apiError is { Length: > 0 } code ? code : call.errorCode switch
    {
        400 => "invalid_request",
        401 => "invalid_credentials",
        409 => "conflict",
        410 => "refresh_revoked",
        _ => "network_error",
    };

    /// <summary>Reads the user of stored tokens. Tokens that the server refuses are forgotten; after any other failure they stay.</summary>
    private async Task<bool> ResumeAsync()
    {
        var session = sessionNumber;
        AppManager.instance?.userManager.ClearCachedData();
        if ((accessToken == null && !await EnsureFreshAccessTokenAsync()) || AppManager.instance is not { } app)
            return false;
        var call = await app.userManager.FetchUserDataAsync();
        if (session == sessionNumber && IsSessionRejected(call))
            ClearTokens();
        return !call.hasFailed;
    }

    /// <summary>A lapsed access token whose renewal got no answer says nothing about the session, nor does a stranger's page.</summary>
    private bool IsSessionRejected(WebServiceBase call) => call.apiError != null && (call.errorCode == 403 || (call.errorCode == 401 && !isRenewalUnanswered));

    private async Task<AuthResult> SignInAsync(WebServiceBase<SignIn> call) => BuildResultFromAuthWs(call, await call.ReadAsync());

    private AuthResult BuildResultFromAuthWs(WebServiceBase call, SignIn? signIn)
    {
        if (signIn == null)
            return new AuthResult(false, MapErrorCode(call), call.apiMessage);
        ApplyAuthPayload(signIn);
        var result = signIn.result;
        if (result.accountRecovered && PlayerPrefs.GetInt(RecoveredToastKey) == 0)
            onAccountRecovered.Raise();
        return result;
    }

    private async Task<bool> RenewAsync(string refresh)
    {
        var session = sessionNumber;
        var call = new WebServiceApiAuthRefresh(refresh);
        var renewal = await call.ReadAsync();
        if (sessionNumber != session)
            return false;
        isRenewalUnanswered = renewal == null && call is not { apiError: not null, errorCode: 401 or 403 };
        if (call.errorCode == 410 || call.apiError == "refresh_revoked")
        {
            ClearTokens();
            isRevoked = true;
            onSessionRevoked.Raise();
            return false;
        }
        if (renewal == null)
            return false;
        accessToken = renewal.token;
        if (renewal.refreshToken is { Length: > 0 } renewed)
            refreshToken = renewed;
        Store();
        return true;
    }

    /// <summary>The user has ended the session by deleting the account, and need not be told.</summary>
    public void AcceptRevocation() => isRevoked = false;

    /// <summary>That of the session, and in the demo account that of the user's own too.</summary>
    private List<string> FindRefreshTokens() =>
        [.. new[] { refreshToken, isDemoSession ? SecureStorage.Get(SecureStorage.KEY_OWNER_AUTH_REFRESH_TOKEN) : null }.OfType<string>()];

    private static Task EndAtServerAsync(List<string> refreshTokens) =>
        Task.WhenAll(refreshTokens.Select(token => new WebServiceApiAuthLogout(token).RunAsync()));

    private void Use(string? access, string? refresh)
    {
        (accessToken, refreshToken) = (access, refresh);
        sessionNumber++;
        isRevoked = false;
        _renewal = null;
    }

    /// <summary>
    /// The refresh token says whose session is stored. An access token lies beside it only while both belong together:
    /// wherever the program is ended, no two accounts are mixed.
    /// </summary>
    private void Store()
    {
        SecureStorage.Delete(SecureStorage.KEY_AUTH_TOKEN);
        SecureStorage.Set(SecureStorage.KEY_AUTH_REFRESH_TOKEN, refreshToken);
        SecureStorage.Set(SecureStorage.KEY_AUTH_TOKEN, accessToken);
    }

    private void ParkOwner()
    {
        SecureStorage.Set(SecureStorage.KEY_OWNER_AUTH_TOKEN, accessToken);
        SecureStorage.Set(SecureStorage.KEY_OWNER_AUTH_REFRESH_TOKEN, refreshToken);
    }

    private void ForgetOwner()
    {
        onOwnerSignedOut = null;
        SecureStorage.Delete(SecureStorage.KEY_OWNER_AUTH_REFRESH_TOKEN);
        SecureStorage.Delete(SecureStorage.KEY_OWNER_AUTH_TOKEN);
    }
}
