using Avalonia;
using Avalonia.Controls;

namespace Tovin.Ui;

/// <summary>Makes a text box write small letters only, as in an e-mail address.</summary>
public sealed class InputFieldNoAutoCaps
{
    public static readonly AttachedProperty<bool> IsOnProperty = AvaloniaProperty.RegisterAttached<InputFieldNoAutoCaps, TextBox, bool>("IsOn");

    static InputFieldNoAutoCaps()
    {
        IsOnProperty.Changed.AddClassHandler<TextBox>((box, _) => Lower(box));
        TextBox.TextChangedEvent.AddClassHandler<TextBox>((box, _) => Lower(box)); // earlier, the box would still draw the capital
    }

    public static bool GetIsOn(TextBox box) => box.GetValue(IsOnProperty);

    public static void SetIsOn(TextBox box, bool isOn) => box.SetValue(IsOnProperty, isOn);

    private static void Lower(TextBox box)
    {
        if (GetIsOn(box) && box.Text?.ToLowerInvariant() is { } lower && lower != box.Text)
            box.SetCurrentValue(TextBox.TextProperty, lower);
    }
}
