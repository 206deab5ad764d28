using Tovin.Accounts;

namespace Tovin.Notifications;

/// <summary>How many notifications are unread.</summary>
public sealed class NavBarUnreadBadge() : CountBadge(count, "Accessibility_UnreadCount")
{
    private static UnreadNotifications count => AppManager.instance!.account.Get<UnreadNotifications>();

    public static void RefreshAll() => count.Refresh();
}

internal sealed class UnreadNotifications(Account account) : ServerCount(account)
{
    /// <summary>
    /// Only what is listed counts, and what has no words may have taken some of it away. Of a chat before the user's eyes a read mark is
    /// already on its way.
    /// </summary>
    protected override bool IsChangedBy(Push push) => push.title == "" || (push.isListed && !push.kind.isSeen(push));

    protected override async Task<int?> CountAsync(CancellationToken cancellation) =>
        (await new WebServiceApiNotificationsList(unreadOnly: true, limit: 1, offset: 0).ReadAsync(cancellation))?.total;
}
