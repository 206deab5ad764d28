using Avalonia.Media.Imaging;

namespace Tovin.Accounts;

/// <summary>Saves what the user tells about himself or herself.</summary>
public sealed class WebServiceApiProfile(Dictionary<string, object?> profile)
    : WebServiceApiBase(RequestType.POST, $"/profile", profile);

/// <summary>Replaces the user's picture, and is answered with its address.</summary>
public sealed class WebServiceApiMediaAvatar : WebServiceApiBase<string>
{
    public WebServiceApiMediaAvatar(Bitmap picture) : base(RequestType.POST_FORM, $"/media/avatar", Answer.Object(data => data.NeedText("url")))
    {
        using var content = new MemoryStream();
        picture.Save(content, new JpegBitmapEncoderOptions { Quality = 85 });
        AddFile("avatar", FileContent.Of(content.ToArray()), "avatar.jpg", "image/jpg");
    }
}

/// <summary>Lists all establishments with their campuses.</summary>
public sealed class WebServiceApiPublicGetEstablishments()
    : WebServiceBase<Paged<UserEstablishment>>(RequestType.GET, $"/api/public/establishments", Answer.Page(data => new UserEstablishment(data)));

/// <summary>Saves the establishment that the user belongs to, or none.</summary>
public sealed class WebServiceApiUserPatchMe(int? establishmentId, IEnumerable<int> campusIds)
    : WebServiceApiBase<UserData>(
        RequestType.PATCH, $"/me", Answer.Object(UserData.Read), new() { ["establishment_id"] = establishmentId, ["campus_ids"] = campusIds });

/// <summary>Has a code sent to a phone number, and is answered with what may be shown of that number.</summary>
public sealed class WebServiceApiUserPostPhone(string phoneE164)
    : WebServiceApiBase<string>(RequestType.POST, $"/me/phone", Answer.Object(data => data.NeedText("to_masked")), new() { ["phone"] = phoneE164 });

/// <summary>Proves a phone number with its code.</summary>
public sealed class WebServiceApiUserVerifyPhone(string code)
    : WebServiceApiBase<PhoneProof>(
        RequestType.POST, $"/me/phone/verify", Answer.Object(data => new PhoneProof(data.NeedBool("verified"))), new() { ["code"] = code });

public sealed record PhoneProof(bool isVerified);

/// <summary>Allows text messages to the user, or no longer.</summary>
public sealed class WebServiceApiUserPutSmsConsent(bool enabled)
    : WebServiceApiBase(RequestType.PUT, $"/me/sms-consent", new() { ["enabled"] = enabled });
