namespace Tovin.Accounts;

/// <summary>The server's record of a user; without one, nobody's. Read as a whole, so that a value of the wrong kind changes nothing.</summary>
/// <param name="former">What was known of the same user: a record without phone leaves it as it is.</param>
internal sealed class UserData(Dictionary<string, object?>? data = null, UserData? former = null)
{
    public int id { get; } = DicTools.GetValueInt32(data, "id");

    public string? email { get; } = DicTools.GetValueString(data, "email");

    public UserProfile profile { get; set; } = new(DicTools.GetValueDictionary(data, "profile"));

    public UserAvatar avatar { get; set; } = new(DicTools.GetValueDictionary(data, "avatar"));

    public UserEnergySettings energySettings { get; } = new(DicTools.GetValueDictionary(data, "energy_settings"));

    public UserEstablishment? establishment { get; } =
        DicTools.GetValueDictionary(data, "establishment") is { } establishment ? new(establishment) : null;

    public string[] globalRoles { get; } = [.. (DicTools.GetValueListAsStringArray(data, "global_roles") ?? []).OfType<string>()];

    public bool isAdmin { get; } = DicTools.GetValueBool(data, "is_admin");

    public bool isDeveloper { get; } = DicTools.GetValueBool(data, "is_developer");

    public string? phone { get; set; } =
        data?.ContainsKey("phone") == true ? DicTools.GetValueString(data, "phone") : former?.phone;

    public bool phoneVerified { get; set; } = DicTools.GetValueBool(data, "phone_verified", former?.phoneVerified == true);

    public bool smsConsent { get; set; } = DicTools.GetValueBool(data, "sms_consent", former?.smsConsent == true);
}
