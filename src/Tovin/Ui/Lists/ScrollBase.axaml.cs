using Avalonia;
using Avalonia.Animation.Easings;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Media;
using FluentIcons.Common;
using static Tovin.Ui.UISkinDefinition;

namespace Tovin.Ui;

/// <summary>What a tab shows: a text id, or a text such as a name that the user gave, and perhaps an icon.</summary>
public sealed record ScrollTabElem(string id, string label, Symbol? sprite = null);

/// <summary>
/// A strip of tabs; with the class "underlined" a strip of texts. The chosen tab is scrolled into view, and the strip fades
/// out towards a side where more tabs are hidden.
/// </summary>
public partial class ScrollBase : UserControl
{
    private const double SCROLL_DURATION = 0.25;

    private object? _movement;
    private ScrollBaseElem? _inView;
    private Action<ScrollTabElem>? _onClickAction;
    private bool _canMultiSelection;
    private bool _isFirstElemAll;

    public ScrollBase()
    {
        InitializeComponent();
        _scrollRect.ScrollChanged += (_, e) =>
        {
            if (e.ExtentDelta != default || e.ViewportDelta != default)
                ScrollIntoView(_movement != null ? SCROLL_DURATION : 0); // the chosen tab has become wider on the way
            RefreshHints();
        };
        SetHints(false, false);
    }

    /// <summary>
    /// Shows these tabs. One whose id was there before stays, with its state, the keyboard and a press that has begun on it.
    /// The callback hears of the user's choices only.
    /// </summary>
    public void InitElems(IEnumerable<ScrollTabElem> elems, Action<ScrollTabElem> onClick)
    {
        _onClickAction = onClick;
        _content.IsUnderlined = Classes.Contains("underlined");
        _content.SetChildren([.. elems.DistinctBy(elem => elem.id).Select(TabFor)]);
        if (_inView is { Parent: null })
            _inView = null;
        SetMultiSelection(_canMultiSelection, _isFirstElemAll);
    }

    /// <summary>Lets a press turn its tab on or off and leave the others as they are.</summary>
    /// <param name="firstIsAll">The first tab stands for all others, and so is nothing to add to them.</param>
    public void SetMultiSelection(bool multiSel, bool firstIsAll)
    {
        (_canMultiSelection, _isFirstElemAll) = (multiSel, firstIsAll);
        _content.ArrowsChoose = !multiSel;
        foreach (var (index, tab) in _content.Tabs.Index())
            tab.SetOneOfSeveral(multiSel, multiSel && !(firstIsAll && index == 0));
    }

    /// <summary>Gives the present tabs other grounds than the usual ones.</summary>
    public void SetBkgSkin(SkinColorDefinitions selected, SkinColorDefinitions notSelected)
    {
        foreach (var tab in _content.Tabs)
            tab.SetBkgSkin(selected, notSelected);
    }

    /// <summary>Marks one tab as the chosen one; none when there is no such id.</summary>
    /// <param name="lockElem">It stays on whatever is pressed, until the next call has unlocked it.</param>
    public void SetElemSelected(string id, bool lockElem = false)
    {
        foreach (var tab in _content.Tabs)
        {
            tab.SetSelected(tab.id == id);
            tab.SetLocked(tab.id == id && lockElem);
        }
        _inView = GetElem(id);
        UpdateLayout(); // the tabs may be new
        ScrollIntoView(SCROLL_DURATION);
    }

    public ScrollBaseElem? GetElem(string id) => _content.Tabs.FirstOrDefault(tab => tab.id == id);

    protected override Size MeasureOverride(Size available)
    {
        _content.Room = double.IsFinite(available.Width) ? available.Width : 0;
        return base.MeasureOverride(available);
    }

    private ScrollBaseElem TabFor(ScrollTabElem elem)
    {
        if (GetElem(elem.id) is { } kept)
        {
            kept.InitElem(elem);
            return kept;
        }
        var tab = new ScrollBaseElem(elem) { Classes = { _content.IsUnderlined ? "underlined" : "tab" } };
        tab.onChosen += () => OnClickElem(tab);
        return tab;
    }

    private void OnClickElem(ScrollBaseElem pressed)
    {
        foreach (var tab in _content.Tabs.Where(tab => !_canMultiSelection && tab != pressed))
            tab.SetSelected(false);
        _inView = pressed;
        ScrollIntoView(SCROLL_DURATION);
        _onClickAction?.Invoke(pressed.elem);
    }

    private async void ScrollIntoView(double seconds)
    {
        _line.IsVisible = _content.IsUnderlined && _inView is { isSelected: true };
        if (_inView is not { } chosen)
            return;
        KeyboardNavigation.SetTabOnceActiveElement(_content, chosen);
        Underline(chosen.Bounds);
        var room = _scrollRect.Extent.Width - _scrollRect.Viewport.Width;
        var start = _scrollRect.Offset.X;
        var goal = Math.Clamp(chosen.Bounds.Center.X - _scrollRect.Viewport.Width / 2, 0, Math.Max(0, room));
        var movement = _movement = new object();
        await Tween.RunAsync(this, MotionSettings.reduceMotion ? 0 : seconds, new CubicEaseOut(), t =>
        {
            if (_movement == movement) // else a newer one has taken over
                _scrollRect.Offset = new Vector(start + (goal - start) * t, 0);
        });
        if (_movement == movement)
            _movement = null;
    }

    private void Underline(Rect chosen)
    {
        _line.Classes.Set("slides", _line.Width > 0); // it stands there from the start
        (_line.Width, _line.Margin) = (chosen.Width, new Thickness(chosen.X, 0, 0, 0));
    }

    private void RefreshHints()
    {
        var room = _scrollRect.Extent.Width - _scrollRect.Viewport.Width;
        SetHints(room > 1 && _scrollRect.Offset.X > 1, room > 1 && _scrollRect.Offset.X < room - 1);
    }

    private void SetHints(bool left, bool right)
    {
        (_moreLeftHint.IsVisible, _moreRightHint.IsVisible) = (left, right);
        _scrollRect.OpacityMask = left || right ? MakeFade(left, right, _scrollRect.Viewport.Width) : null;
    }

    /// <summary>Leaves room for the hints and lets the tabs fade in beside them.</summary>
    private static LinearGradientBrush MakeFade(bool left, bool right, double width)
    {
        var (hint, fade) = (16 / width, 40 / width);
        var (leftEdge, rightEdge) = (left ? Colors.Transparent : Colors.Black, right ? Colors.Transparent : Colors.Black);
        return new LinearGradientBrush
        {
            EndPoint = RelativePoint.Parse("100%,0%"),
            GradientStops = { new(leftEdge, hint), new(Colors.Black, fade), new(Colors.Black, 1 - fade), new(rightEdge, 1 - hint) },
        };
    }
}
