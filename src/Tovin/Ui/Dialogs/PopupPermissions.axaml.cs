using static Tovin.Ui.AppPermissions;

namespace Tovin.Ui;

/// <summary>What the program may listen to and look at, to be changed at any time.</summary>
public partial class PopupPermissions : Popup
{
    public PopupPermissions()
    {
        InitializeComponent();
        Bind(_microphone, Kind.Microphone);
        Bind(_camera, Kind.Camera);
    }

    private static void Bind(Avalonia.Controls.Primitives.ToggleButton toggle, Kind kind)
    {
        toggle.SetValue(IsGranted(kind));
        toggle.OnUserChange(isOn => Set(kind, isOn));
    }
}
