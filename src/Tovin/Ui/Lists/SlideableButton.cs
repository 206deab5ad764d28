using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Input.GestureRecognizers;
using Avalonia.Interactivity;
using Avalonia.Layout;

namespace Tovin.Ui;

/// <summary>
/// Laid on any control, it tells apart what a finger or the mouse does there: a tap, a long press with the carrying that
/// follows it, or a scroll. What nobody listens to is left to the controls around it, and buttons inside keep their taps.
/// </summary>
public sealed class SlideableButton : GestureRecognizer
{
    /// <summary>How long a still press must last to be a long one.</summary>
    public static readonly TimeSpan LONG_CLICK_TIME = TimeSpan.FromSeconds(0.5);

    /// <summary>Further than a resting finger trembles.</summary>
    private const double Trembling = 8;

    /// <summary>The press that waits to become a long one. Of surfaces inside each other the innermost gets it.</summary>
    private static PointerPressedEventArgs? _held;

    private PointerPressedEventArgs? _press;
    private Phase _phase;
    private ITimer? _wait;
    private TopLevel? _window;

    public SlideableButton(InputElement surface)
    {
        surface.GestureRecognizers.Add(this);
        surface.AddHandler(InputElement.ContextRequestedEvent, OnContextRequested);
    }

    private enum Phase
    {
        Pressed,
        Scrolls,
        Moves,
    }

    /// <summary>Pressed and let go without moving.</summary>
    public event Action<PointerEventArgs>? onClick;

    /// <summary>Held still, or asked for the same with the right button or the menu key.</summary>
    public event Action? onLongClick;

    /// <summary>Held still, for what can be carried. From now on this surface alone has the pointer.</summary>
    public event Action<PointerEventArgs>? onMoveStart;

    /// <summary>Every movement after a long press.</summary>
    public event Action<PointerEventArgs>? onMove;

    /// <summary>The end of what a long press began: true when let go, false when taken back with Escape or interrupted.</summary>
    public event Action<bool>? onMoveEnd;

    /// <summary>Every movement of a scroll that <see cref="takesScroll"/> has accepted.</summary>
    public event Action<PointerEventArgs>? onScroll;

    public event Action? onScrollEnd;

    /// <summary>Zero for a handle: it is carried at once.</summary>
    public TimeSpan longClickTime { get; init; } = LONG_CLICK_TIME;

    /// <summary>Asked when a drag begins, with the press and the main direction: whether it scrolls something here.</summary>
    public Func<PointerEventArgs, Orientation, bool>? takesScroll { get; init; }

    public bool isPressed => _press != null;

    protected override void PointerPressed(PointerPressedEventArgs e)
    {
        if (_press != null || !e.Properties.IsLeftButtonPressed)
            return;
        _press = e;
        _phase = Phase.Pressed;
        if ((onLongClick != null || onMoveStart != null) && _held != e)
        {
            _held = e;
            if (longClickTime > TimeSpan.Zero)
                _wait = UiTimer.Once(longClickTime, Hold);
            else
                Hold();
        }
    }

    protected override void PointerMoved(PointerEventArgs e)
    {
        if (e.Pointer != _press?.Pointer)
            return;
        if (_phase == Phase.Pressed)
            StartScroll(e);
        if (_phase == Phase.Scrolls)
            onScroll?.Invoke(e);
        else if (_phase == Phase.Moves)
            onMove?.Invoke(e);
    }

    protected override void PointerReleased(PointerReleasedEventArgs e)
    {
        if (e.Pointer != _press?.Pointer)
            return;
        var isTap = _phase == Phase.Pressed && !e.Handled;
        End(true);
        if (isTap && onClick != null)
        {
            e.Handled = true;
            onClick(e);
        }
    }

    protected override void PointerCaptureLost(IPointer pointer)
    {
        if (pointer == _press?.Pointer)
            End(false);
    }

    private void Hold()
    {
        _phase = Phase.Moves;
        Capture(_press!.Pointer); // what was pressed inside lets go and will not click
        _window = TopLevel.GetTopLevel(Target as Visual);
        _window?.AddHandler(InputElement.KeyDownEvent, OnKeyDown, RoutingStrategies.Tunnel);
        onMoveStart?.Invoke(_press);
        onLongClick?.Invoke();
    }

    private void OnContextRequested(object? sender, ContextRequestedEventArgs e)
    {
        if (onLongClick == null)
            return;
        e.Handled = true;
        if (!isPressed) // a held finger asks too, and has its long press already
            onLongClick();
    }

    private void StartScroll(PointerEventArgs e)
    {
        var way = e.GetPosition(null) - _press!.GetPosition(null);
        if (Math.Abs(way.X) + Math.Abs(way.Y) <= Trembling)
            return;
        if (takesScroll?.Invoke(_press, Math.Abs(way.X) > Math.Abs(way.Y) ? Orientation.Horizontal : Orientation.Vertical) != true)
        {
            End(false);
            return;
        }
        StopWaiting();
        _phase = Phase.Scrolls;
        Capture(e.Pointer);
    }

    private void OnKeyDown(object? sender, KeyEventArgs e)
    {
        if (e.Key != Key.Escape)
            return;
        e.Handled = true;
        End(false);
    }

    private void End(bool isLetGo)
    {
        StopWaiting();
        _window?.RemoveHandler(InputElement.KeyDownEvent, OnKeyDown);
        var phase = _phase;
        (_press, _window, _phase) = (null, null, Phase.Pressed);
        if (phase == Phase.Moves)
            onMoveEnd?.Invoke(isLetGo);
        else if (phase == Phase.Scrolls)
            onScrollEnd?.Invoke();
    }

    private void StopWaiting()
    {
        _wait?.Dispose();
        _wait = null;
        if (_held == _press)
            _held = null;
    }
}
