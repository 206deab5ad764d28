namespace Tovin.Social;

/// <summary>What an alert says: one of the four built-in things, or the user's own words.</summary>
public sealed record AlertType(string Key, bool Builtin, int Id = 0, string? Label = null)
{
    public static AlertType Read(Dictionary<string, object?> data) => new(
        data.NeedText("key"), DicTools.GetValueBool(data, "builtin"), DicTools.GetValueInt32(data, "id"), DicTools.GetValueString(data, "label"));

    public string DisplayName() => Builtin || string.IsNullOrEmpty(Label) ? L.Get(AlertTypes.LocKey(Key)) : Label;
}

/// <summary>The built-in types of alert.</summary>
public static class AlertTypes
{
    public const string NOT_WELL = "not_well";
    public const string CRISIS = "crisis";
    public const string LOST = "lost";
    public const string IMPORTANT_QUESTION = "important_question";

    /// <summary>They are offered even when the server does not name them.</summary>
    public static IReadOnlyList<AlertType> ALL { get; } = [new(NOT_WELL, true), new(CRISIS, true), new(LOST, true), new(IMPORTANT_QUESTION, true)];

    /// <summary>The text id of a type's name. Any other type is never called by one of the four names.</summary>
    public static string LocKey(string? key) => key switch
    {
        NOT_WELL => "AlertType_NotWell",
        CRISIS => "AlertType_Crisis",
        LOST => "AlertType_Lost",
        IMPORTANT_QUESTION => "AlertType_Question",
        _ => "AlertType_Own",
    };
}
