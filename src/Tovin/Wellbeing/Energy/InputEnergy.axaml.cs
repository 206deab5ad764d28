using Avalonia.Controls;

namespace Tovin.Wellbeing;

/// <summary>The energy points of an event or tag, set with a slider: costs at the left, gains at the right.</summary>
public partial class InputEnergy : Field
{
    public InputEnergy()
    {
        InitializeComponent();
        _slider.OnUserChange(_ => OnSliderChanged());
    }

    /// <summary>Raised by the user and by <see cref="SetValue"/>.</summary>
    public event Action<int>? onValueChanged;

    public EnergyView energyView { get; } = new();

    public int value => (int)Math.Round(_slider.Value);

    public bool locked => Locked;

    protected override Control Target => (Control)Content!; // asked for before the slider has its name

    public void SetRange(int min, int max)
    {
        var former = value;
        _slider.SetRange(min, max);
        if (value != former)
            OnSliderChanged();
    }

    public void SetValue(int value)
    {
        _slider.SetValue(value);
        OnSliderChanged();
    }

    public void SetLocked(bool locked) => Locked = locked;

    private void OnSliderChanged()
    {
        energyView.Init(value, false);
        onValueChanged?.Invoke(value);
    }
}
