/*
 * Ties the badge to the PendingRequests of the current account, which reads the number of incoming
 * friend requests from the server.
 */
using Tovin.Accounts;
using Tovin.Notifications;

namespace Tovin.Social;

/// <summary>How many friend requests wait for the user's answer.</summary>
public sealed class SocialPendingBadge() : CountBadge(count, "Accessibility_PendingCount")
{
    /// <summary>
    /// Looked up at each use, so it follows the account of that moment.
    /// </summary>
    private static PendingRequests count => AppManager.instance!.account.Get<PendingRequests>();

    public static void RefreshAll() => count.Refresh();
}

internal sealed class PendingRequests(Account account) : ServerCount(account)
{
    protected override bool IsChangedBy(Push push) => push.IsAboutContacts();

    /// <summary>
    /// Only the total is read, hence the limit of 1.
    /// </summary>
    protected override async Task<int?> CountAsync(CancellationToken cancellation) =>
        (await new WebServiceApiMyFriendRequestsList(WebServiceApiMyFriendRequestsList.INCOMING, limit: 1, offset: 0).ReadAsync(cancellation))?.total;
}
