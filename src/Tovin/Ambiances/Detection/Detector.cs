using Tovin.Accounts;
using Tovin.Notifications;
using Type = Tovin.Notifications.NotificationsManager.Type;

namespace Tovin.Ambiances;

/// <summary>
/// Adds up the time above a threshold within a sliding period, and raises an alert when it is too much.
/// It measures only while somebody has a use for it: its screen is open, or its alert is switched on.
/// </summary>
public abstract class Detector : IAccountData
{
    private const string WidgetReason = "widget";
    private const string AlertReason = "alert";

    /// <summary>A longer gap between two readings, such as the computer's sleep, was not measured.</summary>
    private static readonly TimeSpan LongestCredit = TimeSpan.FromSeconds(0.4);

    private readonly Type _alert;
    private readonly HashSet<string> _activeReasons = [];
    private readonly Queue<(long time, TimeSpan credit)> _samples = new();
    private TimeSpan _cumulative;
    private long? _lastReading;
    private long? _lastAlert;
    private Lifetime? _measuring;
    private Task _measured = Task.CompletedTask;

    protected Detector(Account account, Type alert, string settingsPrefix)
    {
        (this.account, _alert, settings) = (account, alert, new DetectionSettings(settingsPrefix));
        AppPermissions.onChanged.Listen(account.lifetime, Refresh);
        Shell.current!.onWindowActivated.Listen(account.lifetime, Refresh); // a device may have been plugged in
    }

    public DetectionSettings settings { get; }

    /// <summary>Raised after each reading, and when measuring begins, ends or fails.</summary>
    public Signal onChanged { get; } = new();

    /// <summary>How full the gauge is, from 0 to 1.</summary>
    public abstract float gaugeLevel { get; }

    public virtual bool hasPermission => AppPermissions.IsGranted(device);

    public abstract string noDeviceTextId { get; }

    /// <summary>The last attempt has found nothing to measure with.</summary>
    public bool isDeviceMissing { get; protected set; }

    /// <summary>Whether the gauge tells how things are. One that stands still for want of a device must not pass for a quiet room.</summary>
    public virtual bool canMeasure => !isDeviceMissing && hasPermission;

    public double cumulativeSec => _cumulative.TotalSeconds;

    public int durationSec => settings.duration * 10;

    protected Account account { get; }

    protected abstract AppPermissions.Kind device { get; }

    protected abstract TimeSpan sampleInterval { get; }

    protected virtual bool isSuspended => false;

    /// <summary>Whether the user has opened its screen or switched on its alert since the sign-in.</summary>
    protected bool isAskedFor { get; private set; }

    /// <summary>After an alert there is no other for as long as it took to raise it.</summary>
    protected bool isCoolingDown => _lastAlert is { } last && Clock.provider.GetElapsedTime(last).TotalSeconds < durationSec;

    private NotificationsManager notifications => account.Get<NotificationsManager>();

    public Task LoadAsync()
    {
        notifications.preferences.onChanged.Listen(account.lifetime, FollowAlertSwitch);
        FollowAlertSwitch();
        return Task.CompletedTask;
    }

    /// <summary>Measures for as long as a screen lives, and shows alerts meanwhile even when they are switched off.</summary>
    public void ServeWidget(Lifetime widget)
    {
        isAskedFor = true;
        RequestActive(WidgetReason);
        widget.OnEnd(() => RequestInactive(WidgetReason));
    }

    /// <summary>For developers: the next reading raises the alert.</summary>
    public void DebugFillWindow()
    {
        EmptyWindow();
        Credit(Clock.provider.GetTimestamp(), TimeSpan.FromSeconds(durationSec));
        _lastAlert = null;
    }

    public void DebugFireAlert() => TriggerAlert(durationSec);

    /// <summary>Begins or ends the measuring as things stand now. A device that was missing is looked for again.</summary>
    protected void Refresh()
    {
        if (_activeReasons.Count == 0 || !hasPermission || isSuspended)
        {
            _measuring?.End();
        }
        else if (_measuring is not { hasEnded: false } && !account.hasEnded)
        {
            var (measuring, former) = (_measuring = account.lifetime.CreateChild(), _measured);
            measuring.Run(() => _measured = RunAsync(former, measuring));
        }
        onChanged.Raise();
    }

    /// <summary>Opens the device, takes readings until it is cancelled or finds no device, and closes it.</summary>
    protected abstract Task MeasureAsync(CancellationToken closing);

    /// <summary>Takes a reading into the window. It stands for the time since the one before.</summary>
    protected void Count(bool isTooMuch)
    {
        var now = Clock.provider.GetTimestamp();
        var credit = _lastReading is { } last ? Clock.provider.GetElapsedTime(last, now) : sampleInterval;
        _lastReading = now;
        if (isTooMuch)
            Credit(now, credit < LongestCredit ? credit : LongestCredit);
        while (_samples.TryPeek(out var oldest) && Clock.provider.GetElapsedTime(oldest.time, now).TotalMinutes > settings.period)
            _cumulative -= _samples.Dequeue().credit;
        if (cumulativeSec < durationSec || isCoolingDown)
            return;
        TriggerAlert(cumulativeSec);
        EmptyWindow();
        _lastAlert = now;
    }

    private void RequestActive(string reason)
    {
        _activeReasons.Add(reason);
        Refresh();
    }

    private void RequestInactive(string reason)
    {
        if (_activeReasons.Remove(reason))
            Refresh();
    }

    private void FollowAlertSwitch()
    {
        if (!notifications.IsEnabled(_alert))
        {
            RequestInactive(AlertReason);
        }
        else if (!_activeReasons.Contains(AlertReason))
        {
            var switches = Shell.current!.popups.topPopup as PopupNotificationSettings; // else it came from the server
            isAskedFor |= switches != null;
            RequestActive(AlertReason);
            switches?.lifetime.Run(() => SeeThatAlertCanComeAsync(switches.lifetime.closing));
        }
    }

    /// <summary>Who has just asked for the alert must not wait for one that cannot come.</summary>
    private async Task SeeThatAlertCanComeAsync(CancellationToken closing)
    {
        if (!hasPermission && !await AppPermissions.AskAsync(device))
        {
            if (!account.hasEnded && notifications.IsEnabled(_alert))
                await notifications.preferences.SetEnabledAsync(_alert, false);
            return;
        }
        await Task.WhenAny(_measured).WaitAsync(closing); // without a device it ends at once
        if (isDeviceMissing)
            Shell.current!.popups.Tell(null, L.Get(noDeviceTextId));
    }

    private async Task RunAsync(Task former, Lifetime measuring)
    {
        await Task.WhenAny(former); // it may still be closing the device
        try
        {
            if (!measuring.hasEnded)
                await MeasureAsync(measuring.closing);
        }
        finally
        {
            measuring.End();
            EmptyWindow();
            _lastReading = null;
            onChanged.Raise();
        }
    }

    private void TriggerAlert(double cumulative)
    {
        var body = L.Get($"Notification_{_alert}_Body").Replace("%TIME1%", $"{Math.Round(cumulative)}").Replace("%TIME2%", $"{settings.period}");
        notifications.Fire(_alert, L.Get($"Notification_{_alert}_Title"), body, forcePopup: _activeReasons.Contains(WidgetReason));
    }

    private void Credit(long time, TimeSpan credit)
    {
        _samples.Enqueue((time, credit));
        _cumulative += credit;
    }

    private void EmptyWindow()
    {
        _samples.Clear();
        _cumulative = TimeSpan.Zero;
    }
}
