namespace Tovin.Accounts;

/// <summary>Signs in with an e-mail address or pseudo.</summary>
public sealed class WebServiceLogin(string identifier, string password)
    : WebServiceBase(RequestType.POST, $"/login", new() { ["identifier"] = identifier, ["password"] = password });

/// <summary>Signs in with an identity token of Google.</summary>
public sealed class WebServiceApiAuthGoogle(string idToken)
    : WebServiceBase(RequestType.POST, $"/auth/google", new() { ["id_token"] = idToken });

/// <summary>Signs in with an identity token of Apple.</summary>
public sealed class WebServiceApiAuthApple(AppleSignInResult apple)
    : WebServiceBase(RequestType.POST, $"/auth/apple", Body.Of(
        ("id_token", apple.idToken), ("nonce_raw", apple.nonceRaw), ("authorization_code", apple.authorizationCode), ("name", apple.name), ("email", apple.email)));

/// <summary>Makes an account from an invitation and signs in.</summary>
public sealed class WebServiceApiActivate(string token, string password, string? firstname, string? lastname, string? pseudo)
    : WebServiceApiBase(null, RequestType.POST, $"/activate", Body.Of(
        ("token", token), ("password", password), ("firstname", firstname), ("lastname", lastname), ("pseudo", pseudo)));

/// <summary>Opens a session of the demo account.</summary>
public sealed class WebServiceDemoSession(string? token) : WebServiceApiBase(token, RequestType.POST, $"/demo/session");

/// <summary>Asks for the mail with the link to a new password.</summary>
public sealed class WebServiceAuthForgot(string identifier)
    : WebServiceBase(RequestType.POST, $"/auth/forgot", new() { ["identifier"] = identifier });

/// <summary>Asks for the mail that confirms an address once more.</summary>
public sealed class WebServiceAuthResendVerification(string identifier)
    : WebServiceBase(RequestType.POST, $"/auth/resend-verification", new() { ["identifier"] = identifier });

/// <summary>Changes a refresh token into a fresh access token.</summary>
public sealed class WebServiceApiAuthRefresh(string refreshToken)
    : WebServiceBase(RequestType.POST, $"/auth/refresh", new() { ["refresh_token"] = refreshToken })
{
    protected override TimeSpan timeOut => TimeSpan.FromSeconds(8);
}

/// <summary>Ends a session at the server.</summary>
public sealed class WebServiceApiAuthLogout(string refreshToken)
    : WebServiceBase(RequestType.POST, $"/auth/logout", new() { ["refresh_token"] = refreshToken });

/// <summary>Reads the signed-in user's data.</summary>
public sealed class WebServiceApiGetMe(string? token) : WebServiceApiBase(token, RequestType.GET, $"/me");

/// <summary>Has the server send its pushes to this device.</summary>
public sealed class WebServiceApiPushRegister(string? token, string appVersion, string deviceId, string fcmToken, string locale)
    : WebServiceApiBase(token, RequestType.POST, $"/push/devices/me", new()
    {
        ["app_version"] = appVersion,
        ["device_id"] = deviceId,
        ["fcm_token"] = fcmToken,
        ["locale"] = locale,
        ["platform"] = "android",
        ["timezone"] = "Europe/Paris",
    });

/// <summary>Ends the pushes to this device.</summary>
public sealed class WebServiceApiPushDisable(string? token, string deviceId)
    : WebServiceApiBase(token, RequestType.POST, $"/push/devices/me/disable", new() { ["device_id"] = deviceId });

/// <summary>Deletes the signed-in user's account.</summary>
public sealed class WebServiceApiDeleteAccount(string? token) : WebServiceApiBase(token, RequestType.DELETE, $"/account");

file static class Body
{
    /// <summary>What is empty is left out.</summary>
    public static Dictionary<string, object?> Of(params (string Key, string? Value)[] values) =>
        values.Where(value => !string.IsNullOrEmpty(value.Value)).ToDictionary(value => value.Key, value => (object?)value.Value);
}
