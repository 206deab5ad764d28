/*
 * Shows the total of unread notifications, and refreshes every attached badge through one static
 * signal.
 */
using Tovin.Notifications;

namespace Tovin.Social;

/// <summary>How many notifications are unread.</summary>
public sealed class NavBarUnreadBadge() : CountBadge(_refreshRequested, "Accessibility_UnreadCount")
{
    private static readonly Signal _refreshRequested = new();

    public static void RefreshAll() => _refreshRequested.Raise();

    /// <summary>
    /// One item is enough, because only the total is read.
    /// </summary>
    protected override async Task<int?> CountAsync(CancellationToken cancellation) =>
        (await new WebServiceApiNotificationsList(unreadOnly: true, limit: 1, offset: 0).ReadAsync(cancellation))?.total;
}
