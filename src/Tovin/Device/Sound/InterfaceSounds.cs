using Avalonia;
using Avalonia.Controls;

namespace Tovin.Device;

/// <summary>The short sounds of the program's own controls and messages.</summary>
public sealed class InterfaceSounds
{
    private static readonly AttachedProperty<bool> IsSilentProperty = AvaloniaProperty.RegisterAttached<InterfaceSounds, Button, bool>("IsSilent");

    private readonly Source _click = Create("click", AudioVolumes.Channel.Sfx);
    private readonly Source _popupClose = Create("popup-close", AudioVolumes.Channel.Sfx);
    private readonly Source _alert = new() { clip = Load("alert") };
    private readonly Clip _preview = Load("preview");
    private Source? _previewing;

    private InterfaceSounds()
    {
    }

    public static InterfaceSounds instance { get; } = new();

    /// <summary>
    /// From now on every button clicks when it is pressed, by whatever means. The grounds of sliders and scroll bars are
    /// buttons that repeat: they would rattle.
    /// </summary>
    public static void ListenToButtons() => Button.ClickEvent.AddClassHandler<Button>(
        (button, e) =>
        {
            if (e.Source == button && button is not RepeatButton && !button.GetValue(IsSilentProperty))
                instance.PlayClick();
        },
        handledEventsToo: true);

    /// <summary>Keeps a button from clicking, because what it does has a sound of its own.</summary>
    public static void Silence(Button button) => button.SetValue(IsSilentProperty, true);

    public void PlayClick() => Restart(_click);

    public void PlayPopupClose() => Restart(_popupClose);

    /// <summary>Plays the alert once, as loud as the channel of its message.</summary>
    public void PlayAlert(AudioVolumes.Channel channel)
    {
        AudioVolumes.Apply(_alert, channel, 1);
        Restart(_alert);
    }

    /// <summary>Lets the user hear how loud a channel is. It follows the channel's slider while it plays.</summary>
    public void PlayPreview(AudioVolumes.Channel channel)
    {
        _previewing?.Stop();
        _previewing = new Source { clip = _preview };
        AudioVolumes.Bind(_previewing, channel);
        _previewing.Play();
    }

    private static void Restart(Source source)
    {
        source.Stop();
        source.Play();
    }

    private static Source Create(string name, AudioVolumes.Channel channel)
    {
        var source = new Source { clip = Load(name), holdsMicrophone = false };
        AudioVolumes.Bind(source, channel);
        return source;
    }

    private static Clip Load(string name) => new(PackagedFiles.Read($"Sounds/{name}.wav"));
}
