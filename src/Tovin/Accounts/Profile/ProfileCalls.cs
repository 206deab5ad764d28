using Avalonia.Media.Imaging;

namespace Tovin.Accounts;

/// <summary>Saves what the user tells about himself or herself.</summary>
public sealed class WebServiceApiProfile(string? token, Dictionary<string, object?> profile)
    : WebServiceApiBase(token, RequestType.POST, $"/profile", profile);

/// <summary>Replaces the user's picture.</summary>
public sealed class WebServiceApiMediaAvatar : WebServiceApiBase
{
    public WebServiceApiMediaAvatar(string? token, Bitmap picture) : base(token, RequestType.POST_FORM, $"/media/avatar")
    {
        using var content = new MemoryStream();
        picture.Save(content, new JpegBitmapEncoderOptions { Quality = 85 });
        AddFile("avatar", content.ToArray(), "avatar.jpg", "image/jpg");
    }
}

/// <summary>Lists all establishments with their campuses.</summary>
public sealed class WebServiceApiPublicGetEstablishments() : WebServiceApiBase(null, RequestType.GET, $"/public/establishments");

/// <summary>Saves the establishment that the user belongs to, or none.</summary>
public sealed class WebServiceApiUserPatchMe(string? token, int? establishmentId, IEnumerable<int> campusIds)
    : WebServiceApiBase(token, RequestType.PATCH, $"/me", new() { ["establishment_id"] = establishmentId, ["campus_ids"] = campusIds });

/// <summary>Has a code sent to a phone number.</summary>
public sealed class WebServiceApiUserPostPhone(string? token, string phoneE164)
    : WebServiceApiBase(token, RequestType.POST, $"/me/phone", new() { ["phone"] = phoneE164 });

/// <summary>Proves a phone number with its code.</summary>
public sealed class WebServiceApiUserVerifyPhone(string? token, string code)
    : WebServiceApiBase(token, RequestType.POST, $"/me/phone/verify", new() { ["code"] = code });

/// <summary>Allows text messages to the user, or no longer.</summary>
public sealed class WebServiceApiUserPutSmsConsent(string? token, bool enabled)
    : WebServiceApiBase(token, RequestType.PUT, $"/me/sms-consent", new() { ["enabled"] = enabled });
