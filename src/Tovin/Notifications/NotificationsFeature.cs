namespace Tovin.Notifications;

/// <summary>What the program and the server tell the user of their own accord.</summary>
public static class NotificationsFeature
{
    extension(AppManager app)
    {
        public NotificationsManager notificationsManager => app.account.Get<NotificationsManager>();
    }

    public static void AddTo(AppManager app)
    {
        app.menuManager.Add<MenuNotifications>(MenuId.MenuNotifications);
        app.userManager.Add(account => new NotificationsManager(account));
        app.userManager.Add(account => new PushChannel(account));
    }
}
