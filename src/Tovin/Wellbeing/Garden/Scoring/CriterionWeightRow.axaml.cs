using Avalonia.Automation;
using Avalonia.Controls;

namespace Tovin.Wellbeing;

/// <summary>The card of a criterion: its switch, its weight, and how it stands today.</summary>
public partial class CriterionWeightRow : UserControl
{
    private const double OffOpacity = 0.4;

    public CriterionWeightRow() => InitializeComponent();

    public enum ChangeKind
    {
        Slider = 0,
        Toggle = 1,
    }

    /// <summary>The user has changed <see cref="weight"/>.</summary>
    public event Action<CriterionWeightRow, ChangeKind>? onStateChanged;

    public required Criterion criterion { get; init; }

    public required CriterionWeight weight
    {
        get;
        init
        {
            field = value;
            _enabledToggle.InitToggle(value.IsEnabled, (_, isOn) =>
            {
                value.IsEnabled = isOn;
                onStateChanged?.Invoke(this, ChangeKind.Toggle);
            });
            _slider.OnUserChange(percent =>
            {
                value.Priority = (int)Math.Round(percent);
                onStateChanged?.Invoke(this, ChangeKind.Slider);
            });
        }
    }

    /// <summary>Shows the weight as it is now, without telling anybody.</summary>
    /// <param name="ratio">The criterion's own score, from 0 to 1.</param>
    public void Show(string name, float ratio)
    {
        _enabledToggle.Content = name;
        AutomationProperties.SetName(_slider, string.Format(L.Get("MenuGardenSettings_CriterionWeightOf"), name));
        _slider.SetValue(weight.Priority);
        _sliderLabel.Text = string.Format(L.Get("MenuGardenSettings_CriterionPercentage"), weight.Priority);
        _currentValueLabel.Text = float.IsNaN(ratio)
            ? L.Get("MenuGardenSettings_CriterionValuePending")
            : string.Format(L.Get("MenuGardenSettings_CriterionCurrentValue"), GardenState.ClampPercent(ratio * 100));
        (_bodyGroup.Opacity, _bodyGroup.IsEnabled) = (weight.IsEnabled ? 1 : OffOpacity, weight.IsEnabled);
    }
}
