namespace Tovin.Social;

/// <summary>Lists one page of the user's links, of any type or state where none is named.</summary>
public sealed class WebServiceApiRelationshipsList : WebServiceApiBase<Paged<Relationship>>
{
    public WebServiceApiRelationshipsList(string? type, string? status, int limit, int offset)
        : base(RequestType.GET, $"/relationships?limit={limit}&offset={offset}", Answer.Page(data => new Relationship(data)))
    {
        AddQuery("type", type);
        AddQuery("status", status);
    }

    /// <summary>All links in one state; none when they could not be fetched.</summary>
    public static Task<List<Relationship>?> AllAsync(string status, CancellationToken cancellation) =>
        PagedFetch.AllAsync((limit, offset) => new WebServiceApiRelationshipsList(null, status, limit, offset), cancellation);
}

/// <summary>Lists one page of the friend requests that wait for an answer.</summary>
public sealed class WebServiceApiMyFriendRequestsList(string direction, int limit, int offset) : WebServiceApiBase<Paged<Relationship>>(
    RequestType.GET, $"/me/friend-requests?direction={direction}&limit={limit}&offset={offset}", Answer.Page(data => new Relationship(data)))
{
    public const string INCOMING = "incoming";
    public const string OUTGOING = "outgoing";
}

/// <summary>Lists one page of the user's friends.</summary>
public sealed class WebServiceApiMyFriendsList(int limit, int offset) : WebServiceApiBase<Paged<Relationship>>(
    RequestType.GET, $"/me/friends?limit={limit}&offset={offset}", Answer.Page(data => new Relationship(data)));

/// <summary>Asks somebody to be a friend or an emergency contact.</summary>
public sealed class WebServiceApiRelationshipCreate(int toUserId, string type)
    : WebServiceApiBase(RequestType.POST, $"/relationships", new() { ["to_user_id"] = toUserId, ["type"] = type })
{
    /// <summary>The text id that tells of a success: the request is new, or the link was there already.</summary>
    public string successLocKey => statusCode == 200 ? "MenuAddFriend_AlreadyLinked" : "MenuAddFriend_Success";

    protected override Task<object?> ReceiveAsync(HttpContent content, Action restartTimeOut, CancellationToken cancellation) =>
        Task.FromResult<object?>(content.Headers.ContentType?.MediaType);

    /// <summary>The status says all. A 200 with a body is the answer of a stranger, such as the gate of a public network.</summary>
    protected override void Take(object? content)
    {
        if (content != null && statusCode != 201)
            throw new FormatException("Nothing was expected");
    }
}

public sealed class WebServiceApiRelationshipAccept(int id) : WebServiceApiBase(RequestType.POST, $"/relationships/{id}/accept");

public sealed class WebServiceApiRelationshipDecline(int id) : WebServiceApiBase(RequestType.POST, $"/relationships/{id}/decline");

/// <summary>Blocks the other person of a link, which ends every link of the two.</summary>
public sealed class WebServiceApiRelationshipBlock(int id) : WebServiceApiBase(RequestType.POST, $"/relationships/{id}/block");

/// <summary>Takes a request back, ends a contact, or lifts a block.</summary>
public sealed class WebServiceApiRelationshipDelete(int id) : WebServiceApiBase(RequestType.DELETE, $"/relationships/{id}");

/// <summary>Files a contact in these categories and in no other.</summary>
public sealed class WebServiceApiRelationshipSetCategories(int id, IEnumerable<int> categoryIds)
    : WebServiceApiBase(RequestType.PATCH, $"/relationships/{id}", new() { ["category_ids"] = categoryIds });
