using Avalonia;
using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Threading;

namespace Tovin.Ui;

/// <summary>Brings the text box in use above the on-screen keyboard when that covers it.</summary>
public sealed class SelectInputField
{
    /// <summary>Lifts the box each time it takes the keyboard, whatever is covered.</summary>
    public static readonly AttachedProperty<bool> ForcePopupProperty = AvaloniaProperty.RegisterAttached<SelectInputField, TextBox, bool>("ForcePopup");

    public static readonly AttachedProperty<bool> ShowCopyPasteButtonsProperty =
        AvaloniaProperty.RegisterAttached<SelectInputField, TextBox, bool>("ShowCopyPasteButtons", true);

    private static readonly TimeSpan ForceDelay = TimeSpan.FromSeconds(0.2);

    /// <summary>A box is lifted, or on its way back: the focus that it takes meanwhile is no new selection.</summary>
    private static bool _isFocused;

    public static bool GetForcePopup(TextBox box) => box.GetValue(ForcePopupProperty);

    public static void SetForcePopup(TextBox box, bool force) => box.SetValue(ForcePopupProperty, force);

    public static bool GetShowCopyPasteButtons(TextBox box) => box.GetValue(ShowCopyPasteButtonsProperty);

    public static void SetShowCopyPasteButtons(TextBox box, bool show) => box.SetValue(ShowCopyPasteButtonsProperty, show);

    internal static void Attach()
    {
        InputElement.GotFocusEvent.AddClassHandler<TextBox>((box, _) => OnSelected(box));
        MobileKeyboardWatcher.OnChanged.Listen(new Lifetime(), LiftCovered); // as long as the process
    }

    private static void OnSelected(TextBox box)
    {
        if (!GetForcePopup(box))
            Dispatcher.UIThread.Post(LiftCovered);
        else if (!_isFocused)
            Shell.current?.lifetime.Once(ForceDelay, () => Lift(box));
    }

    private static void LiftCovered()
    {
        if (MobileKeyboardWatcher.Height > 0
            && Shell.current?.window is { } window
            && window.FocusManager?.GetFocusedElement() is TextBox box
            && box.TranslatePoint(new Point(0, box.Bounds.Height), window)?.Y > window.ClientSize.Height - MobileKeyboardWatcher.Height)
        {
            Lift(box);
        }
    }

    private static void Lift(TextBox box)
    {
        if (_isFocused || !box.IsFocused)
            return;
        _isFocused = true;
        var popup = Shell.current!.popups.OpenPopup<PopupInputField>();
        popup.FocusInputField(box);
        popup.ShowCopyPasteButton(GetShowCopyPasteButtons(box));
        popup.onClosed += () => _isFocused = false;
    }
}
