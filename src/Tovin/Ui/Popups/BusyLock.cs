namespace Tovin.Ui;

/// <summary>
/// The sign that the program is busy: counted, each owner once. Blocking work shows it at once, quiet work only when
/// it takes long. A watchdog ends it, so that a lost answer never locks anybody out.
/// While the program only reads, the user may go back instead of waiting. Who saves may do so when there is no answer: a form
/// then waits out of the way, and is there again when the server refuses it.
/// </summary>
public sealed class BusyLock(PopupManager popups, Lifetime lifetime)
{
    private static readonly TimeSpan Watchdog = TimeSpan.FromSeconds(60);

    /// <summary>Each owner, and whether it only reads.</summary>
    private readonly Dictionary<object, bool> _owners = [];
    private readonly Latest _timer = new(lifetime);
    private int _plain;
    private bool _isChecking;
    private PopupLock? _popup;

    public bool isLocked => _owners.Count + _plain > 0;

    /// <summary>Locks for an owner, who counts once; without an owner each call counts.</summary>
    public void Lock(object? owner, bool useBlur, double delaySeconds, bool onlyReads = false)
    {
        var first = !isLocked;
        if (owner == null)
            _plain++;
        else if (!_owners.TryAdd(owner, onlyReads))
            return;
        if (delaySeconds <= 0 && _popup == null) // also while quiet work is still waiting to be shown
            Show(useBlur);
        else if (first)
            _timer.After(TimeSpan.FromSeconds(delaySeconds), () => Show(useBlur));
        OfferWayBack();
    }

    public void Unlock(object? owner)
    {
        if (owner != null ? _owners.Remove(owner) : _plain > 0 && _plain-- > 0)
        {
            if (!isLocked)
                End();
            OfferWayBack();
        }
    }

    /// <summary>The program has got no answer to something that was saved, and finds out whether it has arrived.</summary>
    public void SetChecking(bool isChecking)
    {
        _isChecking = isChecking;
        OfferWayBack();
    }

    /// <summary>Runs something under the lock, which shows only when it takes longer than the delay.</summary>
    public async Task<T> RunAsync<T>(Func<Task<T>> work, double delaySeconds)
    {
        var owner = new object();
        Lock(owner, true, delaySeconds);
        try
        {
            return await work();
        }
        finally
        {
            Unlock(owner);
        }
    }

    /// <inheritdoc cref="RunAsync{T}"/>
    public Task RunAsync(Func<Task> work, double delaySeconds) => RunAsync(
        async () =>
        {
            await work();
            return true;
        },
        delaySeconds);

    private void Show(bool useBlur)
    {
        _popup = popups.Interrupt<PopupLock>(useBlur);
        _popup.onLeave += Leave;
        OfferWayBack();
        _timer.After(Watchdog, () =>
        {
            if (_isChecking)
                return; // it says so, and can be left
            AppLog.Warning("[AppManager] The busy lock was held for 60 s and is released");
            End();
        });
    }

    private bool onlyReads => _plain == 0 && !_owners.ContainsValue(false);

    private void OfferWayBack() => _popup?.OfferWayOut(onlyReads ? PopupLock.WayOut.Back : _isChecking ? PopupLock.WayOut.GoOn : PopupLock.WayOut.None);

    private void Leave()
    {
        var isRead = onlyReads;
        End();
        if (isRead)
            BackKey.Press(mayMinimise: false);
        else if (popups.topPopup is { IsEnabled: false } form)
            popups.SetAside(form);
    }

    private void End()
    {
        _owners.Clear();
        _plain = 0;
        _timer.Stop();
        _popup?.ClosePopup();
        _popup = null;
    }
}
