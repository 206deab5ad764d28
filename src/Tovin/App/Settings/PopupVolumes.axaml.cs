namespace Tovin.App;

/// <summary>How loud each kind of sound is.</summary>
public partial class PopupVolumes : Popup
{
    public PopupVolumes()
    {
        InitializeComponent();
        foreach (var channel in Enum.GetValues<AudioVolumes.Channel>())
            _rows.Children.Add(new VolumeRow { channel = channel });
    }
}
