using Avalonia.Controls;
using Avalonia.Input;

namespace Tovin;

/// <summary>Radio buttons one below the other. Tab reaches the chosen one, the arrow keys go on from there.</summary>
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
        var radios = Children.OfType<RadioButton>().Where(radio => radio.IsEffectivelyVisible && radio.IsEffectivelyEnabled).ToList();
        var index = radios.FindIndex(radio => radio.IsFocused);
        if (index < 0)
            return;
        var next = radios[(index + step + radios.Count) % radios.Count];
        next.Focus(NavigationMethod.Directional);
        if (ArrowsChoose)
            next.IsChecked = true;
        e.Handled = true;
    }
}
