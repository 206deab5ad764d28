using Avalonia;
using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Media;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>The open popups, stacked over the screens.</summary>
public sealed class PopupManager(Panel popupRoot, Decorator backdrop, MenuManager menus, Hands hands, Lifetime lifetime)
{
    private const double BlurRadius = 46;
    private const double Rise = 12;

    private readonly List<Popup> _open = [];
    private readonly List<Popup> _aside = [];
    private readonly Dictionary<Popup, IInputElement?> _openers = [];

    public Signal<Popup> onPopupOpened { get; } = new();

    /// <summary>The top popup has changed.</summary>
    public Signal onTopChanged { get; } = new();

    public Panel popupRoot { get; } = popupRoot;

    public Popup? topPopup => _open.LastOrDefault();

    /// <summary>From the top down. Forms that still wait for the server out of sight come last.</summary>
    public IEnumerable<Popup> openPopups => _open.AsEnumerable().Reverse().Concat(_aside);

    /// <summary>Opens a popup, with the screens blurred behind it; the caller then configures it.</summary>
    public T OpenPopup<T>(bool useBlur = true) where T : Popup, new() => Open<T>(useBlur, isUnasked: hands.areWriting);

    /// <summary>The same for what nobody has asked for: no key or click that was meant for something else answers or closes it.</summary>
    public T Interrupt<T>(bool useBlur = true) where T : Popup, new() => Open<T>(useBlur, isUnasked: true);

    /// <summary>Makes a popup unseen and throws it away, as <see cref="MenuManager.WarmUp"/> does with a screen.</summary>
    public void WarmUp<T>(Action<T> fill) where T : Popup, new()
    {
        var popup = new T { Opacity = 0, IsHitTestVisible = false };
        popupRoot.Children.Add(popup);
        fill(popup);
        popupRoot.UpdateLayout();
        popupRoot.Children.Remove(popup);
        popup.End();
    }

    /// <summary>Shows a message with OK.</summary>
    public PopupInfo Tell(string? title, string body) => Fill(OpenPopup<PopupInfo>(), title, body);

    /// <inheritdoc cref="Interrupt{T}"/>
    public PopupInfo TellUnasked(string? title, string body) => Fill(Interrupt<PopupInfo>(), title, body);

    /// <summary>Asks a question with two answers; without a text of its own an answer keeps the usual one.</summary>
    public PopupConfirm Ask(string titleId, string bodyId, string? validId = null, string? cancelId = null)
    {
        var question = OpenPopup<PopupConfirm>();
        question.SetTitle(L.Get(titleId));
        question.SetRichBody(L.Get(bodyId));
        question.SetButtonLabels(LocText.GetOr(validId, null), LocText.GetOr(cancelId, null));
        return question;
    }

    /// <summary>Leaves screens and popups, after a question for each in which something would be lost.</summary>
    /// <param name="views">From the top down.</param>
    /// <param name="stay">Called when the user would rather stay.</param>
    public void Leave(IEnumerable<IView> views, Action leave, Action? stay = null)
    {
        if (views.SkipWhile(open => open.leaveQuestion == null).ToList() is not [var view, .. var others])
        {
            leave();
            return;
        }
        var asked = view is Control part && Form.IsWaiting(part) ? LeaveQuestion.saving : view.leaveQuestion!;
        var question = Ask(asked.textId + "_Title", asked.textId + "_Body", asked.leaveId, asked.stayId);
        question.SetDestructive();
        question.onCancelPopup += asked.stay;
        var (isLeaving, concerned) = (false, view.lifetime.CreateChild());
        concerned.OnEnd(question.ClosePopup);
        question.onValidPopup += () =>
        {
            isLeaving = true;
            Leave(others, asked.discard + leave, stay); // together, once nobody stays
        };
        question.onClosed += () =>
        {
            concerned.End();
            if (!isLeaving)
                stay?.Invoke();
        };
    }

    /// <summary>Gives the keyboard to a control. One that a popup covers gets it when that has closed.</summary>
    public void Focus(Control control)
    {
        var view = control.FindAncestorOfType<Popup>(includeSelf: true);
        if (view == topPopup)
            control.Focus();
        else if (view == null || (view.isOpen && !_aside.Contains(view)))
            _openers[_open[view != null ? _open.IndexOf(view) + 1 : 0]] = control;
    }

    /// <summary>Asks before something is done. The texts stand as they are given, and may hold what users typed.</summary>
    public PopupConfirm Confirm(string title, string? body, string? validLabel, Action onValid)
    {
        var question = OpenPopup<PopupConfirm>();
        question.SetTitle(title);
        question.SetBody(body);
        question.SetButtonLabels(validLabel, null);
        question.onValidPopup += onValid;
        return question;
    }

    /// <summary>Closes all but the busy lock, which goes when its work is done.</summary>
    internal void CloseAll()
    {
        while (_open.Concat(_aside).LastOrDefault(popup => popup is not PopupLock) is { } popup)
            popup.ClosePopup();
    }

    internal void Remove(Popup popup)
    {
        if (!popup.isOpen)
            return;
        popup.isOpen = false;
        if (!_aside.Remove(popup))
            TakeAway(popup);
        popup.End();
        lifetime.Run(() => VanishAsync(popup));
    }

    /// <summary>Takes a form out of the way that still waits for the server. It stays open, unseen, with all that was typed.</summary>
    internal void SetAside(Popup form)
    {
        form.IsVisible = false; // first: a screen reader looks at once at what is left
        TakeAway(form);
        _aside.Add(form);
    }

    /// <summary>The form has its answer. If that has not closed it, it comes back as soon as nothing else is open.</summary>
    internal void BringBack(Popup form)
    {
        if (_aside.Contains(form))
            Shell.current!.WhenAtRest(form.lifetime, () => topPopup == null && !menus.isInTransition, Show);

        void Show()
        {
            _aside.Remove(form);
            form.IsVisible = true;
            PutOnTop(form, isUnasked: true);
        }
    }

    private void TakeAway(Popup popup)
    {
        var place = _open.IndexOf(popup);
        _open.RemoveAt(place);
        _openers.Remove(popup, out var opener);
        popup.IsHitTestVisible = false;
        KeyboardNavigation.SetTabNavigation(popup, KeyboardNavigationMode.None);
        Refresh();
        onTopChanged.Raise();
        if (place == _open.Count)
            GiveFocusBack(opener);
        else
            _openers[_open[place]] = opener; // the keyboard stays in the top one, and goes back later to where this one had it from
    }

    private T Open<T>(bool useBlur, bool isUnasked) where T : Popup, new()
    {
        var popup = new T();
        popup.usesBlur = useBlur;
        popup.isOpen = true;
        popupRoot.Children.Add(popup);
        popup.ApplyTemplate();
        PutOnTop(popup, isUnasked);
        lifetime.Run(() => AppearAsync(popup));
        onPopupOpened.Raise(popup);
        return popup;
    }

    private void PutOnTop(Popup popup, bool isUnasked)
    {
        if (isUnasked)
        {
            popup.isUnasked = popup.isDeaf = true;
            popup.lifetime.Once(Hands.Pause, () => Hear(popup));
        }
        _openers[popup] = TopLevel.GetTopLevel(popupRoot)?.FocusManager?.GetFocusedElement();
        _open.Add(popup);
        onTopChanged.Raise(); // a screen reader must know the popup before the focus is in it
        popup.TakeFocus(); // before the blur, so that no focus ring is drawn on the blurred screen
        Refresh();
    }

    private static PopupInfo Fill(PopupInfo popup, string? title, string body)
    {
        popup.SetTitle(title);
        popup.SetBody(body);
        return popup;
    }

    /// <summary>It has stood there long enough: who presses something now means it.</summary>
    private void Hear(Popup popup)
    {
        popup.isDeaf = false;
        Refresh();
    }

    /// <summary>It may never have left the text below.</summary>
    private void GiveFocusBack(IInputElement? opener)
    {
        if (hands.isInText && TopLevel.GetTopLevel(popupRoot)!.FocusManager!.GetFocusedElement() is Visual text && text.FindAncestorOfType<Popup>() == topPopup)
            return;
        if (opener is Control { IsEffectivelyVisible: true } control && control.FindAncestorOfType<Popup>(includeSelf: true) == topPopup
            && control.Focus(NavigationMethod.Unspecified))
        {
            return;
        }
        if (topPopup != null)
            topPopup.TakeFocus();
        else if (Shell.current?.focusKeeper.ReturnToScreen() != true)
            menus.currentMenu?.Focus(NavigationMethod.Unspecified);
    }

    private void Refresh()
    {
        var (blurred, isBlurred) = ((Decorator)backdrop.Child!, _open.Any(p => p.usesBlur));
        var screens = blurred.Child!;
        blurred.Effect = isBlurred ? new BlurEffect { Radius = BlurRadius } : null;
        // Only what has changed is drawn anew. Without a whole picture to blur, which the effect must not be part of, each such patch would show its edges.
        screens.CacheMode = isBlurred ? screens.CacheMode ?? new BitmapCache() : null;
        // The blurred picture is kept too, or all that moves in a popup would have it blurred anew.
        backdrop.CacheMode = isBlurred ? backdrop.CacheMode ?? new BitmapCache() : null;
        screens.IsHitTestVisible = _open.Count == 0;
        KeyboardNavigation.SetTabNavigation(screens, _open.Count == 0 ? KeyboardNavigationMode.Continue : KeyboardNavigationMode.None);
        foreach (var popup in _open)
        {
            popup.IsHitTestVisible = popup == topPopup && !popup.isDeaf; // clicks fall through one that is off while it waits
            KeyboardNavigation.SetTabNavigation(popup, popup == topPopup ? KeyboardNavigationMode.Cycle : KeyboardNavigationMode.None);
        }
    }

    private static async Task AppearAsync(Popup popup)
    {
        var lift = new TranslateTransform();
        if (popup.panel is { } panel && !MotionSettings.reduceMotion)
            panel.RenderTransform = lift;
        await Tween.RunAsync(popup, MotionSettings.reduceMotion ? Tween.CalmFadeSeconds : Tween.FadeSeconds, new CubicEaseOut(), t =>
        {
            popup.Opacity = t;
            lift.Y = Rise * (1 - t);
        });
    }

    private async Task VanishAsync(Popup popup)
    {
        await Tween.RunAsync(popup, MotionSettings.reduceMotion ? Tween.CalmFadeSeconds : Tween.FadeSeconds, new CubicEaseOut(), t => popup.Opacity = 1 - t);
        popupRoot.Children.Remove(popup);
    }
}
