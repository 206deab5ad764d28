using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Presenters;
using Avalonia.Controls.Primitives;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>
/// Sees to it that scrolling a form, by wheel or finger, changes none of the fields on the way, and that the keyboard
/// never stands on what is half hidden.
/// </summary>
internal static class FormScrolling
{
    private const double WheelStep = 50;
    private const double Slop = 8;

    private static WheelSteps _turned;
    private static PointerPressedEventArgs? _held;
    private static IPointer? _sliding;

    public static void Attach()
    {
        InputElement.PointerWheelChangedEvent.AddClassHandler<Slider>(OnWheel);
        InputElement.PointerWheelChangedEvent.AddClassHandler<TextBox>(OnWheel, RoutingStrategies.Tunnel);
        InputElement.PointerPressedEvent.AddClassHandler<Slider>(OnPressed, RoutingStrategies.Tunnel);
        InputElement.PointerMovedEvent.AddClassHandler<Slider>(OnMoved, RoutingStrategies.Tunnel);
        InputElement.PointerReleasedEvent.AddClassHandler<Slider>(OnReleased, RoutingStrategies.Tunnel);
        Control.RequestBringIntoViewEvent.AddClassHandler<ScrollContentPresenter>(OnBringIntoView);
    }

    /// <summary>The room that a page keeps at its ends is for what floats over it: nothing is brought into view beneath that.</summary>
    private static void OnBringIntoView(ScrollContentPresenter page, RequestBringIntoViewEventArgs e)
    {
        if (page.Child is { Margin: var room })
            e.TargetRect = e.TargetRect.Inflate(new Thickness(0, room.Top, 0, room.Bottom));
    }

    /// <summary>The slider with the focus moves as by its arrow keys.</summary>
    private static void OnWheel(Slider slider, PointerWheelEventArgs e)
    {
        if (!slider.IsFocused || e.Delta.Y == 0)
            return;
        e.Handled = true;
        var steps = _turned.Add(e);
        for (var step = 0; step < Math.Abs(steps); step++)
            slider.RaiseEvent(new KeyEventArgs { RoutedEvent = InputElement.KeyDownEvent, Key = steps > 0 ? Key.Up : Key.Down });
    }

    /// <summary>A long text scrolls by itself only while it is written.</summary>
    private static void OnWheel(TextBox box, PointerWheelEventArgs e)
    {
        if (box.IsFocused || box.FindAncestorOfType<ScrollViewer>() is not { } form || form.Extent.Height <= form.Viewport.Height)
            return;
        form.Offset -= e.Delta * WheelStep;
        e.Handled = true;
    }

    /// <summary>A finger beside the thumb may be about to scroll: its press waits until it moves sideways or is lifted.</summary>
    private static void OnPressed(Slider slider, PointerPressedEventArgs e)
    {
        if (e.Pointer.Type == PointerType.Mouse || e == _held || (e.Source as Control)?.FindAncestorOfType<Thumb>(true) != null)
            return;
        _held = e;
        e.Handled = true;
    }

    private static void OnMoved(Slider slider, PointerEventArgs e)
    {
        if (e.Pointer == _held?.Pointer && Math.Abs(e.GetPosition(slider).X - _held.GetPosition(slider).X) > Slop)
        {
            _sliding = e.Pointer;
            PressNow();
        }
        if (e.Pointer == _sliding)
            e.PreventGestureRecognition();
    }

    private static void OnReleased(Slider slider, PointerReleasedEventArgs e)
    {
        if (e.Pointer == _held?.Pointer)
            PressNow();
    }

    private static void PressNow()
    {
        _held!.Handled = false;
        ((Interactive)_held.Source!).RaiseEvent(_held);
        _held = null;
    }
}
