using static Tovin.Social.Relationship;

namespace Tovin.Social;

/// <summary>What a link means for the signed-in user: its direction, its state, and who is on the other side.</summary>
public static class RelationshipExtensions
{
    /// <summary>The types of link over which alerts are sent.</summary>
    public static bool IsReferentType(string? type) => type is TYPE_REFERENT or TYPE_TUTOR or TYPE_CAREGIVER;

    /// <summary>A person without a name goes by a number.</summary>
    public static string NameOrNumber(string? name, int userId) => string.IsNullOrEmpty(name) ? $"#{userId}" : name;

    extension(Relationship? link)
    {
        public bool IsReferent() => IsReferentType(link?.Type);

        public bool IsPending() => link?.Status == STATUS_PENDING;

        public bool IsAccepted() => link?.Status == STATUS_ACCEPTED;

        public bool IsBlocked() => link?.Status == STATUS_BLOCKED;

        public bool IsIncoming(int currentUserId) => link?.ToUserId == currentUserId;

        public bool IsOutgoing(int currentUserId) => link?.FromUserId == currentUserId;

        /// <summary>Whether the other person gets the user's alerts. Who has asked the user for help does not.</summary>
        public bool IsEmergencyContact(int currentUserId) => link.IsReferent() && link.IsAccepted() && link.IsOutgoing(currentUserId);

        public int OtherUserId(int currentUserId) => (link.IsOutgoing(currentUserId) ? link?.ToUserId : link?.FromUserId) ?? 0;

        public string? OtherUserDisplayName(int currentUserId) => link.IsOutgoing(currentUserId) ? link?.ToUserDisplayName : link?.FromUserDisplayName;

        /// <summary>The name to show, never empty.</summary>
        public string OtherUserName(int currentUserId) => NameOrNumber(link.OtherUserDisplayName(currentUserId), link.OtherUserId(currentUserId));

        public string? OtherUserAvatarUrl(int currentUserId) => link.IsOutgoing(currentUserId) ? link?.ToUserAvatarUrl : link?.FromUserAvatarUrl;

        /// <summary>The text id of the line that says who waits for whom; none for a link that is no request.</summary>
        public string? PendingStatusLocKey(int currentUserId)
        {
            if (!link.IsPending())
                return null;
            if (link.IsIncoming(currentUserId))
                return link.IsReferent() ? "MenuContacts_PendingReferent_Incoming" : "MenuContacts_Pending_Incoming";
            if (link.IsOutgoing(currentUserId))
                return link.IsReferent() ? "MenuContacts_PendingReferent_Outgoing" : "MenuContacts_Pending_Outgoing";
            return null;
        }
    }
}
