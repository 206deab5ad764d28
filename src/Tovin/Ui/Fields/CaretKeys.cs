using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;

namespace Tovin.Ui;

/// <summary>
/// Lets Home and End lead where they say when a text is selected. Where the caret stands there already, the toolkit takes
/// it to the start of the selection.
/// </summary>
internal static class CaretKeys
{
    public static void Attach() => InputElement.KeyDownEvent.AddClassHandler<TextBox>(OnKeyDown, RoutingStrategies.Tunnel);

    private static void OnKeyDown(TextBox box, KeyEventArgs e)
    {
        if (box.SelectionStart == box.SelectionEnd || Application.Current?.PlatformSettings?.HotkeyConfiguration is not { } keys)
            return;
        KeyGesture[] moves =
        [
            .. keys.MoveCursorToTheStartOfLine, .. keys.MoveCursorToTheEndOfLine,
            .. keys.MoveCursorToTheStartOfDocument, .. keys.MoveCursorToTheEndOfDocument,
        ];
        if (moves.Any(move => move.Matches(e)))
            box.SelectionStart = box.SelectionEnd = box.CaretIndex;
    }
}
