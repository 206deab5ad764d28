/*
 * Ties one audio channel to a slider and a preview button. The setup happens when channel is set,
 * not in the constructor, because the texts and the starting volume depend on it. The preview
 * plays an interface sound or, for the voice channel, speaks a sample.
 */
using Avalonia.Automation;
using Avalonia.Controls;
using Tovin.Voice;

namespace Tovin.App;

/// <summary>A kind of sound with its volume, and a button to hear it.</summary>
public partial class VolumeRow : UserControl, ITextLocalizer
{
    /// <summary>
    /// Null until the row is first attached; spoken previews run within it.
    /// </summary>
    private Lifetime? _shown;

    public VolumeRow()
    {
        InitializeComponent();
        this.WhileAttached(lifetime => _shown = lifetime);
    }

    public required AudioVolumes.Channel channel
    {
        get;
        init
        {
            field = value;
            TextLocalisation.SetId(_name, nameId);
            TextLocalisation.SetNameId(_slider, nameId);
            // The slider works in hundredths of the stored volume: 0.25 is shown as 25, and 25 is
            // stored as 0.25.
            _slider.SetValue(AudioVolumes.Get(value) * 100);
            _slider.OnUserChange(volume => AudioVolumes.Set(value, (float)(volume / 100)));
            InterfaceSounds.Silence(_preview);
            _preview.Click += (_, _) => Preview();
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

    private void Preview()
    {
        if (channel != AudioVolumes.Channel.Voice)
        {
            InterfaceSounds.instance.PlayPreview(channel);
        }
        else if (_shown is { } shown && TovinTTSService.instance is { } speech)
        {
            // Earlier speech is stopped before the sample begins. Without a speech service, or
            // before the row is attached, a click on the voice row does nothing.
            speech.Stop();
            shown.Run(() => speech.SpeakAsync(L.Get(TovinTTSService.ChoiceTextKey), TovinTTSService.chosenVoiceId, new Source(shown.closing)));
        }
    }
}
