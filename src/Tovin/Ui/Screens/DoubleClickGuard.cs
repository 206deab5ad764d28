using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>
/// Between the halves of a double click a popup may open or close, or the pressed button may go with its row or be pushed away
/// by another. The second half is not meant for what lies under the pointer then, and reaches nothing. Nor does it reach a
/// button of the class "once", which takes the place of its opposite, as "stop" that of "start".
/// </summary>
internal sealed class DoubleClickGuard
{
    private readonly WeakReference<Visual?> _pressed = new(null);

    public DoubleClickGuard(RootPanel root) => root.AddHandler(InputElement.PointerPressedEvent, OnPressed, RoutingStrategies.Tunnel);

    /// <summary>Another screen or popup has come to the top.</summary>
    public void OnViewChanged() => _pressed.SetTarget(null);

    private void OnPressed(object? sender, PointerPressedEventArgs e)
    {
        var button = (e.Source as Visual)?.FindAncestorOfType<Button>(includeSelf: true);
        if (e.ClickCount <= 1)
            _pressed.SetTarget(button ?? (Visual?)sender);
        else if (button?.Classes.Contains("once") == true || !_pressed.TryGetTarget(out var pressed) || HasGone(pressed) || IsPushedAway(pressed, button))
            Swallow(e);
    }

    private static void Swallow(PointerPressedEventArgs e)
    {
        e.Handled = true;
        e.PreventGestureRecognition(); // gestures, such as a tap on the agenda's hours, begin with handled presses too
    }

    private static bool IsPushedAway(Visual pressed, Button? underPointer) => pressed is Button && underPointer != null && underPointer != pressed;

    /// <summary>What fades out, as the bubble of a guide does, lets clicks through already.</summary>
    private static bool HasGone(Visual pressed) =>
        !pressed.IsAttachedToVisualTree() || !pressed.IsEffectivelyVisible
        || pressed.GetVisualAncestors().Any(around => around is InputElement { IsHitTestVisible: false });
}
