namespace Tovin.Social;

/// <summary>How many friend requests wait for the user's answer.</summary>
public sealed class SocialPendingBadge() : CountBadge(_refreshRequested, "Accessibility_PendingCount")
{
    private static readonly Signal _refreshRequested = new();

    public static void RefreshAll() => _refreshRequested.Raise();

    protected override async Task<int?> CountAsync(CancellationToken cancellation) =>
        (await new WebServiceApiMyFriendRequestsList(WebServiceApiMyFriendRequestsList.INCOMING, limit: 1, offset: 0).ReadAsync(cancellation))?.total;
}
