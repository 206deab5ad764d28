using Avalonia.Automation;
using Avalonia.Controls;
using Tovin.Device;

namespace Tovin;

/// <summary>One kind of sound with its volume, and a button to hear it.</summary>
public partial class VolumeRow : UserControl
{
    public VolumeRow() => InitializeComponent();

    public void SetData(AudioVolumes.Channel channel)
    {
        var name = L.Get("PopupVolumes_" + channel);
        var listen = string.Format(L.Get("PopupVolumes_Preview"), name);
        _name.Text = name;
        AutomationProperties.SetName(_slider, name);
        AutomationProperties.SetName(_preview, listen);
        ToolTip.SetTip(_preview, listen);
        _slider.SetValue(AudioVolumes.Get(channel) * 100);
        _slider.OnUserChange(value => AudioVolumes.Set(channel, (float)(value / 100)));
        InterfaceSounds.Silence(_preview);
        _preview.Click += (_, _) => InterfaceSounds.instance.PlayPreview(channel);
    }
}
