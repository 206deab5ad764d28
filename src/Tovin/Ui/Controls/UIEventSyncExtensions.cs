using Avalonia;
using Avalonia.Controls;
using Avalonia.Controls.Primitives;

namespace Tovin.Ui;

/// <summary>
/// Keeps what the program shows apart from what the user does: <c>SetValue</c> changes a control silently,
/// <c>OnUserChange</c> hears of all other changes.
/// </summary>
public static class UIEventSyncExtensions
{
    private static bool _silent;

    /// <param name="isOn">None for something between.</param>
    public static void SetValue(this Avalonia.Controls.Primitives.ToggleButton toggle, bool? isOn) =>
        SetSilently(toggle, Avalonia.Controls.Primitives.ToggleButton.IsCheckedProperty, isOn);

    public static void SetValue(this RangeBase slider, double value) => SetSilently(slider, RangeBase.ValueProperty, value);

    public static void SetValue(this TextBox box, string? text) => SetSilently(box, TextBox.TextProperty, text);

    /// <summary>New ends of the scale; a value outside them moves in without a word.</summary>
    public static void SetRange(this RangeBase slider, double minimum, double maximum)
    {
        SetSilently(slider, RangeBase.MinimumProperty, minimum);
        SetSilently(slider, RangeBase.MaximumProperty, maximum);
    }

    public static void OnUserChange(this Avalonia.Controls.Primitives.ToggleButton toggle, Action<bool> handler) =>
        Watch(toggle, Avalonia.Controls.Primitives.ToggleButton.IsCheckedProperty, isOn => handler(isOn == true));

    public static void OnUserChange(this RangeBase slider, Action<double> handler) => Watch(slider, RangeBase.ValueProperty, handler);

    public static void OnUserChange(this TextBox box, Action<string?> handler) => Watch(box, TextBox.TextProperty, handler);

    /// <summary>Silent for every control: a radio button that goes on turns another one off.</summary>
    private static void SetSilently<T>(AvaloniaObject control, StyledProperty<T> property, T value)
    {
        var former = _silent;
        _silent = true;
        try
        {
            control.SetValue(property, value); // a "current" value would be lost when a range with another minimum gets its style
        }
        finally
        {
            _silent = former;
        }
    }

    private static void Watch<T>(AvaloniaObject control, AvaloniaProperty<T> property, Action<T> handler) =>
        control.PropertyChanged += (_, e) =>
        {
            if (!_silent && e.Property == property)
                handler(e.GetNewValue<T>());
        };
}
