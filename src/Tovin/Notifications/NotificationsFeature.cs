namespace Tovin.Notifications;

/// <summary>What the program and the server tell the user of their own accord.</summary>
public static class NotificationsFeature
{
    extension(AppManager app)
    {
        public NotificationsManager notificationsManager => app.account.Get<NotificationsManager>();

        /// <summary>Each feature adds the pushes that are about it.</summary>
        public PushKinds pushKinds => app.Get<PushKinds>();

        /// <summary>The same for what is told once a day.</summary>
        public List<DailyNotice> dailyNotices => app.Get<List<DailyNotice>>();
    }

    public static void AddTo(AppManager app)
    {
        app.Add(new PushKinds());
        app.Add(new List<DailyNotice>());
        app.menuManager.Add<MenuNotifications>();
        app.userManager.Add(account => new NotificationsManager(account));
        app.userManager.Add(account => new PushChannel(account));
        app.userManager.Add(account => new UnreadNotifications(account));
        app.userManager.onAccountChanged.Listen(app.lifetime, () =>
            app.shell.root.navBar.SetBadge(NavBar.NavBarElemType.Social, app.userManager.userId > 0 ? new NavBarUnreadBadge() : null));
    }
}
