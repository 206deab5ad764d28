using Avalonia.Controls;
using Avalonia.Threading;
using Avalonia.VisualTree;
using static Tovin.Guides.AppGuide;
using static Tovin.Guides.GuideCharacter;

namespace Tovin.Guides;

/// <summary>One playing of a guide: for each step it waits for the target, shows the bubble, and watches the user and the screen.</summary>
internal sealed class GuideRun
{
    public const double NEXT_ANCHOR_WAIT_SECONDS = 2;
    public const double TAP_ANCHOR_WAIT_SECONDS = 6;
    public const double PENDING_ANCHOR_WAIT_SECONDS = 8;

    /// <summary>Nobody tells when a target comes or goes, so it is looked for this often.</summary>
    private static readonly TimeSpan LookPeriod = TimeSpan.FromSeconds(0.05);

    private readonly Popup? _host;
    private readonly Shell _shell;
    private readonly GuideOverlay _overlay;
    private readonly Lifetime _lifetime;
    private TaskCompletionSource _news = new();
    private Lifetime? _hooks;

    /// <summary>The popup that was on top during the step before: the guide has led there, so it is not in the way.</summary>
    private Popup? _inUse;

    /// <summary>The screen of the step before.</summary>
    private Menu? _screen;
    private int _shownCount;
    private bool _next;
    private bool _skip;
    private bool _acted;
    private int _tuto = -1;

    /// <param name="host">The popup that has started the guide; none for the guide of a screen.</param>
    public GuideRun(AppGuide guide, Popup? host, Shell shell, GuideOverlay overlay, Lifetime lifetime)
    {
        (this.guide, _host, _shell, _overlay, _lifetime) = (guide, host, shell, overlay, lifetime);
        overlay.onNext.Listen(lifetime, () => Tell(ref _next, true));
        overlay.onSkip.Listen(lifetime, () => Tell(ref _skip, true));
        overlay.onTuto.Listen(lifetime, index => Tell(ref _tuto, index));
        shell.popups.onTopChanged.Listen(lifetime, () => _news.TrySetResult());
        shell.menus.onMenuReady.Listen(lifetime, () => _news.TrySetResult());
    }

    public AppGuide guide { get; }

    private Popup? topPopup => _shell.popups.topPopup;

    private (Menu? menu, Popup? popup) place => (_shell.menus.currentMenu, topPopup);

    private bool isBusy => _shell.menus.isInTransition || (topPopup != null && topPopup != _host);

    private bool isInTheWay => isBusy && (_shell.menus.isInTransition || topPopup != _inUse);

    private bool isHostClosed => _host is { isOpen: false };

    /// <summary>False when no step could be shown, or the guide has lost its way.</summary>
    public async Task<bool> PlayAsync()
    {
        for (var index = 0; index < guide.steps.Count && !_skip; index++)
        {
            var targets = await FindTargetsAsync(index);
            if (targets != null)
                await PlayStepAsync(guide.steps[index], targets);
            if (_shownCount > 0 && !_skip && HasLostItsWay(guide.steps[index], wasShown: targets != null))
                return false;
        }
        if (_skip)
            AccessibilityManager.Announce(L.Get("Guide_Left"), nameof(GuideOverlay)); // the keyboard may stay where it is
        else if (_shownCount > 0 && guide.end != "")
            await PlayEndAsync();
        return _shownCount > 0;
    }

    /// <summary>
    /// The user has gone to another screen without being led there, or a step on which the rest builds could not be done.
    /// The bubble must not come back out of the blue then, and tell of a list that was never saved.
    /// </summary>
    private bool HasLostItsWay(Step step, bool wasShown) => step.advance == Advance.Next ? place.menu != _screen : !wasShown;

    /// <summary>None when the target does not come in time; empty for a step that has none.</summary>
    private async Task<Control[]?> FindTargetsAsync(int index)
    {
        var step = guide.steps[index];
        if (step.anchor == "")
        {
            await WaitWhileAsync(() => isInTheWay);
            return [];
        }
        var followsAction = _shownCount > 0 && guide.steps[index - 1].advance != Advance.Next;
        var patience = step.isOptional ? 0 : followsAction || step.advance == Advance.Tap ? TAP_ANCHOR_WAIT_SECONDS : NEXT_ANCHOR_WAIT_SECONDS;
        for (var since = Clock.provider.GetTimestamp(); !_skip; await LookAgainAsync())
        {
            if (!_shell.menus.isInTransition && FindUncovered(step) is { } targets)
                return targets;
            if (isBusy && !IsOfTopPopup(step))
                since = Clock.provider.GetTimestamp();
            var limit = GuideAnchors.IsPending(step.anchor) ? PENDING_ANCHOR_WAIT_SECONDS : patience;
            if (isHostClosed || Clock.provider.GetElapsedTime(since).TotalSeconds >= limit)
                break;
        }
        return null;
    }

    private Control[]? FindUncovered(Step step) =>
        GuideAnchors.TryFind(step.anchor, out var targets) && (topPopup is not { } top || targets.All(top.IsVisualAncestorOf)) ? targets : null;

    /// <summary>A field that the open form hides will not come when the form closes: waiting for that would stall the guide.</summary>
    private bool IsOfTopPopup(Step step) => topPopup != null && step.anchor.StartsWith(topPopup.GetType().Name + "/", StringComparison.Ordinal);

    private async Task PlayStepAsync(Step step, Control[] targets)
    {
        var isFirst = _shownCount++ == 0;
        var pose = targets.Length > 0 ? Pose.Point : isFirst ? Pose.Hello : Pose.Present;
        var cue = new GuideCue(isFirst ? guide.title : "", step.text, targets, targets.Length > 0 ? step.advance : Advance.Next, pose);
        (_next, _acted) = (false, false);
        (_screen, _inUse) = await WatchAsync(step, cue);
        _hooks?.End();
        _overlay.Hide();
        await Dispatcher.UIThread.InvokeAsync(() => { }, DispatcherPriority.Background); // what the press has opened is laid out first
        _lifetime.closing.ThrowIfCancellationRequested();
    }

    /// <summary>Shows a step until it is over. Answers with the screen and popup over which it was shown.</summary>
    private async Task<(Menu?, Popup?)> WatchAsync(Step step, GuideCue cue)
    {
        var start = place;
        Show(cue);
        while (!_next && !_skip && !IsTapped())
        {
            if (IsOpenedAbove())
            {
                _acted |= cue.advance == Advance.Do; // the target has opened its picker
                await StepAsideWhileAsync(IsOpenedAbove);
                if (_skip || place != start || IsTapped())
                    break;
                Show(cue);
            }
            else if (place != start)
            {
                if (cue.targets.Length > 0)
                    break;
                await StepAsideWhileAsync(() => isBusy);
                start = place;
                Show(cue = cue with { pose = Pose.Present });
            }
            else if (!cue.targets.All(target => target.IsAttachedToVisualTree() && target.IsEffectivelyVisible))
            {
                if (FindUncovered(step) is not { } rebuilt)
                    break;
                Show(cue = cue with { targets = rebuilt });
            }
            _overlay.SetNextEnabled(cue.advance != Advance.Do || _acted);
            _overlay.Follow();
            await LookAgainAsync();
        }
        return start;

        bool IsTapped() => cue.advance == Advance.Tap && _acted;

        bool IsOpenedAbove() => !isHostClosed && place.menu == start.menu && topPopup != null && topPopup != start.popup && start.popup?.isOpen != false;
    }

    private void Show(GuideCue cue)
    {
        _hooks?.End();
        _hooks = _lifetime.CreateChild();
        if (cue.advance != Advance.Next && !GuideTargets.Hook(cue.targets, _hooks, acted => Tell(ref _acted, acted)))
            _overlay.onHoleUsed.Listen(_hooks, () => Tell(ref _acted, true));
        _overlay.ShowStep(cue);
    }

    private async Task PlayEndAsync()
    {
        _next = false;
        while (!IsAnswered())
        {
            await WaitWhileAsync(() => isInTheWay);
            _overlay.ShowEnd(guide.end, guide.tutos.Select(tuto => tuto.title));
            for (; !IsAnswered() && !isInTheWay; await LookAgainAsync())
                _overlay.Follow();
            _overlay.Hide();
        }
        guide.tutos.ElementAtOrDefault(_tuto)?.Open();

        bool IsAnswered() => _next || _skip || _tuto >= 0;
    }

    private Task StepAsideWhileAsync(Func<bool> holds)
    {
        _overlay.Hide();
        return WaitWhileAsync(holds);
    }

    private async Task WaitWhileAsync(Func<bool> holds)
    {
        while (!_skip && holds())
            await LookAgainAsync();
    }

    /// <summary>Not <c>WaitAsync</c>: it would go by way of the thread pool, and on a busy machine the guide would lag behind the clock.</summary>
    private async Task LookAgainAsync()
    {
        _news = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        using (UiTimer.Once(LookPeriod, () => _news.TrySetResult()))
        using (_lifetime.closing.Register(() => _news.TrySetResult()))
            await _news.Task;
        _lifetime.closing.ThrowIfCancellationRequested();
    }

    private void Tell<T>(ref T request, T value)
    {
        request = value;
        _news.TrySetResult();
    }
}
