namespace Tovin.Social;

/// <summary>An emergency contact: another user of the program, or somebody outside it who gets text messages.</summary>
public sealed class Referent(Dictionary<string, object?> data)
{
    public const string KIND_EXTERNAL = "external";
    public const string REFERENT_TYPE_TUTOR = "tutor";
    public const string REFERENT_TYPE_CAREGIVER = "caregiver";

    /// <summary>The server's own, handed back as it is.</summary>
    public string Id { get; } = data.NeedText("id");

    public string? Kind { get; } = DicTools.GetValueString(data, "kind");

    public string? Name { get; } = DicTools.GetValueString(data, "name");

    public string? Channel { get; } = DicTools.GetValueString(data, "channel");

    /// <summary>False when the server has no way to bring an alert to this person.</summary>
    public bool Reachable { get; } = DicTools.GetValueBool(data, "reachable", true);

    public string? ReferentType { get; } = DicTools.GetValueString(data, "referent_type");

    public bool IsExternal => Kind == KIND_EXTERNAL;

    public string? TypeLocKey() => ReferentType switch
    {
        REFERENT_TYPE_TUTOR => "MenuContacts_Type_Tuteur",
        REFERENT_TYPE_CAREGIVER => "MenuContacts_Type_Aidant",
        _ => null,
    };

    public string ChannelLocKey() => IsExternal ? "MenuContacts_Channel_Sms" : "MenuContacts_Channel_App";

    /// <summary>The role and the way that alerts take. Nobody must count on a person whom they do not reach.</summary>
    public string Subtitle() =>
        string.Join(" · ", new[] { TypeLocKey(), ChannelLocKey(), Reachable ? null : "MenuReferents_Unreachable" }.OfType<string>().Select(id => L.Get(id)));
}

/// <summary>An invitation by mail to become an emergency contact.</summary>
public sealed class ReferentInvite(Dictionary<string, object?> data)
{
    public const string STATUS_SENT = "sent";

    public int Id { get; } = DicTools.GetValueInt32(data, "id");

    public string? Name { get; } = DicTools.GetValueString(data, "name");

    /// <summary>The address, partly hidden.</summary>
    public string? EmailMasked { get; } = DicTools.GetValueString(data, "email_masked");

    /// <summary>"sent", "accepted", "expired" or "revoked".</summary>
    public string? Status { get; } = DicTools.GetValueString(data, "status");

    public bool IsPending => Status == STATUS_SENT;
}

/// <summary>What became of an invitation: a mail, or a request in the program when the address is that of a user.</summary>
public sealed class ReferentInviteResult(Dictionary<string, object?> data)
{
    public const string ERROR_SELF_INVITE = "self_invite";

    public int InviteId { get; } = DicTools.GetValueInt32(data, "id");

    public int RelationshipId { get; } = DicTools.GetValueInt32(data, "relationship_id");

    public bool IsInternalRequest { get; } = data.NeedText("mode") == "internal_request";

    public bool IsAlreadyAccepted { get; } = DicTools.GetValueString(data, "status") == "accepted";
}
