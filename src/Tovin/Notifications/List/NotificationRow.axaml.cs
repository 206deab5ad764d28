using Avalonia.Controls;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Notifications;

/// <summary>One notification: the icon of its kind, what it says, when it came, and a dot while it is unread.</summary>
public partial class NotificationRow : Button
{
    public NotificationRow() => InitializeComponent();

    protected override Type StyleKeyOverride => typeof(Button);

    public void SetData(AppNotification notification)
    {
        (_title.Text, _body.Text) = (notification.title, notification.body);
        _time.Text = notification.createdAt is { } time ? Describe(time) : null;
        _unread.IsVisible = !notification.isRead;
        _title.Classes.Set("strong", !notification.isRead);
        Look.SetIcon(_plate, notification.kind.icon);
        if (notification.kind.isUrgent)
            _plate.Foreground = UISkinManager.GetBrush(SkinColorDefinitions.Alert);
        else
            _plate.Classes.Add("palette1");
        string?[] words = [notification.isRead ? null : L.Get("MenuNotifications_Unread"), _title.Text, _body.Text, _time.Text];
        AccessibleElement.Ensure(this).runtimeLabel = string.Join(", ", words.Where(word => !string.IsNullOrEmpty(word)));
    }

    private static string Describe(DateTime time)
    {
        var day = UtilsDateFormat.GetLocalizedDateTime(UtilsDateFormat.DatePattern.ABREVIATION, time, hourIfToday: true, yesterday: true, Clock.Now);
        return time.Date == Clock.Now.Date ? day : $"{day} · {UtilsDateFormat.GetTimeToString(time)}";
    }
}
