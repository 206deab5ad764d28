using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>
/// Between the halves of a double click a popup may open or close, or the pressed button may go with its row.
/// The second half is not meant for what lies under the pointer then, and reaches nothing.
/// </summary>
internal sealed class DoubleClickGuard
{
    private readonly WeakReference<Visual?> _pressed = new(null);

    public DoubleClickGuard(RootPanel root) => root.AddHandler(InputElement.PointerPressedEvent, OnPressed, RoutingStrategies.Tunnel);

    /// <summary>Another screen or popup has come to the top.</summary>
    public void OnViewChanged() => _pressed.SetTarget(null);

    private void OnPressed(object? sender, PointerPressedEventArgs e)
    {
        if (e.ClickCount > 1)
            e.Handled = !_pressed.TryGetTarget(out var pressed) || !pressed.IsAttachedToVisualTree() || !pressed.IsEffectivelyVisible;
        else if (e.Source is Visual source)
            _pressed.SetTarget(source.FindAncestorOfType<Button>(includeSelf: true) ?? (Visual?)sender);
    }
}
