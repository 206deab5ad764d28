using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;

namespace Tovin.Calendar;

/// <summary>
/// Carries an event of a page to another time or day: after a long press with the pointer, or with Alt and the arrow keys.
/// At the upper and lower edge the hours scroll on; held at the left or right one, the page turns and the event comes along.
/// </summary>
internal sealed class AgendaBlocDrag
{
    private const double EDGE_FRACTION = 0.08;

    /// <summary>Who lifts a block at an edge does not mean the edge before the pointer has gone this far.</summary>
    private const double LeastWay = 16;

    private const double ScrollZone = 40;
    private const double ScrollStep = 8;

    private static readonly TimeSpan EDGE_HOLD_TO_SWIPE = TimeSpan.FromSeconds(1);
    private static readonly TimeSpan ScrollPause = TimeSpan.FromMilliseconds(16);

    private readonly AgendaContainer _page;

    /// <summary>Lasts while the user steers; the event stays lifted beyond it while a question is open.</summary>
    private Lifetime? _steering;

    private bool _isByKeys;
    private Point _pressed;
    private Point _pointer;
    private double _grip;
    private int _edge;
    private DateTime _edgeSince;

    public AgendaBlocDrag(AgendaContainer page)
    {
        _page = page;
        var finger = new SlideableButton(page._blocs);
        finger.onMoveStart += OnLifted;
        finger.onMove += e => MoveTo(e.GetPosition(scroll));
        finger.onMoveEnd += isLetGo => Finish(isLetGo && !_isByKeys);
        page._blocs.KeyDown += OnBlocKey;
        page._lifted.bloc.LostFocus += (_, _) => Finish(false);
        page.WhileAttached(lifetime => lifetime.OnEnd(() => Finish(false)));
    }

    /// <summary>None while nothing is lifted.</summary>
    public EventMove? move { get; private set; }

    private ScrollViewer scroll => _page._hourScroll;

    private double minuteHeight => _page.hourLineHeight / 60;

    private double seenHeight => Math.Max(0, scroll.Bounds.Height - Layout.GetCovered(_page));

    private double pointerMinute => (_pointer.Y + scroll.Offset.Y) / minuteHeight;

    /// <summary>The page has been filled anew. On another date the event keeps its column; on another kind of page it is put back.</summary>
    public void OnPageFilled(DateTime formerFirstDay, bool isSamePeriod)
    {
        if (!isSamePeriod)
            Finish(false);
        if (move == null)
            return;
        if (_steering != null && (move.day < _page.firstDay || move.day >= _page.firstDay.AddDays(_page._hours.dayCount)))
            move.day += _page.firstDay - formerFirstDay;
        Show();
    }

    /// <summary>The pointer that carries the event has come to a place of the visible grid.</summary>
    public void MoveTo(Point pointer)
    {
        if (_steering == null || _isByKeys)
            return;
        _pointer = pointer;
        Follow();
        var edge = Math.Abs(_pointer.X - _pressed.X) < LeastWay ? 0 : GetEdge();
        if (edge != _edge)
            (_edge, _edgeSince) = (edge, Clock.UtcNow);
    }

    private bool Lift(object? source, bool isByKeys)
    {
        if (move != null || source is not AgendaBloc { place: { } place } bloc)
            return false;
        (move, _steering, _isByKeys) = (new EventMove(bloc.item), new Lifetime(), isByKeys);
        _page._lifted.bloc.SetInfo(bloc.item, bloc.day, place, _page.GetTextScale(_page._hours.dayCount));
        _page.FadeCarried();
        Show();
        return true;
    }

    private void OnLifted(PointerEventArgs press)
    {
        if (!Lift(press.Source, false))
            return;
        (_pressed, _pointer, _edge) = (press.GetPosition(scroll), press.GetPosition(scroll), 0);
        _grip = pointerMinute - move!.minute;
        _steering!.Every(ScrollPause, WatchEdges);
        _steering.Keep(scroll.AddDisposableHandler(ScrollViewer.ScrollChangedEvent, (_, _) => Follow()));
    }

    private void Follow()
    {
        move!.minute = pointerMinute - _grip;
        move.day = _page.firstDay.AddDays(_page.GetDayOf(_pointer.X));
        Show();
    }

    /// <summary>In a week Monday and Sunday stay places to drop: the left edge is the hours, the right one takes a third of Sunday at most.</summary>
    private int GetEdge()
    {
        var (days, width) = (_page._hours.columns, scroll.Bounds.Width);
        var strip = Math.Min(width * EDGE_FRACTION, width - days.left - days.width + days.columnWidth / 3);
        var (left, right) = days.count > 1 ? (days.left, width - strip) : (width * EDGE_FRACTION, width * (1 - EDGE_FRACTION));
        return _pointer.X < left ? -1 : _pointer.X > right ? 1 : 0;
    }

    private void WatchEdges()
    {
        if (_pointer.Y < ScrollZone && _pressed.Y - _pointer.Y > LeastWay)
            scroll.Offset -= new Vector(0, ScrollStep);
        else if (_pointer.Y > seenHeight - ScrollZone && _pointer.Y - _pressed.Y > LeastWay)
            scroll.Offset += new Vector(0, ScrollStep);
        if (_edge == 0 || Clock.UtcNow - _edgeSince < EDGE_HOLD_TO_SWIPE)
            return;
        _edgeSince = Clock.UtcNow + EDGE_HOLD_TO_SWIPE; // time to look at the new page before the next one comes
        _page.Turn(_edge);
    }

    private void OnBlocKey(object? sender, KeyEventArgs e)
    {
        if (e.KeyModifiers != KeyModifiers.Alt || AgendaContainer.GetDirection(e.Key) == default || !Lift(e.Source, true))
            return;
        _steering!.Keep(TopLevel.GetTopLevel(_page)!.AddDisposableHandler(InputElement.KeyDownEvent, OnSteeringKey, RoutingStrategies.Tunnel));
        _page.UpdateLayout();
        _page._lifted.bloc.Focus(NavigationMethod.Directional);
        OnSteeringKey(sender, e);
        AccessibilityManager.Announce(L.Get("AgendaBloc_MoveKeys"));
    }

    private void OnSteeringKey(object? sender, KeyEventArgs e)
    {
        var (across, down) = AgendaContainer.GetDirection(e.Key);
        if (e.Key is Key.Enter or Key.Space or Key.Escape)
            Finish(e.Key != Key.Escape);
        else if ((across, down) != default && !e.KeyModifiers.HasFlag(KeyModifiers.Control))
            Step(across, down);
        else
            return;
        e.Handled = true;
    }

    private void Step(int across, int down)
    {
        var stepped = move!;
        if (down != 0)
            stepped.Step(down);
        stepped.day = stepped.day.AddDays(across);
        if (stepped.day < _page.firstDay || stepped.day >= _page.firstDay.AddDays(_page._hours.dayCount))
            _page.Turn(across);
        Show();
        _page.UpdateLayout();
        ScrollToCarried();
        AccessibilityManager.Announce(AccessibilityLabels.SpokenRange(stepped.start, stepped.end, false), nameof(AgendaBlocDrag));
    }

    /// <summary>Two hours from its start on are to be seen. Where they do not fit, its label and its start come first.</summary>
    private void ScrollToCarried()
    {
        var start = scroll.Offset.Y + _page._lifted.bloc.TranslatePoint(default, scroll)!.Value.Y;
        var least = start + 2 * _page.hourLineHeight - seenHeight;
        scroll.Offset = scroll.Offset.WithY(Math.Min(Math.Max(scroll.Offset.Y, least), start - _page._lifted.headroom));
        Show(); // the label follows what is seen now
    }

    private void Show()
    {
        if (move == null)
            return;
        var days = DayColumns.In(_page._hours.Bounds.Width, _page._hours.dayCount);
        var left = days.left + (move.day - _page.firstDay).Days * days.columnWidth;
        var seen = new Rect(0, scroll.Offset.Y, _page._hours.Bounds.Width, seenHeight);
        _page._lifted.Show(move, new Rect(left, move.minute * minuteHeight, days.columnWidth, move.shownMinutes * minuteHeight), seen, _isByKeys);
    }

    private void Finish(bool isDropped)
    {
        if (_steering is not { } steering)
            return;
        _steering = null;
        steering.End();
        if (isDropped && move!.hasMoved)
        {
            _page.KeepHours(); // the page would go to its first event, and that may be another one now
            AgendaBlocSave.Start(move, PutDown);
            return;
        }
        if (_isByKeys)
            AccessibilityManager.Announce(L.Get("AgendaBloc_PutBack"), nameof(AgendaBlocDrag));
        PutDown();
    }

    private void PutDown()
    {
        var (item, hadFocus) = (move!.item, _page._lifted.bloc.IsFocused);
        move = null;
        _page._lifted.IsVisible = false;
        _page.FadeCarried();
        if (hadFocus)
            _page.KeepFocus(item, (item.startDateWithOverride.Date - _page.firstDay).Days);
    }
}
