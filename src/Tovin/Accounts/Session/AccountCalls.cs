namespace Tovin.Accounts;

/// <summary>Signs in with an e-mail address or pseudo.</summary>
public sealed class WebServiceLogin(string identifier, string password)
    : WebServiceBase<SignIn>(RequestType.POST, $"/login", SignIn.Read, new() { ["identifier"] = identifier, ["password"] = password });

/// <summary>Signs in with an identity token of Google.</summary>
public sealed class WebServiceApiAuthGoogle(string idToken)
    : WebServiceBase<SignIn>(RequestType.POST, $"/auth/google", SignIn.Read, new() { ["id_token"] = idToken });

/// <summary>Signs in with an identity token of Apple.</summary>
public sealed class WebServiceApiAuthApple(AppleSignInResult apple)
    : WebServiceBase<SignIn>(RequestType.POST, $"/auth/apple", SignIn.Read, Body.Of(
        ("id_token", apple.idToken), ("nonce_raw", apple.nonceRaw), ("authorization_code", apple.authorizationCode), ("name", apple.name), ("email", apple.email)));

/// <summary>Makes an account from an invitation and signs in.</summary>
public sealed class WebServiceApiActivate(string token, string password, string? firstname, string? lastname, string? pseudo)
    : WebServiceBase<SignIn>(RequestType.POST, $"/api/activate", SignIn.Read, Body.Of(
        ("token", token), ("password", password), ("firstname", firstname), ("lastname", lastname), ("pseudo", pseudo)));

/// <summary>Opens a session of the demo account.</summary>
public sealed class WebServiceDemoSession() : WebServiceApiBase<SignIn>(RequestType.POST, $"/demo/session", SignIn.Read)
{
    protected override bool isSave => false;
}

/// <summary>Asks for the mail with the link to a new password.</summary>
public sealed class WebServiceAuthForgot(string identifier)
    : WebServiceBase(RequestType.POST, $"/auth/forgot", new() { ["identifier"] = identifier });

/// <summary>Asks for the mail that confirms an address once more.</summary>
public sealed class WebServiceAuthResendVerification(string identifier)
    : WebServiceBase(RequestType.POST, $"/auth/resend-verification", new() { ["identifier"] = identifier });

/// <summary>Changes a refresh token into a fresh access token.</summary>
public sealed class WebServiceApiAuthRefresh(string refreshToken)
    : WebServiceBase<Renewal>(RequestType.POST, $"/auth/refresh", Answer.Object(Read), new() { ["refresh_token"] = refreshToken })
{
    protected override TimeSpan timeOut => TimeSpan.FromSeconds(8);

    private static Renewal Read(Dictionary<string, object?> data) => new(data.NeedText("token"), DicTools.GetValueString(data, "refresh_token"));
}

/// <summary>Ends a session at the server.</summary>
public sealed class WebServiceApiAuthLogout(string refreshToken)
    : WebServiceBase(RequestType.POST, $"/auth/logout", new() { ["refresh_token"] = refreshToken });

/// <summary>Reads the signed-in user's data.</summary>
public sealed class WebServiceApiGetMe() : WebServiceApiBase<UserData>(RequestType.GET, $"/me", Answer.Object(UserData.Read));

/// <summary>Has the server send its pushes to this device.</summary>
public sealed class WebServiceApiPushRegister(string appVersion, string deviceId, string fcmToken, string locale)
    : WebServiceApiBase(RequestType.POST, $"/push/devices/me", new()
    {
        ["app_version"] = appVersion,
        ["device_id"] = deviceId,
        ["fcm_token"] = fcmToken,
        ["locale"] = locale,
        ["platform"] = "android",
        ["timezone"] = Clock.zoneId,
    })
{
    protected override bool isSave => false;
}

/// <summary>Ends the pushes to this device.</summary>
public sealed class WebServiceApiPushDisable(string deviceId)
    : WebServiceApiBase(RequestType.POST, $"/push/devices/me/disable", new() { ["device_id"] = deviceId })
{
    protected override bool isSave => false;
}

/// <summary>Deletes the signed-in user's account.</summary>
public sealed class WebServiceApiDeleteAccount() : WebServiceApiBase(RequestType.DELETE, $"/account");

/// <summary>Asks whether an account is gone for good.</summary>
public sealed class WebServiceAccountErased(int userId) : WebServiceBase<WebServiceAccountErased.Result>(
    RequestType.GET, $"/auth/erased/{userId}", Answer.Object(data => new Result(data.NeedBool("erased"))))
{
    public sealed record Result(bool isErased);
}

file static class Body
{
    /// <summary>What is empty is left out.</summary>
    public static Dictionary<string, object?> Of(params (string Key, string? Value)[] values) =>
        values.Where(value => !string.IsNullOrEmpty(value.Value)).ToDictionary(value => value.Key, value => (object?)value.Value);
}
