namespace Tovin;

/// <summary>An on/off switch with its text; the whole row switches.</summary>
public class ToggleButton : Avalonia.Controls.Primitives.ToggleButton
{
    private Action<ToggleButton, bool>? _onToggleChanged;

    public ToggleButton()
    {
        Classes.Add("switch");
    }

    protected override Type StyleKeyOverride => typeof(Avalonia.Controls.Primitives.ToggleButton);

    /// <summary>Shows a state without telling anybody; the callback hears of what comes after.</summary>
    public void InitToggle(bool toggleOn, Action<ToggleButton, bool> onToggleChanged)
    {
        SetToggleOn(toggleOn, false);
        _onToggleChanged = onToggleChanged;
    }

    public void SetToggleOn(bool toggleOn, bool animate)
    {
        Classes.Set("still", !animate);
        IsChecked = toggleOn;
        _onToggleChanged?.Invoke(this, toggleOn);
    }

    protected override void Toggle() => SetToggleOn(IsChecked != true, true);
}
