using Tovin.Accounts;

namespace Tovin.Notifications;

/// <summary>Tells the user things, now or at a set time, as far as he or she wants to hear of them: in a popup, as a notice, or both.</summary>
public sealed partial class NotificationsManager : IAccountData
{
    private readonly AppManager _app = AppManager.instance!;
    private readonly Account _account;
    private readonly NotificationSchedule _schedule;
    private readonly HashSet<Type> _openPopups = [];

    public NotificationsManager(Account account)
    {
        _account = account;
        preferences = new NotificationPreferences(account);
        notices = new NoticeBoard(account);
        if (isSignedIn)
            notices.TakeOverDesktop();
        _schedule = new NotificationSchedule(account, ShowEntry);
        account.onLoaded.Listen(account.lifetime, FollowTheDay);
    }

    /// <summary>The names are stored, here and at the server.</summary>
    public enum Type
    {
        AgendaReminder = 0,
        EveningMoodCheck = 1,
        EnergyDailyThreshold = 2,
        PauseSuggestion = 3,
        NoiseAlert = 4,
        TodoReminder = 5,
        Message = 6,
        RelationshipRequest = 7,
        TimerFinished = 8,
        CalendarSource = 9,
        BrightLightAlert = 15,
    }

    public NotificationPreferences preferences { get; }

    public NoticeBoard notices { get; }

    private bool isSignedIn => _account is { userId: > 0, hasEnded: false };

    public Task LoadAsync() => preferences.LoadAsync();

    public void Forget() => CancelAllLocal();

    public bool IsEnabled(Type type) => preferences.IsEnabled(type);

    /// <summary>Tells something now, in the ways of its type.</summary>
    /// <param name="forcePopup">Shows the popup even when the type is switched off.</param>
    public void Fire(Type type, string title, string body, bool forcePopup = false)
    {
        if (!isSignedIn || !(forcePopup || IsEnabled(type)))
            return;
        ShowPopup(type, title, body);
        if (HasPopup(type) || type is Type.EveningMoodCheck or Type.TodoReminder)
            ShowOnDevice(type, title, body, hasPopup: HasPopup(type));
    }

    public void FirePopupOnly(Type type, string title, string body)
    {
        if (isSignedIn && IsEnabled(type))
            ShowPopup(type, title, body);
    }

    /// <summary>Has a notice shown at a time, also after a restart. Answers what cancels it, or 0 when none will come.</summary>
    public int ScheduleLocal(Type type, string title, string body, DateTime utc) =>
        isSignedIn && IsEnabled(type) ? _schedule.Add(type, utc, title, body) : 0;

    public void CancelScheduled(int deviceId) => _schedule.Remove(deviceId);

    /// <summary>Shows the scheduled notices whose time has come, without waiting for the next look at the clock.</summary>
    public void ShowDueNotices() => _schedule.ShowDue(Clock.UtcNow);

    /// <summary>Nothing of this user stays on the desktop or comes there later.</summary>
    public void CancelAllLocal()
    {
        _schedule.Clear();
        notices.Clear();
    }

    private static bool HasPopup(Type type) => type is Type.PauseSuggestion or Type.NoiseAlert or Type.TimerFinished or Type.BrightLightAlert;

    /// <summary>The timer rings by itself.</summary>
    private static AudioVolumes.Channel? SoundOf(Type type) => type switch
    {
        Type.TimerFinished => null,
        Type.NoiseAlert => AudioVolumes.Channel.DetectionNoise,
        Type.BrightLightAlert => AudioVolumes.Channel.DetectionLight,
        _ => AudioVolumes.Channel.Notifications,
    };

    /// <summary>It waits while a popup cannot be left: it must not cover the button that takes an alert back.</summary>
    private void ShowPopup(Type type, string title, string body)
    {
        if (!HasPopup(type) || !_openPopups.Add(type))
            return;
        _app.shell.WhenAtRest(_account.lifetime, () => _app.popupManager.topPopup is not { isClosable: false }, () =>
        {
            _app.popupManager.TellUnasked(title, body).onClosed += () => _openPopups.Remove(type);
            if (SoundOf(type) is { } channel)
                InterfaceSounds.instance.PlayAlert(channel);
        });
    }

    private void ShowEntry(NotificationSchedule.Entry entry)
    {
        var open = _app.dailyNotices.Find(notice => notice.tap?.name == entry.tap)?.tap?.open;
        var day = Clock.At(DateTime.SpecifyKind(entry.utc, DateTimeKind.Utc)).Date;
        ShowOnDevice(entry.type, entry.title, entry.text, open == null ? null : () => open(day));
    }

    private void ShowOnDevice(Type type, string title, string body, Action? open = null, bool hasPopup = false)
    {
        if (IsEnabled(type))
            notices.Show($"{type}_{Clock.Now:yyyyMMdd}", title, body, open, hasPopup: hasPopup);
    }
}
