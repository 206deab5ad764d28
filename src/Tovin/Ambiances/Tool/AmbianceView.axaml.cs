/*
 * Shows one ambiance as a tile and passes presses on to its owner as events. InitFromAmbiance
 * fills it first; attaching it then creates _outlining and starts LoadMissing, which the owner can
 * call again later. The sound's file is fetched only to draw its waveform.
 */
using Avalonia.Controls;

namespace Tovin.Ambiances;

/// <summary>The tile of an ambiance. It plays nothing itself, and so needs only the outline of its sound.</summary>
public partial class AmbianceView : UserControl
{
    private AmbianceAsset? _sound;
    private TimeSpan _waveformDelay;
    /// <summary>
    /// Null until the tile is attached, and LoadMissing then skips the waveform. Attaching calls it
    /// again.
    /// </summary>
    private Latest? _outlining;

    public AmbianceView()
    {
        InitializeComponent();
        Wire(_playButton, "AmbianceView_Play", AmbianceViewEvent.PLAY);
        Wire(_deleteButton, "AmbianceView_Delete", AmbianceViewEvent.DELETE);
        _imageRoot.Tapped += (_, _) => onAmbianceViewEvents?.Invoke(this, AmbianceViewEvent.PLAY);
        this.WhileAttached(lifetime =>
        {
            _outlining = new Latest(lifetime);
            LoadMissing();
        });
    }

    public enum AmbianceViewEvent
    {
        DELETE = 0,
        PLAY = 2,
    }

    public event Action<AmbianceView, AmbianceViewEvent>? onAmbianceViewEvents;

    public string id { get; private set; } = "";

    public string? title => _title.Text;

    public bool isPredefined { get; private set; }

    /// <summary>Called once, before the tile is shown.</summary>
    public void InitFromAmbiance(Ambiance ambiance, bool isPredefined, double delayToShowWaveform)
    {
        (id, _title.Text, this.isPredefined) = (ambiance.id, ambiance.title, isPredefined);
        (_picture.asset, _sound, _waveformDelay) = (ambiance.image, ambiance.sound, TimeSpan.FromSeconds(delayToShowWaveform));
        (_imageRoot.IsVisible, _waveform.IsVisible, _deleteButton.IsVisible) = (ambiance.HasImage, ambiance.HasSound, !isPredefined);
        // The spoken value is the title, which the buttons got as a getter in the constructor,
        // before there was one. It has to be read again now.
        AccessibleElement.Ensure(_playButton).SetNodeProperties();
        AccessibleElement.Ensure(_deleteButton).SetNodeProperties();
    }

    /// <summary>Tries again for what has not come.</summary>
    public void LoadMissing()
    {
        _picture.LoadMissing();
        if (_sound is { } sound && !_waveform.isBuilt)
            _outlining?.Run(cancellation => DrawWaveformAsync(sound, cancellation));
    }

    private void Wire(Button button, string labelId, AmbianceViewEvent viewEvent)
    {
        var spoken = AccessibleElement.Ensure(button);
        (spoken.labelKey, spoken.valueGetter) = (labelId, () => title);
        button.Click += (_, _) => onAmbianceViewEvents?.Invoke(this, viewEvent);
    }

    private async Task DrawWaveformAsync(AmbianceAsset sound, CancellationToken cancellation)
    {
        // Without a file nothing is drawn, and a later LoadMissing can try again.
        if (await AmbianceAssetCache.EnsureLocalAsync(sound, cancellation) is not { } path)
            return;
        // The wait starts once the file is there. Owners give tiles different delays, so that a
        // list of waveforms is not built all at once.
        await Task.Delay(_waveformDelay, Clock.provider, cancellation);
        await _waveform.BuildWaveformAsync(path, cancellation);
    }
}
