using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Threading;
using Avalonia.VisualTree;
using static Tovin.Ui.PopupManager;

namespace Tovin.Ui;

/// <summary>Brings the text box in use above the on-screen keyboard when that covers it.</summary>
internal static class SelectInputField
{
    public static void Attach()
    {
        InputElement.GotFocusEvent.AddClassHandler<TextBox>((_, _) => Dispatcher.UIThread.Post(LiftCovered));
        MobileKeyboardWatcher.OnChanged += LiftCovered;
    }

    private static void LiftCovered()
    {
        if (MobileKeyboardWatcher.Height > 0
            && AppManager.instance is { } app
            && TopLevel.GetTopLevel(app.popupManager.popupRoot) is { } window
            && window.FocusManager?.GetFocusedElement() is TextBox box
            && box.FindAncestorOfType<PopupInputField>() == null
            && box.TranslatePoint(new Point(0, box.Bounds.Height), window)?.Y > window.ClientSize.Height - MobileKeyboardWatcher.Height)
        {
            app.popupManager.OpenPopup<PopupInputField>(PopupId.InputField, true)?.FocusInputField(box);
        }
    }
}
