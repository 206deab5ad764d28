using Avalonia.Controls;
using Avalonia.Interactivity;

namespace Tovin.Voice;

/// <summary>The seek bar of a player, laid over the waveform of its clip.</summary>
public partial class WaveformPlaybackSlider : UserControl
{
    private AudioPlayer? _audioPlayer;
    private Latest? _build;
    private TimeSpan _delay;

    public WaveformPlaybackSlider()
    {
        InitializeComponent();
        _slider.ValueChanged += (_, e) => _waveform.playhead = e.NewValue;
        _slider.AddHandler(PointerPressedEvent, (_, _) => OnBeginDrag(), RoutingStrategies.Tunnel, handledEventsToo: true);
        _slider.AddHandler(PointerReleasedEvent, (_, _) => OnEndDrag(), RoutingStrategies.Tunnel, handledEventsToo: true);
        _slider.PointerMoved += (_, e) =>
        {
            if (!e.Properties.IsLeftButtonPressed)
                OnEndDrag(); // another window has come in the middle of it, and has had the release
        };
        this.WhileAttached(lifetime =>
        {
            _build = new Latest(lifetime);
            BuildLater();
        });
    }

    public Slider slider => _slider;

    /// <summary>Becomes the player's seek bar. The delay keeps the tiles of a list from drawing all at once.</summary>
    public void Bind(AudioPlayer player, double delaySeconds)
    {
        (_audioPlayer, _delay) = (player, TimeSpan.FromSeconds(delaySeconds));
        player.SetSeekBar(_slider);
        BuildLater();
    }

    private void OnBeginDrag() => _audioPlayer?.BeginDragSeek();

    private void OnEndDrag() => _audioPlayer?.EndDragSeek();

    private void BuildLater() => _build?.Run(async cancel =>
    {
        if (_audioPlayer is not { } player)
            return;
        if (_delay > TimeSpan.Zero)
            await Task.Delay(_delay, Clock.provider, cancel);
        if (player.audioSource.clip is { } clip)
            await _waveform.BuildWaveformAsync(clip, cancel);
    });
}
