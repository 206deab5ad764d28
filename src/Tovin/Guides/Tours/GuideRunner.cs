using Tovin.Social;

namespace Tovin.Guides;

/// <summary>Decides when a guide starts: the first unseen one of a screen or popup, once nothing else has happened for a moment.</summary>
public sealed class GuideRunner
{
    public const double SETTLE_SECONDS = 0.6;

    private readonly AppManager _app;
    private Lifetime? _pending;
    private Lifetime? _playing;

    public GuideRunner(AppManager app)
    {
        _app = app;
        app.menuManager.onMenuReady.Listen(app.lifetime, OnMenuReady);
        app.menuManager.onCurrentChanged.Listen(app.lifetime, () => _pending?.End());
        app.popupManager.onPopupOpened.Listen(app.lifetime, OnPopupOpened);
    }

    public bool isRunning => run != null;

    /// <summary>A guide is being played, or the current screen may be about to get one: what else is unasked must wait.</summary>
    public bool hasTheFloor => isRunning || _pending is { hasEnded: false };

    /// <summary>A guide has begun or ended.</summary>
    public Signal onRunningChanged { get; } = new();

    internal GuideRun? run { get; private set; }

    /// <summary>Made for the first guide, and kept.</summary>
    internal GuideOverlay overlay => field ??= new GuideOverlay(_app.shell);

    private bool mayStart => !isRunning && _app.shell.mayInterrupt && AppGuideService.languageSupported;

    public void OfferCurrentMenu() => OnMenuReady(_app.menuManager.currentMenu);

    /// <summary>Plays a guide over the current screen, seen or not.</summary>
    public void Replay(AppGuide guide)
    {
        if (!isRunning && _app.menuManager.currentMenu is { } menu)
            PlayWhenQuiet(BeginPending(menu), null, () => guide);
    }

    private void OnMenuReady(Menu? menu)
    {
        if (menu != null && mayStart)
            Offer(BeginPending(menu), $"{menu.m_menuId}", null);
    }

    private void OnPopupOpened(Popup popup)
    {
        if (popup is PopupAlert) // whoever calls for help has no mind for a tour
        {
            _pending?.End();
            _playing?.End();
        }
        else if (mayStart)
        {
            Offer(popup.lifetime.CreateChild(), popup.GetType().Name, popup);
        }
    }

    private Lifetime BeginPending(Menu menu)
    {
        _pending?.End();
        return _pending = menu.lifetime.CreateChild();
    }

    private void Offer(Lifetime wait, string trigger, Popup? host) => wait.Run(async () =>
    {
        await _app.guideService.RefreshAsync().WaitAsync(wait.closing);
        if (wait.hasEnded || _app.guideService.NextFor(trigger) == null)
            wait.End();
        else // meanwhile the user may switch the guide off, or choose English
            PlayWhenQuiet(wait, host, () => mayStart ? _app.guideService.NextFor(trigger) : null);
    });

    /// <param name="host">The popup that the guide explains; any other one is waited for.</param>
    private void PlayWhenQuiet(Lifetime wait, Popup? host, Func<AppGuide?> choose)
    {
        var quiet = new Latest(wait);
        _app.popupManager.onTopChanged.Listen(wait, Restart);
        _app.menuManager.onMenuReady.Listen(wait, Restart);
        Restart();

        void Restart() => quiet.After(TimeSpan.FromSeconds(SETTLE_SECONDS), () =>
        {
            if (_app.menuManager.isInTransition || _app.popupManager.topPopup != host)
                return;
            wait.End();
            if (!_app.shell.hands.areWriting && choose() is { } guide) // it would take the keyboard; the next time will do
                Play(guide, host);
        });
    }

    /// <summary>A guide that is cut short by an alert or by the end of its account stays unseen, like one of which no step could be shown.</summary>
    private void Play(AppGuide guide, Popup? host)
    {
        _pending?.End();
        var playing = _playing = _app.account.lifetime.CreateChild();
        var begun = run = new GuideRun(guide, host, _app.shell, overlay, playing);
        onRunningChanged.Raise();
        playing.OnEnd(() =>
        {
            run = null;
            overlay.Hide();
            onRunningChanged.Raise();
        });
        playing.Run(async () =>
        {
            try
            {
                if (!await begun.PlayAsync())
                    return;
            }
            finally
            {
                playing.End();
            }
            AppGuideService.MarkSeen(guide.id);
            OfferCurrentMenu();
        });
    }
}
