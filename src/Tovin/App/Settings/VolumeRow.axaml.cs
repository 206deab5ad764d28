using Avalonia.Automation;
using Avalonia.Controls;

namespace Tovin.App;

/// <summary>A kind of sound with its volume, and a button to hear it.</summary>
public partial class VolumeRow : UserControl, ITextLocalizer
{
    public VolumeRow() => InitializeComponent();

    public required AudioVolumes.Channel channel
    {
        get;
        init
        {
            field = value;
            TextLocalisation.SetId(_name, nameId);
            TextLocalisation.SetNameId(_slider, nameId);
            _slider.SetValue(AudioVolumes.Get(value) * 100);
            _slider.OnUserChange(volume => AudioVolumes.Set(value, (float)(volume / 100)));
            InterfaceSounds.Silence(_preview);
            _preview.Click += (_, _) => InterfaceSounds.instance.PlayPreview(value);
            L.AddTextLocalizerListener(this);
            OnLanguageChanged();
        }
    }

    private string nameId => "PopupVolumes_" + channel;

    public void OnLanguageChanged()
    {
        var listen = string.Format(L.Get("PopupVolumes_Preview"), L.Get(nameId));
        AutomationProperties.SetName(_preview, listen);
        ToolTip.SetTip(_preview, listen);
    }
}
