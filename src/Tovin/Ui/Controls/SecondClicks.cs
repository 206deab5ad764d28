using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;

namespace Tovin.Ui;

/// <summary>For a button that takes the place of its opposite, as "stop" that of "start".</summary>
public static class SecondClicks
{
    /// <summary>The second half of a double click would undo the first.</summary>
    public static void IgnoreSecondClicks(this Button button) =>
        button.AddHandler(InputElement.PointerPressedEvent, (_, e) => e.Handled = e.ClickCount > 1, RoutingStrategies.Tunnel);
}
