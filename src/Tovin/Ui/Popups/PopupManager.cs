using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Media;
using Tovin.App;

namespace Tovin.Ui;

/// <summary>The open popups, stacked over the screens.</summary>
public sealed partial class PopupManager(Panel popupRoot, Control screens)
{
    private const double BlurRadius = 46;
    private const double Rise = 12;

    private readonly List<Popup> _open = [];
    private readonly Dictionary<Popup, IInputElement?> _openers = [];

    /// <summary>How each popup is made; one that is not built yet has no entry.</summary>
    public static EnumArray<PopupId, Func<Popup>?> PopupArray { get; } = App.Screens.Popups();

    public static event Action<Popup>? onPopupOpened;

    /// <summary>The top popup has changed.</summary>
    public event Action? onTopChanged;

    public Panel popupRoot { get; } = popupRoot;

    public Popup? topPopup => _open.LastOrDefault();

    public static bool Exists(PopupId id) => PopupArray[id] != null;

    /// <summary>Opens a popup, with the screens blurred behind it; the caller then configures it.</summary>
    public Popup? OpenPopup(PopupId id, bool useBlur)
    {
        if (PopupArray[id] is not { } make)
        {
            AppLog.Warning($"There is no popup {id}");
            return null;
        }
        var popup = make();
        popup.usesBlur = useBlur;
        popup.isOpen = true;
        _openers[popup] = TopLevel.GetTopLevel(popupRoot)?.FocusManager?.GetFocusedElement();
        _open.Add(popup);
        popupRoot.Children.Add(popup);
        popup.ApplyTemplate();
        onTopChanged?.Invoke(); // a screen reader must know the popup before the focus is in it
        popup.TakeFocus(); // before the blur, so that no focus ring is drawn on the blurred screen
        Refresh();
        AppManager.instance!.Run(() => AppearAsync(popup));
        onPopupOpened?.Invoke(popup);
        return popup;
    }

    public T? OpenPopup<T>(PopupId id, bool useBlur) where T : Popup
    {
        if (OpenPopup(id, useBlur) is not { } popup)
            return null;
        if (popup is T wanted)
            return wanted;
        Remove(popup);
        return null;
    }

    /// <summary>Shows a message with OK.</summary>
    public PopupInfo Tell(string? title, string body)
    {
        var popup = (PopupInfo)OpenPopup(PopupId.Info, true)!;
        popup.SetTitle(title);
        popup.SetBody(body);
        return popup;
    }

    /// <summary>Asks a question with two answers; without a text of its own an answer keeps the usual one.</summary>
    public PopupConfirm Ask(string titleId, string bodyId, string? validId = null, string? cancelId = null)
    {
        var question = (PopupConfirm)OpenPopup(PopupId.Confirm, true)!;
        question.SetTitle(L.Get(titleId));
        question.SetBody(L.Get(bodyId));
        question.SetButtonLabels(LocText.GetOr(validId, null), LocText.GetOr(cancelId, null));
        return question;
    }

    internal void Remove(Popup popup)
    {
        if (!_open.Remove(popup))
            return;
        popup.isOpen = false;
        popup.IsHitTestVisible = false;
        Refresh();
        onTopChanged?.Invoke();
        GiveFocusBack(popup);
        popup.OnClosed();
        AppManager.instance!.Run(() => VanishAsync(popup));
    }

    private void GiveFocusBack(Popup popup)
    {
        if (_openers.Remove(popup, out var opener) && opener is Control { IsEffectivelyVisible: true } control)
            control.Focus(NavigationMethod.Unspecified);
        else
            topPopup?.TakeFocus();
    }

    private void Refresh()
    {
        screens.Effect = _open.Any(p => p.usesBlur) ? new BlurEffect { Radius = BlurRadius } : null;
        screens.IsHitTestVisible = _open.Count == 0;
        KeyboardNavigation.SetTabNavigation(screens, _open.Count == 0 ? KeyboardNavigationMode.Continue : KeyboardNavigationMode.None);
        foreach (var popup in _open)
            KeyboardNavigation.SetTabNavigation(popup, popup == topPopup ? KeyboardNavigationMode.Cycle : KeyboardNavigationMode.None);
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
