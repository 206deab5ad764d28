using static Tovin.Social.ContactCategory;
using static Tovin.Social.Relationship;

namespace Tovin.Social;

/// <summary>Puts together what one tab of the contacts screen shows, out of the server's lists.</summary>
internal sealed class ContactLists(int userId, CancellationToken cancellation)
{
    private bool _failed;

    /// <summary>One link for each person, and for each kind of request of that person, in the place of the first one.</summary>
    public static IEnumerable<Relationship> DedupByOtherUser(IEnumerable<Relationship> links, int currentUserId) => links
        .GroupBy(link => link.OtherUserId(currentUserId) is > 0 and var other ? (other, PendingGroupKey(link)) : (object)link)
        .Select(alike => alike.Aggregate((kept, candidate) => Supersedes(candidate, kept, currentUserId) ? candidate : kept));

    /// <summary>What has come, and whether something has not.</summary>
    public async Task<(List<Entry> entries, bool failed)> FetchAsync(string kind, ContactCategory? category)
    {
        var entries = kind switch
        {
            KIND_PENDING => await FetchPendingAsync(),
            KIND_EMERGENCY => await FetchEmergencyAsync(),
            KIND_ROLE_REFERENT => await FetchLinksAsync(STATUS_ACCEPTED, link => link.IsEmergencyContact(userId)),
            _ => await FetchLinksAsync(STATUS_ACCEPTED, link => category is not { IsAssignable: true } || link.CategoryIds.Contains(category.Id)),
        };
        return ([.. entries], _failed);
    }

    private static string? PendingGroupKey(Relationship link) => !link.IsPending() ? "" : link.IsReferent() ? TYPE_REFERENT : link.Type;

    /// <summary>That somebody gets the user's alerts must show; after that comes what the other has asked for, then the newer link.</summary>
    private static bool Supersedes(Relationship candidate, Relationship kept, int currentUserId)
    {
        return Rank(candidate).CompareTo(Rank(kept)) > 0;

        (bool, bool, DateTime) Rank(Relationship link) => (link.IsEmergencyContact(currentUserId), link.IsIncoming(currentUserId), link.CreatedAt);
    }

    private async Task<IEnumerable<Entry>> FetchPendingAsync()
    {
        var incoming = await FetchRequestsAsync(WebServiceApiMyFriendRequestsList.INCOMING);
        var outgoing = await FetchRequestsAsync(WebServiceApiMyFriendRequestsList.OUTGOING);
        var pending = Take(await WebServiceApiRelationshipsList.AllAsync(STATUS_PENDING, cancellation));
        return ToEntries([.. incoming, .. outgoing, .. pending.Where(link => link.IsReferent())]);
    }

    private async Task<IEnumerable<Entry>> FetchEmergencyAsync()
    {
        var accepted = await FetchLinksAsync(STATUS_ACCEPTED, link => link.IsEmergencyContact(userId));
        var asked = await FetchLinksAsync(STATUS_PENDING, link => link.IsReferent() && link.IsOutgoing(userId));
        var referents = Take(await new WebServiceApiReferentsList().ReadAsync(cancellation));
        var invites = Take(await new WebServiceApiReferentInvitesList().ReadAsync(cancellation));
        var unreached = referents.Where(referent => !referent.Reachable).Select(referent => referent.Id).ToHashSet();
        return
        [
            .. accepted.Select(one => unreached.Contains(MenuReferents.IdOf(one.link!)) ? one with { status = L.Get("MenuReferents_Unreachable") } : one),
            .. referents.Where(referent => referent.IsExternal).Select(referent => new Entry(null, referent.Name, referent.Subtitle(), getsAlerts: true)),
            .. asked,
            .. invites.Where(invite => invite.IsPending).Select(invite => new Entry(null, invite.Name, MenuReferents.PendingLabel())),
        ];
    }

    private async Task<List<Relationship>> FetchRequestsAsync(string direction) =>
        Take(await PagedFetch.AllAsync((limit, offset) => new WebServiceApiMyFriendRequestsList(direction, limit, offset), cancellation));

    private async Task<IEnumerable<Entry>> FetchLinksAsync(string status, Func<Relationship, bool> isShown) =>
        ToEntries(Take(await WebServiceApiRelationshipsList.AllAsync(status, cancellation)).Where(isShown));

    private IEnumerable<Entry> ToEntries(IEnumerable<Relationship> links) => DedupByOtherUser(links, userId).Select(link => new Entry(link));

    private List<T> Take<T>(List<T>? fetched)
    {
        _failed |= fetched == null;
        return fetched ?? [];
    }

    /// <summary>One row: a link, or else a person outside the program.</summary>
    /// <param name="status">Said under the name, unless the link is a request.</param>
    public sealed record Entry(Relationship? link, string? name = null, string? status = null, bool getsAlerts = false);
}
