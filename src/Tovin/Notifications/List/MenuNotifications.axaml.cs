namespace Tovin.Notifications;

/// <summary>What has happened lately, the newest first. It follows the pushes while it is open.</summary>
public partial class MenuNotifications : Menu
{
    private const int ShownRows = 100;

    private readonly AppManager _app = AppManager.instance!;
    private readonly Latest _load;
    private IReadOnlyList<AppNotification> _rows = [];

    public MenuNotifications()
    {
        InitializeComponent();
        _load = new Latest(lifetime);
        _notice.ShowLoading(lifetime);
        _markAllRead.Click += (_, _) => _app.Run(() => MarkAsync(new WebServiceApiNotificationsMarkAllRead()));
        PushDispatcher.OnIncoming.Listen(lifetime, push =>
        {
            if (push is null or { isListed: true })
                Refresh();
        });
        Clock.onDayChanged.Listen(lifetime, () => _list.SetRows(_rows, MakeRow)); // what came today has come yesterday
    }

    public override bool showsNavBar => true;

    public override void Activation() => Refresh();

    private void Refresh() => _load.Run(LoadAsync);

    private async Task LoadAsync(CancellationToken cancellation)
    {
        if (await new WebServiceApiNotificationsList(unreadOnly: false, ShownRows, 0).ReadAsync(cancellation) is not { items: var rows })
        {
            _notice.ShowFailure(Refresh);
            return;
        }
        _notice.Show(rows.Count == 0 ? "MenuNotifications_Empty" : null);
        _list.SetRows(_rows = rows, MakeRow);
        var hasUnread = rows.Exists(row => !row.isRead);
        if (!hasUnread && _markAllRead.IsFocused)
            Focus();
        _markAllRead.IsEnabled = hasUnread;
    }

    private NotificationRow MakeRow(AppNotification notification)
    {
        var row = new NotificationRow();
        row.SetData(notification);
        row.Click += (_, _) =>
        {
            if (!notification.isRead)
                _app.Run(() => MarkAsync(new WebServiceApiNotificationMarkRead(notification.id)));
            PushDispatcher.BuildNavigation(notification)?.Invoke();
        };
        return row;
    }

    private async Task MarkAsync(WebServiceApiBase call)
    {
        if (!await _app.SaveInBackgroundAsync(call.RunAsync()))
            return;
        NavBarUnreadBadge.RefreshAll();
        if (!lifetime.hasEnded)
            Refresh();
    }
}
