/*
 * Shows the timer's stored preferences and writes a change back as soon as the user makes it.
 * AddRadios builds one group of radio buttons for each of the two sound banks, and both groups
 * play their samples through the same _previewSource.
 */
using Avalonia.Controls;
using Avalonia.Media;

namespace Tovin.Ambiances;

/// <summary>Colour, direction and sounds of the timer. Every choice is kept at once, and a sound is heard when it is chosen.</summary>
public partial class MenuTimeTimerSettings : Menu
{
    private readonly Source _previewSource;

    public MenuTimeTimerSettings()
    {
        InitializeComponent();
        _previewSource = new Source(closing);
        AudioVolumes.Bind(_previewSource, AudioVolumes.Channel.Timer);
        _colorButton.Click += (_, _) => TimerPreferences.PickColor(ShowColor);
        _directionToggle.SetValue(TimerPreferences.fillClockwise);
        _directionToggle.OnUserChange(isOn => TimerPreferences.fillClockwise = isOn);
        ShowColor();
        AddRadios(_soundRadiosParent, TimerSoundBank.endSounds);
        AddRadios(_checkpointRadiosParent, TimerSoundBank.checkpointSounds);
    }

    public override bool showsNavBar => true;

    private void ShowColor()
    {
        // Without a chosen colour the swatch keeps the fill that it has.
        if (TimerPreferences.color is { } color)
            _colorSwatch.Fill = new SolidColorBrush(color);
    }

    private void AddRadios(Panel parent, TimerSoundBank bank)
    {
        // Comes first, because the radios below are checked by comparing with bank.chosen.
        bank.MendChoice();
        // One more than the bank's count, for the choice of no sound. Labels count from 1, so
        // index 0 is shown as sound 1.
        foreach (var index in Enumerable.Range(TimerSoundBank.NONE_INDEX, bank.count + 1))
        {
            var label = index < 0 ? L.Get("MenuTimeTimerSettings_NoSound") : string.Format(L.Get("MenuTimeTimerSettings_SoundOption"), index + 1);
            var radio = new SkinnedToggleRadio { Content = label, IsChecked = index == bank.chosen };
            InterfaceSounds.Silence(radio);
            radio.OnUserChange(isOn =>
            {
                // The radio that loses the choice may report as well; it must not store its own
                // index.
                if (!isOn)
                    return;
                bank.chosen = index;
                bank.PlayChosen(_previewSource);
            });
            parent.Children.Add(radio);
        }
    }
}
