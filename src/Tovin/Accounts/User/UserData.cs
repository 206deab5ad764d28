namespace Tovin.Accounts;

/// <summary>The server's record of a user; without one, nobody's. Read as a whole, so that a value of the wrong kind changes nothing.</summary>
public sealed class UserData(Dictionary<string, object?>? data = null)
{
    private readonly bool _namesPhone = data?.ContainsKey("phone") == true;

    public int id { get; } = DicTools.GetValueInt32(data, "id");

    public string? email { get; } = DicTools.GetValueString(data, "email");

    public UserProfile profile { get; set; } = new(DicTools.GetValueDictionary(data, "profile"));

    public UserAvatar avatar { get; set; } = new(DicTools.GetValueDictionary(data, "avatar"));

    public UserEnergySettings energySettings { get; set; } = new(DicTools.GetValueDictionary(data, "energy_settings"));

    public UserEstablishment? establishment { get; } =
        DicTools.GetValueDictionary(data, "establishment") is { } establishment ? new(establishment) : null;

    public string[] globalRoles { get; } = [.. (DicTools.GetValueListAsStringArray(data, "global_roles") ?? []).OfType<string>()];

    public bool isAdmin { get; } = DicTools.GetValueBool(data, "is_admin");

    public bool isDeveloper { get; } = DicTools.GetValueBool(data, "is_developer");

    public string? phone { get; set; } = DicTools.GetValueString(data, "phone");

    public bool phoneVerified { get; set; } = DicTools.GetValueBool(data, "phone_verified");

    public bool smsConsent { get; set; } = DicTools.GetValueBool(data, "sms_consent");

    /// <summary>The record of somebody, never of nobody.</summary>
    public static UserData Read(Dictionary<string, object?> data)
    {
        data.NeedId();
        data.NeedObject("profile");
        return new UserData(data);
    }

    /// <summary>A record that says nothing of the phone leaves it as it was.</summary>
    internal void KeepPhoneOf(UserData former)
    {
        if (!_namesPhone)
            (phone, phoneVerified, smsConsent) = (former.phone, former.phoneVerified, former.smsConsent);
    }
}
