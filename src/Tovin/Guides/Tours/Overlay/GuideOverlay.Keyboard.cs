using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.VisualTree;
using static Tovin.Guides.AppGuide;

namespace Tovin.Guides;

// The keyboard reaches what the mouse does: the bubble, what lies in an open hole, the alert button and a notice. Escape leaves the guide.
internal sealed partial class GuideOverlay
{
    private IInputElement? focused => _shell.window.FocusManager?.GetFocusedElement();

    private Control[] usableTargets => _holeShape.isOpen ? _targets : [];

    private void TakeInput(Lifetime shown)
    {
        shown.Keep(_shell.window.AddDisposableHandler(KeyDownEvent, OnWindowKey, RoutingStrategies.Tunnel));
        shown.Keep(_shell.window.AddDisposableHandler(PointerReleasedEvent, OnWindowPointerReleased, RoutingStrategies.Tunnel));
        _shell.leaveGuide = onSkip.Raise;
        shown.OnEnd(() => _shell.leaveGuide = null);
        FocusFirst();
    }

    private static IEnumerable<Control> StopsIn(params Control[] areas) =>
        GuideTargets.PartsOf(areas).Where(part => part is { Focusable: true, IsEffectivelyEnabled: true } and (Button or TextBox or Slider or ComboBox));

    /// <summary>Where the user is to act or may write, else on the next button. Never on the one that skips: a key pressed by habit must not end the guide.</summary>
    private void FocusFirst()
    {
        var first = StopsIn(_targets).FirstOrDefault();
        var wanted = _advance != Advance.Next || first is TextBox ? first : bubble._nextButton;
        (wanted ?? bubble).Focus(NavigationMethod.Unspecified);
    }

    /// <summary>Brings the keyboard back from under the dimmed area, and says whether it had to. Lists that drop down and notices lie above it.</summary>
    private bool KeepKeyboard()
    {
        var hasStrayed = focused is not Visual { IsEffectivelyVisible: true } at
            || ((_shell.root.screens.IsKeyboardFocusWithin || _shell.root.popups.IsKeyboardFocusWithin)
                && !usableTargets.Concat(_alert).Any(target => target.IsKeyboardFocusWithin || target.IsVisualAncestorOf(at)));
        if (hasStrayed)
            FocusFirst();
        return hasStrayed;
    }

    private void GiveKeyboardBack()
    {
        if (!IsKeyboardFocusWithin && focused != null)
            return;
        if (_shell.popups.topPopup is { } popup)
            popup.Focus(NavigationMethod.Unspecified);
        else
            _shell.menus.currentMenu?.Focus(NavigationMethod.Unspecified);
    }

    private void OnWindowKey(object? sender, KeyEventArgs e)
    {
        if (KeepKeyboard() && e.Key is not (Key.Escape or Key.BrowserBack))
        {
            e.Handled = true;
            return;
        }
        switch (e.Key)
        {
            case Key.Tab:
                FocusNext(e.KeyModifiers.HasFlag(KeyModifiers.Shift) ? -1 : 1);
                break;
            case Key.Enter when focused is TextBox { AcceptsReturn: false }: // it would send the form, of which the guide has more to say
                if (bubble._nextButton is { IsVisible: true, IsEnabled: true })
                    onNext.Raise();
                break;
            case Key.Enter or Key.Space when focused == bubble:
                onHoleUsed.Raise();
                break;
            case Key.Down or Key.PageDown when IsKeyboardFocusWithin:
            case Key.PageDown when focused is Button:
                bubble._scroll.PageDown();
                break;
            case Key.Up or Key.PageUp when IsKeyboardFocusWithin:
            case Key.PageUp when focused is Button:
                bubble._scroll.PageUp();
                break;
            default:
                return;
        }
        e.Handled = true;
    }

    /// <summary>From the target Tab leads to the next button first, then to the one that skips, and last to the alert and a notice.</summary>
    private void FocusNext(int direction)
    {
        var stops = StopsIn([.. usableTargets, bubble._tutos, bubble._nextButton, bubble._skipButton, .. _alert, _shell.root.notices]).ToList();
        var at = stops.FindIndex(stop => stop == focused);
        stops[(at < 0 ? 0 : at + direction + stops.Count) % stops.Count].Focus(NavigationMethod.Tab);
    }

    private void OnWindowPointerReleased(object? sender, PointerReleasedEventArgs e)
    {
        if (hole.ContainsExclusive(e.GetPosition(this)))
            onHoleUsed.Raise();
    }
}
