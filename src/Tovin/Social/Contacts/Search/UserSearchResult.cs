namespace Tovin.Social;

/// <summary>Somebody who can be added: found in the directory, or one of the user's own contacts.</summary>
public sealed class UserSearchResult(Dictionary<string, object?> data)
{
    public const string LINK_BLOCKED = "blocked";
    public const string LINK_ACCEPTED = "accepted";
    public const string LINK_PENDING_OUT = "pending_out";
    public const string LINK_PENDING_IN = "pending_in";

    public int Id { get; } = data.NeedId();

    public string? Pseudo { get; } = DicTools.GetValueString(data, "pseudo");

    public string? FirstName { get; } = DicTools.GetValueString(data, "firstname");

    public string? LastName { get; } = DicTools.GetValueString(data, "lastname");

    /// <summary>Told only of a person without any name.</summary>
    public string? Email { get; } = DicTools.GetValueString(data, "email");

    public string? AvatarUrl { get; } = DicTools.GetValueString(data, "avatar_url");

    /// <summary>The link that the user has with this person already.</summary>
    public string? RelationshipStatus { get; } = DicTools.GetValueString(data, "relationship_status");

    public string? DisplayName => new[] { Pseudo, $"{FirstName} {LastName}".Trim(), Email }.FirstOrDefault(name => !string.IsNullOrEmpty(name));
}

/// <summary>Finds people by a part of their name or pseudo, or by their whole mail address.</summary>
public sealed class WebServiceApiUsersSearch : WebServiceApiBase<Paged<UserSearchResult>>
{
    public WebServiceApiUsersSearch(string query, int limit) : base(RequestType.GET, $"/users/search", Answer.Page(data => new UserSearchResult(data)))
    {
        AddQuery("q", query);
        AddQuery("limit", limit);
    }
}
