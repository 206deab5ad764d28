using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Interactivity;

namespace Tovin.Ui;

/// <summary>
/// Lets Home, End and the keys for whole words lead where they say when a text is selected. Where the caret stands there already,
/// the toolkit takes it to the start of the selection, or leaves the text selected, and the next letter replaces it.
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
            new(Key.Left, keys.WholeWordTextActionModifiers), new(Key.Right, keys.WholeWordTextActionModifiers),
        ];
        if (moves.Any(move => move.Matches(e)))
            box.SelectionStart = box.SelectionEnd = box.CaretIndex;
    }
}
