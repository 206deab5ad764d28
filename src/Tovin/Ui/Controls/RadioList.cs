using System.Globalization;
using Avalonia.Controls;
using Avalonia.Input;

namespace Tovin.Ui;

/// <summary>Choices one below the other. Tab reaches the chosen one; from there the arrow keys go on, and a letter to the next text that begins with it.</summary>
public class RadioList : StackPanel
{
    public RadioList()
    {
        KeyboardNavigation.SetTabNavigation(this, KeyboardNavigationMode.Once);
    }

    /// <summary>Whether the arrow keys choose at once. Where a choice closes the popup they only move on.</summary>
    public bool ArrowsChoose { get; set; } = true;

    protected override Type StyleKeyOverride => typeof(StackPanel);

    protected override void OnKeyDown(KeyEventArgs e)
    {
        base.OnKeyDown(e);
        var step = e.Key switch
        {
            Key.Down or Key.Right => 1,
            Key.Up or Key.Left => -1,
            _ => 0,
        };
        if (e.Handled || step == 0 || e.KeyModifiers != KeyModifiers.None)
            return;
        var choices = Choices();
        var index = choices.FindIndex(choice => choice.IsFocused);
        if (index < 0)
            return;
        var next = choices[(index + step + choices.Count) % choices.Count];
        next.Focus(NavigationMethod.Directional);
        if (ArrowsChoose && next is RadioButton)
            next.IsChecked = true;
        e.Handled = true;
    }

    protected override void OnTextInput(TextInputEventArgs e)
    {
        base.OnTextInput(e);
        var choices = Choices();
        var index = choices.FindIndex(choice => choice.IsFocused) + 1;
        choices.Skip(index).Concat(choices.Take(index)).FirstOrDefault(choice => BeginsWith(choice.Content as string, e.Text))?.Focus(NavigationMethod.Directional);
    }

    /// <summary>An e finds an É.</summary>
    private static bool BeginsWith(string? text, string? letter) =>
        !string.IsNullOrWhiteSpace(letter) && AccessibilityLabels.culture.CompareInfo.IsPrefix(text ?? "", letter, CompareOptions.IgnoreCase | CompareOptions.IgnoreNonSpace);

    private List<Avalonia.Controls.Primitives.ToggleButton> Choices() =>
        Children.OfType<Avalonia.Controls.Primitives.ToggleButton>().Where(choice => choice.IsEffectivelyVisible && choice.IsEffectivelyEnabled).ToList();
}
