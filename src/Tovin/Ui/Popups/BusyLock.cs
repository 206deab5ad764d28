namespace Tovin.Ui;

/// <summary>
/// The sign that the program is busy: counted, each owner once. Blocking work shows it at once, quiet work only when
/// it takes long. A watchdog ends it, so that a lost answer never locks anybody out.
/// </summary>
public sealed class BusyLock(PopupManager popups)
{
    private static readonly TimeSpan Watchdog = TimeSpan.FromSeconds(60);

    private readonly HashSet<object> _owners = [];
    private int _plain;
    private PopupLock? _popup;
    private ITimer? _timer;

    public bool isLocked => _owners.Count + _plain > 0;

    /// <summary>Locks for an owner, who counts once; without an owner each call counts.</summary>
    public void Lock(object? owner, bool useBlur, double delaySeconds)
    {
        var first = !isLocked;
        if (owner == null)
            _plain++;
        else if (!_owners.Add(owner))
            return;
        if (!first)
            return;
        if (delaySeconds <= 0)
            Show(useBlur);
        else
            After(TimeSpan.FromSeconds(delaySeconds), () => Show(useBlur));
    }

    public void Unlock(object? owner)
    {
        if (owner != null ? _owners.Remove(owner) : _plain > 0 && _plain-- > 0)
        {
            if (!isLocked)
                End();
        }
    }

    private void Show(bool useBlur)
    {
        _popup = popups.OpenPopup<PopupLock>(PopupManager.PopupId.Lock, useBlur);
        After(Watchdog, () =>
        {
            AppLog.Warning("[AppManager] The busy lock was held for 60 s and is released");
            _owners.Clear();
            _plain = 0;
            End();
        });
    }

    private void End()
    {
        _timer?.Dispose();
        _timer = null;
        _popup?.ClosePopup();
        _popup = null;
    }

    private void After(TimeSpan delay, Action action)
    {
        _timer?.Dispose();
        _timer = UiTimer.Once(delay, action);
    }
}
