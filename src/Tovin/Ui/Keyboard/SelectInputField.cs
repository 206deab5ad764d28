using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Threading;
using Avalonia.VisualTree;

namespace Tovin.Ui;

/// <summary>Brings the text box in use above the on-screen keyboard when that covers it.</summary>
internal static class SelectInputField
{
    public static void Attach()
    {
        InputElement.GotFocusEvent.AddClassHandler<TextBox>((_, _) => Dispatcher.UIThread.Post(LiftCovered));
        MobileKeyboardWatcher.OnChanged.Listen(new Lifetime(), LiftCovered); // as long as the process
    }

    private static void LiftCovered()
    {
        if (MobileKeyboardWatcher.Height > 0
            && Shell.current is { window: var window } shell
            && window.FocusManager?.GetFocusedElement() is TextBox box
            && box.FindAncestorOfType<PopupInputField>() == null
            && box.TranslatePoint(new Point(0, box.Bounds.Height), window)?.Y > window.ClientSize.Height - MobileKeyboardWatcher.Height)
        {
            shell.popups.OpenPopup<PopupInputField>().FocusInputField(box);
        }
    }
}
