namespace Tovin.Social;

/// <summary>What another user shows of himself or herself. Mood and availability are told to contacts only.</summary>
public sealed class UserPublicProfile(Dictionary<string, object?> data)
{
    public int Id { get; } = data.NeedId();

    public string? Pseudo { get; } = DicTools.GetValueString(data, "pseudo");

    public string? FirstName { get; } = DicTools.GetValueString(data, "first_name");

    public string? LastName { get; } = DicTools.GetValueString(data, "last_name");

    public string? AvatarUrl { get; } = DicTools.GetValueString(data, "avatar_url");

    public string? CanTalk { get; } = DicTools.GetValueString(data, "can_talk");

    public string? Emotion { get; } = DicTools.GetValueString(data, "emotion");

    public string?[] GlobalRoles { get; } = DicTools.GetValueListAsStringArray(data, "global_roles") ?? [];

    public DateTime UpdatedAt { get; } = data.LocalTime("updated_at");

    public string[] EmotionArray => string.IsNullOrEmpty(Emotion) ? [] : Emotion.Split(';');

    public string? DisplayName => $"{FirstName} {LastName}".Trim() is { Length: > 0 } name ? name : Pseudo;
}

/// <summary>Reads the profile of somebody with whom the user shares a link, a group or a chat.</summary>
public sealed class WebServiceApiUserPublicProfile(int userId)
    : WebServiceApiBase<UserPublicProfile>(RequestType.GET, $"/users/{userId}/public", Answer.Object(data => new UserPublicProfile(data)));
