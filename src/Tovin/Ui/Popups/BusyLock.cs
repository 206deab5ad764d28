namespace Tovin.Ui;

/// <summary>
/// The sign that the program is busy: counted, each owner once. Blocking work shows it at once, quiet work only when
/// it takes long. A watchdog ends it, so that a lost answer never locks anybody out.
/// While the program only reads, the user may go back instead of waiting. Who saves may do so when there is no answer: a form
/// then waits out of the way, and is there again when the server refuses it.
/// </summary>
public sealed class BusyLock(PopupManager popups, Lifetime lifetime) : IView
{
    private static readonly TimeSpan Watchdog = TimeSpan.FromSeconds(60);

    private readonly Dictionary<object, Work> _owners = [];
    private readonly Latest _timer = new(lifetime);
    private int _plain;
    private bool _isChecking;
    private PopupLock? _popup;

    /// <summary>What an owner does while it holds the lock.</summary>
    public enum Work
    {
        /// <summary>What must not be left half-way.</summary>
        Blocks,
        Saves,
        Reads,
    }

    public Lifetime lifetime { get; } = lifetime;

    /// <summary>Something that was saved has no answer yet, and would be asked for no longer.</summary>
    public LeaveQuestion? leaveQuestion => _isChecking ? LeaveQuestion.saving : null;

    public bool isLocked => _owners.Count + _plain > 0;

    /// <summary>Locks for an owner, who counts once; without an owner each call counts.</summary>
    public void Lock(object? owner, bool useBlur, double delaySeconds, Work work = Work.Blocks)
    {
        var first = !isLocked;
        if (owner == null)
            _plain++;
        else if (!_owners.TryAdd(owner, work))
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
    public async Task<T> RunAsync<T>(Func<Task<T>> work, double delaySeconds, Work kind = Work.Blocks)
    {
        var owner = new object();
        Lock(owner, true, delaySeconds, kind);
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
    public Task RunAsync(Func<Task> work, double delaySeconds, Work kind = Work.Blocks) => RunAsync(
        async () =>
        {
            await work();
            return true;
        },
        delaySeconds,
        kind);

    private void Show(bool useBlur)
    {
        _popup = popups.Interrupt<PopupLock>(useBlur);
        _popup.onLeave += Leave;
        OfferWayBack();
        _timer.After(Watchdog, () =>
        {
            if (canGoOn)
                return; // it says so, and can be left
            AppLog.Warning("[AppManager] The busy lock was held for 60 s and is released");
            End();
        });
    }

    private bool onlyReads => _plain == 0 && _owners.Values.All(work => work == Work.Reads);

    private bool canGoOn => _isChecking && _plain == 0 && !_owners.ContainsValue(Work.Blocks);

    private void OfferWayBack() => _popup?.OfferWayOut(onlyReads ? PopupLock.WayOut.Back : canGoOn ? PopupLock.WayOut.GoOn : PopupLock.WayOut.None);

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
