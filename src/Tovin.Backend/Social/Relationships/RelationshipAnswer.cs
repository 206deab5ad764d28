/*
 * Turns a relationship into what one of its two people may see of it. The caller passes the
 * filings separately, because they may be gathered from several links with the same person.
 */
namespace Tovin.Backend;

/// <summary>A link as one of its two people sees it. Mood and availability are for accepted contacts only.</summary>
sealed record RelationshipAnswer(
    int Id,
    int FromUserId,
    int ToUserId,
    string Type,
    string Status,
    string Source,
    DateTime CreatedAt,
    DateTime UpdatedAt,
    DateTime? RespondedAt,
    string FromUserDisplayName,
    string? FromUserAvatarUrl,
    string ToUserDisplayName,
    string? ToUserAvatarUrl,
    IReadOnlyList<int> CategoryIds,
    IReadOnlyList<string> OtherUserGlobalRoles,
    string? OtherUserCanTalk,
    string? OtherUserEmotion)
{
    /// <summary>
    /// The link must be loaded with both people, and the filings with their categories. Filings
    /// belong to both sides, so only those in the viewer's categories are kept; several links may
    /// share a category, hence the removal of duplicates.
    /// </summary>
    public static RelationshipAnswer Of(Relationship link, int viewerId, IEnumerable<Filing> filings)
    {
        var (other, isAccepted) = (link.Other(viewerId), link.Status == LinkStatus.Accepted);
        return new(
            link.Id,
            link.FromId,
            link.ToId,
            link.Type,
            link.Status,
            link.IsAssigned ? "admin_assign" : "manual",
            link.CreatedAt,
            link.UpdatedAt,
            link.RespondedAt,
            link.From.DisplayName,
            link.From.AvatarUrl,
            link.To.DisplayName,
            link.To.AvatarUrl,
            [.. filings.Where(filing => filing.Category.AccountId == viewerId).Select(filing => filing.CategoryId).Distinct().Order()],
            PeopleRoutes.RolesOf(other),
            isAccepted ? other.CanTalk : null,
            isAccepted ? other.Emotion : null);
    }
}
