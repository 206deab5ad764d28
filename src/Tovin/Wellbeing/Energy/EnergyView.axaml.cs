using Avalonia.Controls;

namespace Tovin.Wellbeing;

/// <summary>The badge with the energy points of an event or tag, and a mark when little energy is left after it.</summary>
public partial class EnergyView : ContentControl
{
    public EnergyView()
    {
        InitializeComponent();
        AccessibleElement.Ensure(_energyLabel).valueGetter = () => _energyAlert.IsVisible ? L.Get("Accessibility_EnergyAlert") : null;
    }

    /// <summary>The number, for who wants it in another style.</summary>
    public TextBlock label => _energyLabel;

    protected override Type StyleKeyOverride => typeof(ContentControl);

    /// <summary>Energy points as they are written: a gain has its sign, too.</summary>
    public static string Format(int energy) => energy.ToString("+0;−0;0");

    public void Init(int energy, bool showAlert)
    {
        _energyLabel.Text = Format(energy);
        Classes.Set("cost", energy < 0);
        Classes.Set("recovery", energy > 0);
        ShowAlert(showAlert);
    }

    public void ShowAlert(bool show)
    {
        _energyAlert.IsVisible = show;
        AccessibleElement.Ensure(_energyLabel).SetNodeProperties();
    }
}
