using System.Runtime.CompilerServices;
using Avalonia.Automation;
using Avalonia.Automation.Peers;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.Threading;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>
/// What screen readers on Linux are given of the window: one list of all that can be read or used, in reading order.
/// The toolkit's own tree holds every panel that a control is made of, and tells nothing of a focus that moves into
/// a branch which the reader has not yet asked for.
/// </summary>
public sealed class SpokenWindow : WindowAutomationPeer
{
    private readonly ConditionalWeakTable<ControlAutomationPeer, SpokenControl> _controls = [];
    private readonly List<SpokenControl> _left = [];
    private SpokenControl? _focused;
    private SpokenControl? _lastFocused;
    private SpokenControl? _settled;
    private List<Control> _actedIn = [];
    private List<string> _liveTexts = [];
    private List<string> _toldTexts = [];
    private bool _isStale;
    private bool _isAway;
    private bool _isUntold;
    private string? _said;

    public SpokenWindow(Window owner)
        : base(owner)
    {
        FocusChanged += (_, _) => OnFocusMoved(); // before the reader hears of it
        owner.AddHandler(InputElement.KeyDownEvent, (_, _) => NoteGroups(), RoutingStrategies.Tunnel, handledEventsToo: true);
        owner.AddHandler(InputElement.PointerPressedEvent, (_, _) => NoteGroups(), RoutingStrategies.Tunnel, handledEventsToo: true);
    }

    /// <summary>Says a text at once. Readers pass over one that is the same as the last, so that one gets a blank.</summary>
    public void Say(string text) => _focused?.Say(_said = text == _said ? text + " " : text);

    /// <summary>A reader passes over what a window in the background says, so the news wait.</summary>
    public void GoAway() => _isAway = true;

    /// <summary>Back from another window or a file dialog, a reader stays on the frame and is deaf to news until the focus moves.</summary>
    public void ComeBack(bool isHeard)
    {
        var moves = _isAway && isHeard;
        _isAway = false;
        if (moves)
            TellFocusAnew();
    }

    protected override IReadOnlyList<AutomationPeer> GetChildrenCore()
    {
        var found = new List<SpokenControl>();
        _liveTexts = [];
        Collect(base.GetChildrenCore() ?? [], false, found);
        return found;
    }

    private void TellFocusAnew()
    {
        if (_focused?.Owner is not { IsFocused: true } control)
            return;
        if (control is TextBox box)
            FocusAgainUnnoticed(box);
        else
            FocusAgain(control);
    }

    private void FocusAgain(Control control)
    {
        var method = control.Classes.Contains(":focus-visible") ? NavigationMethod.Tab : NavigationMethod.Unspecified;
        Owner.FocusManager.Focus(null);
        control.Focus(method);
    }

    /// <summary>The field must not check what is half typed, and typing goes on where it stopped.</summary>
    private void FocusAgainUnnoticed(TextBox box)
    {
        var former = (box.CaretIndex, box.SelectionStart, box.SelectionEnd, box.RevealPassword);
        using (InputElement.LostFocusEvent.AddClassHandler<TextBox>((_, e) => e.Handled = true))
            FocusAgain(box);
        (box.CaretIndex, box.SelectionStart, box.SelectionEnd, box.RevealPassword) = former;
    }

    private void Collect(IEnumerable<AutomationPeer> peers, bool isLive, List<SpokenControl> found)
    {
        foreach (var peer in peers.OfType<ControlAutomationPeer>())
        {
            var control = UpToDate(peer);
            var isNews = isLive || peer.GetLiveSetting() != AutomationLiveSetting.Off;
            var first = found.Count;
            Collect(peer.GetChildren(), isNews, found);
            var usable = found.Skip(first).Where(part => part.IsKeyboardFocusable()).ToList();
            if (control.IsGroup(usable.Count > 0))
            {
                if (control.HasKeyboardFocus())
                    found.Insert(first, control);
            }
            else
            {
                found.RemoveRange(first, found.Count - first);
                found.Add(control);
                found.AddRange(usable);
                if (isNews)
                    _liveTexts.Add(control.Owner is TextBlock ? AccessibilityLabels.TextOf(control.Owner) : control.GetName());
            }
        }
    }

    /// <summary>A control that has been greyed or freed is handed to the reader as a new one, unless the reader stands on it.</summary>
    private SpokenControl UpToDate(ControlAutomationPeer peer)
    {
        var control = _controls.GetValue(peer, Watch);
        if (control.isOutdated && control != _lastFocused)
            _controls.AddOrUpdate(peer, control = new SpokenControl(peer));
        return control;
    }

    private SpokenControl Watch(ControlAutomationPeer peer)
    {
        peer.Owner.PropertyChanged += (_, e) =>
        {
            if (e.Property == InputElement.IsEffectivelyEnabledProperty)
                Refresh();
        };
        peer.ChildrenChanged += (_, _) => Refresh();
        peer.PropertyChanged += (_, e) =>
        {
            if (e.Property == AutomationElementIdentifiers.NameProperty)
                Refresh();
        };
        return new SpokenControl(peer);
    }

    /// <summary>However much changes at a time, the list is made once.</summary>
    private void Refresh()
    {
        if (!_isStale)
            Dispatcher.UIThread.Post(RefreshNow, DispatcherPriority.Background);
        _isStale = true;
    }

    private void RefreshNow()
    {
        if (!_isStale)
            return;
        _isStale = false;
        InvalidateChildren();
        GetChildren();
        _toldTexts.RemoveAll(text => !_liveTexts.Contains(text)); // it will be news when it comes back, also while no control has the focus
        if (_isUntold && GetChildren().Contains(_focused))
            TellFocusAnew();
        if (_focused == _settled)
            TellNews();
    }

    /// <summary>Says the live texts that have come, unless they are said with the control that took the focus at the same time.</summary>
    private void TellNews()
    {
        if (_focused == null || _isAway)
            return;
        var news = _liveTexts.Where(text => !_toldTexts.Remove(text)).Except(_focused.surroundings).ToList();
        _toldTexts = [.. _liveTexts];
        if (news.Count > 0)
            _focused.Say(string.Join(" ", news));
    }

    /// <summary>Whoever comes to a control from elsewhere is told where it stands: in which screen, popup or group.</summary>
    private void OnFocusMoved()
    {
        var peer = GetFocus() as ControlAutomationPeer;
        var isKnown = peer != null && _controls.TryGetValue(peer, out _);
        if (_focused != null)
            _left.Add(_focused);
        _focused = peer != null ? UpToDate(peer) : null;
        _lastFocused = _focused ?? _lastFocused;
        _isStale |= _focused != null && !GetChildren().Contains(_focused); // only what is in the list can be told of
        _isUntold = false;
        RefreshNow();
        _isUntold = _focused != null && !GetChildren().Contains(_focused); // a screen that opens while the busy lock is still up
        _focused?.Enter(_actedIn, isKnown);
        Dispatcher.UIThread.Post(Settle, DispatcherPriority.ContextIdle);
    }

    /// <summary>The user knows the place where he acts. One that the focus only passes, while a popup loads, is not heard to its end.</summary>
    private void NoteGroups()
    {
        if (_focused == null)
            return;
        _actedIn = [.. _focused.Owner.GetSelfAndVisualAncestors().OfType<Control>()];
        _focused.GrowFamiliar();
    }

    /// <summary>The focus may have moved more than once at a time; where it rests counts.</summary>
    private void Settle()
    {
        if (_focused == null) // a form is being sent, or a row has gone: the user is still where he was
            return;
        if (_left.Count == 0 && _focused == _settled)
            return;
        foreach (var control in _left.Where(control => control != _focused))
            control.Leave();
        _left.Clear();
        if (_focused != _settled)
            _toldTexts = [.. _toldTexts, .. _focused.introduction];
        _settled = _focused;
        TellNews();
    }
}
