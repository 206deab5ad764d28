using Avalonia.Controls;
using Avalonia.Input;
using Avalonia.Input.TextInput;

namespace Tovin.Ui;

/// <summary>A text box with its caption. With a range it holds a whole number.</summary>
public class SkinnedInputFieldLabel : Field
{
    private int _min;
    private int _max;

    public SkinnedInputFieldLabel() => Content = new TextBox();

    /// <summary>The box made by the field, or the one that a view puts into it.</summary>
    public TextBox inputField => (TextBox)Content!;

    /// <summary>The whole number typed, none while it is missing or outside the range.</summary>
    public int? number => int.TryParse(inputField.Text, out var typed) && typed >= _min && typed <= _max ? typed : null;

    public override string? words => inputField.PasswordChar == default ? inputField.Text : null;

    protected override Control Target => inputField;

    public void SetLabel(string label) => Header = label;

    /// <summary>Shows a text without telling the owner.</summary>
    public void SetInputText(string? inputText) => inputField.SetValue(inputText);

    /// <summary>From now on something else than a whole number in the range is answered once the typing has ended.</summary>
    public void SetNumberRange(int min, int max)
    {
        (_min, _max) = (min, max);
        TextInputOptions.SetContentType(inputField, TextInputContentType.Digits);
        inputField.LostFocus += (_, _) => CheckNumber();
        inputField.KeyDown += OnKeyDown;
        inputField.TextChanged += (_, _) => SetError(null);
    }

    /// <summary>Enter presses the form's main button, but not with a wrong number.</summary>
    private void OnKeyDown(object? sender, KeyEventArgs e)
    {
        if (e.Key != Key.Enter)
            return;
        CheckNumber();
        e.Handled = number == null;
    }

    private void CheckNumber() =>
        SetError(number != null ? null : () => L.Get("Field_NumberRange").Replace("%MIN%", $"{_min}").Replace("%MAX%", $"{_max}"));
}
