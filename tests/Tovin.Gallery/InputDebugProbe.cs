using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;

namespace Tovin.Gallery;

/// <summary>Writes into the log what controls are told of pointer and focus, to find out why one does not react.</summary>
public static class InputDebugProbe
{
    /// <summary>Follows a control and all that is in it.</summary>
    public static void Attach(Control control)
    {
        var isDragged = false;
        Log(InputElement.PointerPressedEvent, _ => "PointerDown");
        Log(InputElement.PointerReleasedEvent, _ => "PointerUp");
        Log(InputElement.TappedEvent, _ => "PointerClick");
        Log(InputElement.GotFocusEvent, _ => "Select");
        Log(InputElement.LostFocusEvent, _ => "Deselect");
        Log(InputElement.PointerMovedEvent, e =>
        {
            var wasDragged = isDragged;
            isDragged = e.Properties.IsLeftButtonPressed;
            return isDragged ? wasDragged ? "Drag" : "BeginDrag" : wasDragged ? "EndDrag" : null;
        });

        void Log<T>(RoutedEvent<T> input, Func<T, string?> name) where T : RoutedEventArgs => control.AddHandler(input, (_, e) =>
        {
            if (name(e) is { } text)
                AppLog.Info($"{text} {e.Source}");
        }, handledEventsToo: true);
    }
}
