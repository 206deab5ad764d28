using Avalonia.Controls;

namespace Tovin.Voice;

/// <summary>A tile with one sound: its title, play and pause, and a waveform to seek in.</summary>
public partial class SoundView : UserControl
{
    /// <summary>When the first waveform of a list is drawn, and how much later each next one.</summary>
    private const double FirstDelay = 0.2;
    private const double DelayStep = 0.05;

    public SoundView()
    {
        InitializeComponent();
        _player.IsEnabled = _waveformSlider.IsEnabled = false;
        _player.audioSource.onUnheard = NoLoudspeaker.Tell;
        _player.onPlayStateChanged += isPlaying => Raise(isPlaying ? SoundViewEvent.PLAY : SoundViewEvent.STOP);
    }

    public enum SoundViewEvent
    {
        DELETE = 0,
        EDIT = 1,
        PLAY = 2,
        STOP = 3,
    }

    public event Action<SoundView, SoundViewEvent>? onSoundViewEvents;

    public string id { get; private set; } = "";

    public string? text { get; private set; }

    public virtual AudioVolumes.Channel channel => AudioVolumes.Channel.Ambiance;

    /// <summary>The waveform delay of the tile at this place of a list, in seconds.</summary>
    public static double DelayAt(int place) => FirstDelay + place * DelayStep;

    public virtual void SetText(string? text) => this.text = _title.Text = _player.title = text;

    /// <param name="audioClip">None for a sound that could not be read: the tile says so.</param>
    public void SetAudioClip(string id, string? text, Clip? audioClip, double delayToShowWaveform)
    {
        this.id = id;
        SetText(text);
        AudioVolumes.Bind(_player.audioSource, channel);
        _player.audioSource.clip = audioClip;
        _player.IsEnabled = _waveformSlider.IsEnabled = _waveformSlider.IsVisible = audioClip != null;
        _waveformSlider.Bind(_player, delayToShowWaveform);
        if (audioClip == null)
            _problem.Show("SoundView_Unreadable");
        else
            _problem.Hide();
    }

    public void StopAudio() => _player.Stop();

    /// <summary>Of the tiles of a list only one plays.</summary>
    public void StopOthers(IEnumerable<SoundView> views)
    {
        foreach (var other in views.Where(view => view != this))
            other.StopAudio();
    }

    protected void Raise(SoundViewEvent viewEvent) => onSoundViewEvents?.Invoke(this, viewEvent);
}
