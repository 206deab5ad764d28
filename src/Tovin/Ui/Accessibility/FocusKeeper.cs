using Avalonia;
using Avalonia.Automation;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Threading;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>
/// For whoever works by keyboard the focus is always somewhere, and can be seen. The toolkit drops it with a control that goes,
/// and draws no ring when the program has moved it.
/// </summary>
internal sealed class FocusKeeper
{
    private readonly Shell _shell;
    private bool _usesKeys;
    private Trace? _last;

    /// <summary>Where the keyboard was before it went into popups.</summary>
    private (MenuId screen, Trace trace)? _lastOnScreen;

    public FocusKeeper(Shell shell)
    {
        _shell = shell;
        shell.window.AddHandler(InputElement.KeyDownEvent, OnKeyDown, RoutingStrategies.Tunnel, handledEventsToo: true);
        shell.window.AddHandler(InputElement.PointerPressedEvent, (_, _) => _usesKeys = false, RoutingStrategies.Tunnel, handledEventsToo: true);
        shell.window.AddHandler(InputElement.GotFocusEvent, OnGotFocus, handledEventsToo: true);
    }

    private Control? focused => _shell.window.FocusManager?.GetFocusedElement() as Control;

    /// <summary>What Tab can come to in a screen or popup, in reading order.</summary>
    public static IEnumerable<Control> StopsIn(Control view) => view.GetVisualDescendants().OfType<Control>()
        .Where(control => control is { Focusable: true, IsTabStop: true, IsEffectivelyVisible: true, IsEffectivelyEnabled: true });

    /// <summary>The last popup has closed, and the control that it came from is gone: the keyboard goes on near where that was.</summary>
    public bool ReturnToScreen() => _usesKeys && _lastOnScreen is { } last && last.screen == _shell.menus.currentMenu?.m_menuId && GoNear(last.trace);

    private void Remember(Control control)
    {
        _last = TraceOf(control);
        if (control.FindAncestorOfType<Popup>(includeSelf: true) == null)
            _lastOnScreen = control.FindAncestorOfType<Menu>() is { } screen ? (screen.m_menuId, _last) : null;
    }

    private void OnKeyDown(object? sender, KeyEventArgs e)
    {
        _usesKeys = true;
        var isTab = e is { Key: Key.Tab, Handled: false };
        if (focused is { } control)
        {
            Remember(control); // it may have been scrolled since it took the focus
            if (isTab && _shell.popups.topPopup is { } top && IsCovered(control, top))
                top.Enter(e);
        }
        else if (isTab)
            e.Handled = Recover();
    }

    /// <summary>A popup that nobody has asked for leaves the keyboard in the text below.</summary>
    private bool IsCovered(Control control, Popup top) =>
        _shell.leaveGuide == null && control != top && !top.IsVisualAncestorOf(control)
        && (_shell.root.screens.IsVisualAncestorOf(control) || _shell.root.popups.IsVisualAncestorOf(control));

    private void OnGotFocus(object? sender, FocusChangedEventArgs e)
    {
        if (e.Source is not Control { IsFocused: true } control)
            return;
        Remember(control);
        control.LostFocus -= OnLostFocus;
        control.LostFocus += OnLostFocus; // from a control that has been removed, nothing comes up to the window
        if (_usesKeys && e.NavigationMethod == NavigationMethod.Unspecified && control is not (Menu or Popup or TextBox))
            ShowRing(control);
    }

    /// <summary>The control learns once more that it has the focus, as if by Tab. Moving the focus anew would have it read out twice.</summary>
    private static void ShowRing(Control control)
    {
        control.RaiseEvent(new FocusChangedEventArgs(InputElement.GotFocusEvent)
        {
            NewFocusedElement = control,
            NavigationMethod = NavigationMethod.Tab,
        });
        ((IPseudoClasses)control.Classes).Set(":focus-visible", true);
    }

    /// <summary>A control that is only switched off mostly gets the focus back, when its form has been sent.</summary>
    private void OnLostFocus(object? sender, RoutedEventArgs e)
    {
        var control = (Control)sender!;
        control.LostFocus -= OnLostFocus;
        Dispatcher.UIThread.Post(
            () =>
            {
                if (_usesKeys && focused == null && !(control.IsAttachedToVisualTree() && control.IsEffectivelyVisible))
                    Recover();
            },
            DispatcherPriority.Background);
    }

    private bool Recover() => _last != null && GoNear(_last);

    /// <summary>Goes to the same control of a list that was made anew, else to the nearest of its kind, else to the nearest of all.</summary>
    private bool GoNear(Trace last)
    {
        var view = (Control?)_shell.popups.topPopup ?? _shell.menus.currentMenu;
        if (view == null || _shell.lifetime.hasEnded || _shell.menus.isInTransition || _shell.leaveGuide != null)
            return false;
        view.UpdateLayout();
        return (StopsIn(view).MinBy(stop => last.DistanceTo(TraceOf(stop))) ?? view).Focus();
    }

    private Trace TraceOf(Control control) =>
        new((control.GetType(), control.Name), AutomationProperties.GetName(control), control.TranslatePoint(default, _shell.window) ?? default);

    /// <summary>What is remembered of a control, without keeping it alive.</summary>
    private sealed record Trace((Type, string?) kind, string? label, Point place)
    {
        public (bool, bool, double) DistanceTo(Trace other) =>
            (kind != other.kind, kind != other.kind || label != other.label, Point.Distance(place, other.place));
    }
}
