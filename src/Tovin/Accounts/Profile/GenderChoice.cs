namespace Tovin.Accounts;

/// <summary>The pronoun of a profile: one of a few keys, or a text of the user's own.</summary>
public static class GenderChoice
{
    public const string OTHER = "other";

    private const string NotSaid = "prefer_not_to_say";

    /// <summary>In the order in which they are offered.</summary>
    public static readonly string[] GENDER_KEYS = ["she", "he", "they", OTHER, NotSaid];

    /// <summary>The key to select for a stored value, with the user's own text when it is none.</summary>
    public static (string Key, string Custom) Read(string? stored) => stored switch
    {
        null or "" => (NotSaid, ""),
        "female" => ("she", ""),
        "male" => ("he", ""),
        "unspecified" => (NotSaid, ""),
        OTHER => (OTHER, ""),
        _ when string.IsNullOrWhiteSpace(stored) => (NotSaid, ""),
        _ => GENDER_KEYS.Contains(stored) ? (stored, "") : (OTHER, stored),
    };

    public static string Write(string key, string? custom) => key == OTHER && !string.IsNullOrWhiteSpace(custom) ? custom.Trim() : key;
}
