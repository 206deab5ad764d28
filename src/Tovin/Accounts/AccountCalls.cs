namespace Tovin;

/// <summary>Signs in with an e-mail address or pseudo.</summary>
public sealed class WebServiceLogin(string identifier, string password)
    : WebServiceBase(RequestType.POST, $"/login", new() { ["identifier"] = identifier, ["password"] = password });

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
