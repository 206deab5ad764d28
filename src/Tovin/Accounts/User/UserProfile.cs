using System.Globalization;

namespace Tovin.Accounts;

/// <summary>What the user tells about himself or herself.</summary>
public sealed class UserProfile(Dictionary<string, object?>? data = null)
{
    public const string CAN_TALK_NONE = "None";
    public const string CAN_TALK_OPEN = "Open";
    public const string CAN_TALK_CLOSE = "Close";
    public const string CAN_TALK_WRITTEN_ONLY = "WrittenOnly";

    public string? Pseudo { get; } = DicTools.GetValueString(data, "pseudo");

    public string? FirstName { get; } = DicTools.GetValueString(data, "firstname");

    public string? LastName { get; } = DicTools.GetValueString(data, "lastname");

    /// <summary>The name by which the program speaks to the user.</summary>
    public string? addressedAs => string.IsNullOrWhiteSpace(FirstName) ? Pseudo : FirstName;

    /// <summary>A day, whatever the time zone; none when it was never told.</summary>
    public DateOnly? BirthDate { get; } = ToDay(DicTools.GetValueString(data, "birthdate"));

    public string? AvatarUrl { get; } = DicTools.GetValueString(data, "avatar_url");

    public string? Gender { get; } = DicTools.GetValueString(data, "gender");

    public string? University { get; } = DicTools.GetValueString(data, "university");

    public string? Formation { get; } = DicTools.GetValueString(data, "formation");

    public string? Hobbies { get; } = DicTools.GetValueString(data, "hobbies");

    /// <summary>Names of emotions, joined with a semicolon.</summary>
    public string? Emotions { get; } = DicTools.GetValueString(data, "emotion");

    public string[] EmotionAsArray => string.IsNullOrEmpty(Emotions) ? [] : Emotions.Split(';');

    public string? Calendar { get; } = DicTools.GetValueString(data, "calendar");

    /// <summary>One of the values above.</summary>
    public string? CanTalk { get; } = DicTools.GetValueString(data, "can_talk");

    /// <summary>A day as the server takes it.</summary>
    public static string? FromDay(DateOnly? day) => day?.ToString("yyyy-MM-dd'T00:00:00Z'", CultureInfo.InvariantCulture);

    /// <summary>The whole record with some values changed, as the server takes it.</summary>
    public Dictionary<string, object?> With(params (string Key, object? Value)[] changes)
    {
        var data = new Dictionary<string, object?>
        {
            ["pseudo"] = Pseudo,
            ["birthdate"] = FromDay(BirthDate),
            ["firstname"] = FirstName,
            ["lastname"] = LastName,
            ["avatar_url"] = AvatarUrl,
            ["gender"] = Gender,
            ["university"] = University,
            ["formation"] = Formation,
            ["hobbies"] = Hobbies,
            ["emotion"] = Emotions,
            ["calendar"] = Calendar,
            ["can_talk"] = CanTalk,
        };
        foreach (var (key, value) in changes)
            data[key] = value;
        return data;
    }

    /// <summary>Takes the day of a time as well; the year 1 stands for no date in older records.</summary>
    private static DateOnly? ToDay(string? text) =>
        text is { Length: >= 10 } && DateOnly.TryParseExact(text[..10], "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var day) && day.Year > 1
            ? day
            : null;
}
