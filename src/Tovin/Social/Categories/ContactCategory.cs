namespace Tovin.Social;

/// <summary>A category of contacts: a shelf that people are filed on, or a list that the server works out.</summary>
public sealed class ContactCategory : SocialCategory
{
    public const string KIND_PENDING = "pending";
    public const string KIND_EMERGENCY = "emergency";
    public const string KIND_ROLE_REFERENT = "role:referent";
    public const string KIND_DEFAULT = "default";
    public const string KIND_DEFAULT_FRIENDS = "default:friends";
    public const string KIND_DEFAULT_TEACHERS = "default:teachers";
    public const string KIND_DEFAULT_REFERENTS = "default:referents";

    public ContactCategory(Dictionary<string, object?> data) : base(data) => IsSystem = DicTools.GetValueBool(data, "system", base.IsSystem);

    public override bool IsSystem { get; }

    public override string? DisplayName => LocKeyForKind(Kind) is { } id ? L.Get(id) : Name;

    public bool IsEmergency => Kind == KIND_EMERGENCY;

    public bool IsDefaultShelf => Kind == KIND_DEFAULT || Kind?.StartsWith(KIND_DEFAULT + ":", StringComparison.Ordinal) == true;

    /// <summary>Whether the user can put somebody into it.</summary>
    public bool IsAssignable => IsDefaultShelf || Kind == KIND_CUSTOM;

    /// <summary>The text id of the kinds that are named in the user's language.</summary>
    public static string? LocKeyForKind(string? kind) => kind switch
    {
        KIND_ALL => "MenuContacts_Tab_Tous",
        KIND_PENDING => "MenuContacts_Tab_Pending",
        KIND_EMERGENCY => "MenuContacts_Tab_Urgences",
        KIND_ROLE_REFERENT or KIND_DEFAULT_REFERENTS => "MenuContacts_Tab_Referents",
        KIND_DEFAULT_FRIENDS => "MenuContacts_Tab_Amis",
        KIND_DEFAULT_TEACHERS => "MenuContacts_Tab_Enseignants",
        _ => null,
    };
}
